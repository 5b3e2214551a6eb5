/*
 * Prices draws, sends them to the server and orders what comes back. OfferOf weighs limits,
 * tickets and orbs for one kind of draw, and Make turns a confirmed one into an AskedDraw with an
 * id of its own. Ask writes that to the preferences before calling, so that Unanswered can find it
 * after a restart and the same draw can be asked again. The record goes when the server finally
 * refuses or when a caller uses Forget. IsDuplicate and PutBestLast then work on the result alone.
 */
#include "game/shop/gacha/gacha_draws.h"

#include <algorithm>

#include "engine/app/preferences.h"
#include "engine/core/guid.h"
#include "engine/core/json.h"
#include "game/data/tables/rows.h"
#include "game/server/backend_api.h"
#include "game/server/exceptions.h"
#include "game/server/server_api.h"
#include "game/shop/gacha/gacha_effect.h"
#include "game/shop/gacha_helper.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(DrawStatus, CostType, DrawType)
FIELDS(AskedDraw, PlayerID, GachaID, GachaTicketID, UniqueID, IsPaidOrb, Status)

namespace {

// One key for all, so there is room for a single open draw: the next Ask overwrites it.
constexpr const char* key = "UnansweredGachaDraw";

// The server has looked at the draw and says no: nothing was paid. Any other failure leaves that open.
bool IsRefused(const std::exception_ptr& error)
{
    const auto refusal = RefusalOf(error);
    return refusal && Server::IsFinal(*refusal);
}

Stream<Server::Draw1Response> Call(const AskedDraw& draw)
{
    const bool isTen = draw.Status.DrawType == GachaDrawType::Ten;
    const Server::Draw1Request request{{draw.GachaID, draw.UniqueID}};
    // Paid orbs are tested first and so override the cost type: such a draw goes to the paid calls
    // whatever its status says.
    if (draw.IsPaidOrb) {
        return isTen ? ServerAPI::Draw10PaidAsObservable(request) : ServerAPI::Draw1PaidAsObservable(request);
    }
    if (draw.Status.CostType == GachaCostType::Ticket) {
        // No separate call for ten: the ticket's id differs between one and ten, since OfferOf
        // chooses it by the draw type. The choice of call goes by CostType, not by whether a
        // ticket id is filled in.
        return ServerAPI::DrawGachaTicketAsObservable({draw.GachaID, draw.GachaTicketID, draw.UniqueID});
    }
    if (draw.Status.CostType == GachaCostType::Free) {
        return isTen ? ServerAPI::Draw10FreeAsObservable(request) : ServerAPI::Draw1FreeAsObservable(request);
    }
    return isTen ? ServerAPI::Draw10AsObservable(request) : ServerAPI::Draw1AsObservable(request);
}

GachaOffer FreeOfferOf(const Models::GachaDetail& gacha, bool isTen)
{
    const int limit = isTen ? gacha.FreeTenRollCount : gacha.FreeOneRollCount;
    const int drawn = isTen ? GachaHelper::GetFreeDraw10Count(gacha.ID) : GachaHelper::GetFreeDraw1Count(gacha.ID);
    GachaOffer offer;
    // A limit of -1 means no limit. Otherwise the count must not fall below 0: with limit 3 and 4
    // drawn, the bare difference would be -1, which reads as Unlimited.
    offer.Possible = limit == -1 ? GachaOffer::Unlimited : std::max(limit - drawn, 0);
    offer.IsShown = offer.CanDraw();
    return offer;
}

bool IsShown(const Models::GachaDetail& gacha, bool isTen, int tickets)
{
    using Drawable = Models::GachaDrawableType;
    // A gacha for single draws has no ten, and one for tens has no single.
    if (gacha.DrawType == (isTen ? Drawable::Single : Drawable::Ten)) return false;
    const int limit = isTen ? gacha.OrbTenRollCount : gacha.OrbOneRollCount;
    const int drawn = isTen ? GachaHelper::GetDraw10Count(gacha.ID) : GachaHelper::GetDraw1Count(gacha.ID);
    // Limit 0 means that orbs never buy this draw, which leaves a ticket gacha with a ticket in
    // hand.
    if (limit == 0) return gacha.Type == Models::GachaType::GachaTicket && tickets > 0;
    // A ticket keeps the draw in view past the orb limit: with limit 5, 5 drawn and one ticket it
    // still shows.
    return limit == -1 || drawn < limit || tickets > 0;
}

}

GachaOffer OfferOf(const GachaData& data, DrawStatus status)
{
    const auto& gacha = *data.GachaMaster;
    const bool isTen = status.DrawType == GachaDrawType::Ten;
    if (status.CostType == GachaCostType::Free) return FreeOfferOf(gacha, isTen);

    const auto& ticket = isTen ? gacha.TenGachaTicket : gacha.OneGachaTicket;
    const int tickets = Models::IsNone(ticket) ? 0 : GachaHelper::GetGachaTicketCount(ticket);
    GachaOffer offer;
    offer.IsShown = IsShown(gacha, isTen, tickets);
    // Tickets go before orbs whenever the player has one. A ticket gacha stays with tickets even
    // at 0, so Possible is 0 and it never falls back to orbs.
    if (tickets > 0 || gacha.Type == Models::GachaType::GachaTicket) {
        offer.Ticket = ticket;
        // One ticket pays for the whole draw, also for ten.
        offer.Cost = 1;
        offer.Owned = offer.Possible = tickets;
        return offer;
    }
    const auto& orb = gv::Instance().CurrentUser.Orb;
    // At 50 per draw a ten costs 500. In a PaidOrb gacha the free orbs don't count as owned.
    offer.Cost = gacha.CostPerDraw * (isTen ? 10 : 1);
    offer.Owned = gacha.Type == Models::GachaType::PaidOrb ? orb.Paid : orb.Total();
    offer.Possible = isTen ? GachaHelper::TenDrawCount(data, offer.Cost, offer.Owned)
                           : GachaHelper::OneDrawCount(data, offer.Cost, offer.Owned);
    return offer;
}

namespace GachaDraws {

AskedDraw Make(const GachaData& gacha, DrawStatus status)
{
    AskedDraw draw;
    draw.PlayerID = BackendAPI::Current().PlayerID;
    draw.GachaID = gacha.GachaMaster->ID;
    draw.GachaTicketID = OfferOf(gacha, status).Ticket;
    // Made once per confirmed draw. To ask again, pass the same AskedDraw to Ask; a second Make
    // would be a new draw to the server.
    draw.UniqueID = Guid::NewGuid().ToString();
    draw.IsPaidOrb = gacha.GachaMaster->Type == Models::GachaType::PaidOrb;
    draw.Status = status;
    return draw;
}

std::optional<AskedDraw> Unanswered()
{
    const auto text = PlainPreferences().GetString(key);
    if (text.empty()) return std::nullopt;
    try {
        auto draw = FromJson<AskedDraw>(text, key);
        // Another player's record is not returned but stays stored, as he may come back for it.
        // Text that can't be parsed is deleted.
        if (draw.PlayerID == BackendAPI::Current().PlayerID) return draw;
    } catch (const FormatException&) {
        Forget();
    }
    return std::nullopt;
}

Stream<Server::DrawResult> Ask(const AskedDraw& draw)
{
    // Deferred, so nothing is saved or sent before somebody subscribes, and each subscription does
    // both again. The draw is captured by copy to outlast the caller's.
    return Defer([draw] {
        PlainPreferences().Set(key, Json(ToJson(draw)));
        PlainPreferences().Save();
        return Call(draw)
            .DoOnError([](const std::exception_ptr& error) {
                // After a lost connection the record must stay, because the server may have
                // carried out the draw. This stands before the FlatMap, so a failure while storing
                // the reply doesn't delete it either.
                if (IsRefused(error)) Forget();
            })
            .FlatMap([](const Server::Draw1Response& reply) { return gv::Instance().Store(reply.DrawResult); });
    });
}

void Forget()
{
    PlainPreferences().Delete(key);
    PlainPreferences().Save();
}

std::vector<bool> IsDuplicate(const Server::DrawResult& result)
{
    std::vector<bool> all;
    for (auto id = result.Draw.begin(); id != result.Draw.end(); ++id) {
        const bool isFirst = std::find(result.Draw.begin(), id, *id) == id;
        // Duplicate is counted per id. For Draw {A, B, A} and Duplicate {A}, A has 1 against 2 and
        // was new: the result is {false, false, true}. With Duplicate {A, A} it is 2 against 2,
        // and both A are known.
        const bool wasNew = std::ranges::count(result.Duplicate, *id) < std::ranges::count(result.Draw, *id);
        all.push_back(!isFirst || !wasNew);
    }
    return all;
}

void PutBestLast(Server::DrawResult& result)
{
    auto& draw = result.Draw;
    // Worked out before the rotation, while its positions still match the draw. Flags that a
    // caller took earlier no longer fit afterwards.
    const auto areKnown = IsDuplicate(result);
    auto best = draw.end();
    for (auto one = draw.begin(); one != draw.end(); ++one) {
        const bool comesTwice = std::ranges::count(draw, *one) > 1;  // he would hang there as his own double
        if (areKnown[static_cast<std::size_t>(one - draw.begin())] || comesTwice) continue;
        // With >= the later of two equals wins.
        if (best == draw.end() || GetCurrentIDRarity(*one) >= GetCurrentIDRarity(*best)) best = one;
    }
    // Moves the best to the end and keeps the others in order: {A, B, C, D} with B as best becomes
    // {A, C, D, B}. If nobody qualifies, nothing moves.
    if (best != draw.end()) std::rotate(best, best + 1, draw.end());
}

}

}
