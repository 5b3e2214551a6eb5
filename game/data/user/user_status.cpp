/*
 * Lists the player's status fields and converts its two dates through Rules::ToFakeJST, leaving
 * the stored values as they are.
 */
#include "game/data/user/user_status.h"

#include "game/rules/game_time.h"

namespace Orvane {

FIELDS(UserStatus, Age, AmountCharged, CanBeSettingDateTime, LV, EXP, G, FavoriteCharacterID, FavoriteCharacterID2,
       Token, TokenRecoverTime, TutorialStep, CanAnyEvolution, CanAnyBurst)

DateTime UserStatus::ParseCanBeSettingDateTime() const { return Rules::ToFakeJST(CanBeSettingDateTime); }

DateTime UserStatus::ParsedTokenRecoverTime() const { return Rules::ToFakeJST(TokenRecoverTime); }

}
