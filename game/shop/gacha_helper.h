#pragma once

#include <string>
#include <vector>

#include "engine/core/date_time.h"
#include "engine/rx/stream.h"
#include "game/shop/gacha_data.h"

namespace Orvane {

struct UserGacha;

// Which gachas are offered, how the player may draw from them, and which he hasn't looked at yet.
namespace GachaHelper {

ENUM(RollType, FreeOne = 0, FreeTen = 1, One = 2, Ten = 3)

int GetDraw1Count(const std::string& gachaID);
int GetDraw10Count(const std::string& gachaID);
int GetFreeDraw1Count(const std::string& gachaID);
int GetFreeDraw10Count(const std::string& gachaID);
int GetGachaTicketCount(const std::string& ticketID);

bool CanOneDraw(const Models::GachaDetail& gacha);
bool CanTenDraw(const Models::GachaDetail& gacha);
bool CanFreeOneDraw(const Models::GachaDetail& gacha);
bool CanFreeTenDraw(const Models::GachaDetail& gacha);
bool CanDraw(const Models::GachaDetail& gacha);

int GetRollCount(const Models::GachaDetail& gacha, RollType type);     // asked by nobody yet
int OneDrawCount(const GachaData& gacha, int costPerDraw, int owned);  // draws that the question offers
int TenDrawCount(const GachaData& gacha, int costPerDraw, int owned);

// Some gachas are for new players alone.
bool IsExpired(const Models::GachaDetail& gacha, DateTime now);
DateTime LimitedEndTime(const Models::GachaDetail& gacha);  // the year 1 for all others

Stream<Unit> RefreshGacha();  // makes the list of those offered anew, in the table's order
bool RefreshGachaList();      // drops one that can't be drawn any more; false if there was none
int GetLimitPointFromGachaResult(const UserGacha& user, const std::string& gachaID);

std::vector<std::string> ReadedGachaID();
void SetFlagDown(const std::string& gachaID);  // the player has looked at it
bool IsNewGacha(const std::string& gachaID);
bool GotNewGacha();
bool ExistsDrawFreeGacha();

}

}
