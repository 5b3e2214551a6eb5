/*
 * Works out which gachas the player is offered and how he may still draw, by comparing the limits
 * in the master table with the counts in gv's CurrentUser. RefreshGacha builds gv's GachaDatas
 * anew, and the other list functions read or shrink that same list, so their answers are as fresh
 * as its last change. Which gachas he has looked at is kept apart from this, as JSON in the plain
 * preferences.
 */
#include "game/shop/gacha_helper.h"

#include <algorithm>

#include "engine/app/preferences.h"
#include "engine/core/exception.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

// The key in the preferences. With another one the stored list is no longer found, and each gacha
// counts as new again.
constexpr const char* ReadedGacha = "ReadedGacha";

struct GachaIDJson {
    std::vector<std::string> GachaIDs;
};
FIELDS(GachaIDJson, GachaIDs)

int CountIn(const std::map<std::string, int>& counts, const std::string& id)
{
    // A missing entry means zero, so a gacha that was never drawn needs none.
    const auto found = counts.find(id);
    return found == counts.end() ? 0 : found->second;
}

const UserGachaDrawCount& DrawCounts() { return gv::Instance().CurrentUser.Gacha.DrawCounts; }

// With a limit of 3, two draws leave room and three do not. A limit of -1 has no end, and 0 allows
// nothing.
bool IsUnder(int limit, int drawn) { return limit == -1 || drawn < limit; }

bool CanPay(const Models::GachaDetail& gacha, const std::string& ticketID, int limit, int drawn)
{
    // Tickets take the place of the roll limit: one in hand is enough, however often he has drawn.
    // For the other types this looks at the limit alone, not at what the player owns.
    if (gacha.Type == Models::GachaType::GachaTicket) return GachaHelper::GetGachaTicketCount(ticketID) > 0;
    return IsUnder(limit, drawn);
}

int DrawsToOffer(const Models::GachaDetail& gacha, int limit, int drawn, int costPerDraw, int owned)
{
    // A cost below 1 gives no draws and keeps the division from meeting a zero. Owning 250 at a
    // cost of 60 gives 4.
    const int affordable = costPerDraw < 1 ? 0 : owned / costPerDraw;
    if (limit == -1 || gacha.Type == Models::GachaType::GachaTicket) return affordable;
    return affordable < 1 ? 0 : std::max(limit - drawn, 0);
}

}

void GachaData::UpdateCurrentUserGachaLimitPoint()
{
    const auto& points = gv::Instance().CurrentUser.Gacha.LimitPoint;
    const auto found = points.find(GachaMaster->ID);
    // Without an entry, or when the master doesn't show these points, GranteePoint keeps the value
    // it had. GachaMaster has to be set before the call.
    if (GachaMaster->ShowLimitPoint && found != points.end()) GranteePoint = found->second;
}

namespace GachaHelper {

int GetDraw1Count(const std::string& gachaID) { return CountIn(DrawCounts().Draw1Count, gachaID); }

int GetDraw10Count(const std::string& gachaID) { return CountIn(DrawCounts().Draw10Count, gachaID); }

int GetFreeDraw1Count(const std::string& gachaID) { return CountIn(DrawCounts().Draw1FreeCount, gachaID); }

int GetFreeDraw10Count(const std::string& gachaID) { return CountIn(DrawCounts().Draw10FreeCount, gachaID); }

int GetGachaTicketCount(const std::string& ticketID)
{
    const auto& tickets = gv::Instance().CurrentUser.GachaTickets;
    const auto found = std::ranges::find(tickets, ticketID, &UserCount::ID);
    return found == tickets.end() ? 0 : found->Count;
}

bool CanOneDraw(const Models::GachaDetail& gacha)
{
    return CanPay(gacha, gacha.OneGachaTicket, gacha.OrbOneRollCount, GetDraw1Count(gacha.ID));
}

bool CanTenDraw(const Models::GachaDetail& gacha)
{
    return CanPay(gacha, gacha.TenGachaTicket, gacha.OrbTenRollCount, GetDraw10Count(gacha.ID));
}

bool CanFreeOneDraw(const Models::GachaDetail& gacha)
{
    return IsUnder(gacha.FreeOneRollCount, GetFreeDraw1Count(gacha.ID));
}

bool CanFreeTenDraw(const Models::GachaDetail& gacha)
{
    return IsUnder(gacha.FreeTenRollCount, GetFreeDraw10Count(gacha.ID));
}

bool CanDraw(const Models::GachaDetail& gacha)
{
    // One open way is enough. Both the building and the thinning of the offered list rest on this.
    return CanOneDraw(gacha) || CanTenDraw(gacha) || CanFreeOneDraw(gacha) || CanFreeTenDraw(gacha);
}

int GetRollCount(const Models::GachaDetail& gacha, RollType type)
{
    switch (type) {
        case RollType::FreeOne:
            return gacha.FreeOneRollCount;
        case RollType::FreeTen:
            return gacha.FreeTenRollCount;
        case RollType::One:
            return gacha.OrbOneRollCount;
        case RollType::Ten:
            return gacha.OrbTenRollCount;
    }
    // Reached only by a value outside the four of RollType.
    throw ArgumentException("該当ガチャ存在しません");
}

int OneDrawCount(const GachaData& gacha, int costPerDraw, int owned)
{
    const auto& master = *gacha.GachaMaster;
    return DrawsToOffer(master, master.OrbOneRollCount, GetDraw1Count(master.ID), costPerDraw, owned);
}

int TenDrawCount(const GachaData& gacha, int costPerDraw, int owned)
{
    const auto& master = *gacha.GachaMaster;
    return DrawsToOffer(master, master.OrbTenRollCount, GetDraw10Count(master.ID), costPerDraw, owned);
}

bool IsExpired(const Models::GachaDetail& gacha, DateTime now)
{
    // Has to come first: LimitedEndTime returns MinValue for such a gacha, and compared with that
    // it would count as expired.
    if (gacha.ShowLimitedTimeAfterLogin < 1) return false;
    return now > LimitedEndTime(gacha);
}

DateTime LimitedEndTime(const Models::GachaDetail& gacha)
{
    if (gacha.ShowLimitedTimeAfterLogin < 1) return DateTime::MinValue;
    // The hours run from the creation of the account, so 72 ends three days after it.
    return gv::Instance().CurrentUser.ParsedCreationDate().AddHours(gacha.ShowLimitedTimeAfterLogin);
}

Stream<Unit> RefreshGacha()
{
    // The work waits for a subscriber, so the clock and the counts are read at that moment and not
    // when the stream is made.
    return Defer([] {
        auto& state = gv::Instance();
        state.GachaDatas.clear();
        const auto now = OrvaneDateTime::Now();
        const auto master = MasterLoader::GetMaster<Models::Gacha>("GAHCatalogue");
        if (!master) throw InvalidOperationException("The gachas are not loaded.");
        for (const auto& gacha : master->Gachas) {
            // Both dates belong to the time of offer: a gacha is in the list at exactly StartDate
            // and at exactly EndDate.
            if (IsExpired(*gacha, now) || !CanDraw(*gacha) || now < gacha->StartDate || gacha->EndDate < now) continue;
            const int points = GetLimitPointFromGachaResult(state.CurrentUser.Gacha, gacha->ID);
            state.GachaDatas.push_back(std::make_shared<GachaData>(points, gacha));
        }
        return ReturnUnit();
    });
}

bool RefreshGachaList()
{
    auto& offered = gv::Instance().GachaDatas;
    // Takes out the first spent one and no more, so two spent gachas need two calls.
    const auto spent = std::ranges::find_if(offered, [](const auto& gacha) { return !CanDraw(*gacha->GachaMaster); });
    if (spent == offered.end()) return false;
    offered.erase(spent);
    return true;
}

int GetLimitPointFromGachaResult(const UserGacha& user, const std::string& gachaID)
{
    return CountIn(user.LimitPoint, gachaID);
}

std::vector<std::string> ReadedGachaID()
{
    // Nothing stored and text that can't be parsed both end in the empty list below.
    try {
        const auto text = PlainPreferences().GetString(ReadedGacha);
        if (!text.empty()) return FromJson<GachaIDJson>(text, ReadedGacha).GachaIDs;
    } catch (const FormatException&) {
        // All count as new then.
    }
    return {};
}

void SetFlagDown(const std::string& gachaID)
{
    auto seen = ReadedGachaID();
    // An ID goes in once, so looking again doesn't make the stored list grow.
    if (std::ranges::count(seen, gachaID) == 0) seen.push_back(gachaID);
    PlainPreferences().Set(ReadedGacha, Json(ToJson(GachaIDJson{seen})));
}

bool IsNewGacha(const std::string& gachaID) { return std::ranges::count(ReadedGachaID(), gachaID) == 0; }

bool GotNewGacha()
{
    // Read once before the loop, since each call of ReadedGachaID parses the stored text again.
    const auto seen = ReadedGachaID();
    return std::ranges::any_of(gv::Instance().GachaDatas, [&](const auto& gacha) {
        return std::ranges::count(seen, gacha->GachaMaster->ID) == 0;
    });
}

bool ExistsDrawFreeGacha()
{
    return std::ranges::any_of(gv::Instance().GachaDatas, [](const auto& gacha) {
        return CanFreeOneDraw(*gacha->GachaMaster) || CanFreeTenDraw(*gacha->GachaMaster);
    });
}

}

}
