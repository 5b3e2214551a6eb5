/*
 * Lists the fields of the account records by name. Each response names FromServer as its base,
 * which brings in Version; a field added to a struct needs its name here as well.
 */
#include "game/data/server/account.h"

namespace Orvane::Server {

FIELDS(BuyCountResetDateTime, WeeklyResetDateTime, MonthlyResetDateTime, DailyResetDateTime)
FIELDS(LoginRequest, Token)
FIELDS(LoginResponse, BASE(FromServer), Data, IsProduction, BuyCountResetDateTime, IsReceivedLoginBonus)
FIELDS(SetAgeZoneRequest, Age)
FIELDS(SetAgeZoneResponse, BASE(FromServer), Status)
FIELDS(UpdateProfileRequest, FavoriteCharacterID, FavoriteCharacterID2, Name)
FIELDS(UpdateProfileResponse, BASE(FromServer), Status, Missions)
FIELDS(UpdateTutorialStepRequest, Step)
FIELDS(UpdateTutorialStepResponse, BASE(FromServer), Status, Mails, Missions)

}
