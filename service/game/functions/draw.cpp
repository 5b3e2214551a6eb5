/*
 * Serves six kinds of draw and the draw by ticket. Each request is first looked up among the
 * player's LastDraws, and a match is told again without any check or payment. Otherwise the gacha
 * must be open, the draw is counted against its limit and paid for, or a ticket is taken, and
 * DrawCharacters picks the characters, gives them and notes the result in LastDraws. Tell makes
 * the reply from such a note in both cases, so a first answer and a repeated one are built alike.
 */
#include <algorithm>

#include "game/data/server/gacha.h"
#include "game/rules/draw.h"
#include "game/rules/gacha_chances.h"
#include "game/rules/limits.h"
#include "service/game/game_function.h"
#include "service/game/growth.h"
#include "service/game/items.h"
#include "service/game/missions.h"
#include "service/game/period.h"

// Draws from a gacha. A player whose connection failed asks again with the same unique id, and so gets what he has paid
// for: the id, not the call, stands for the draw.
namespace service {

namespace {

using GachaRow = Models::GachaCatalogue::MasterData;

// Bounds what a request can make LastDraws store, as the id is kept with the draw.
constexpr std::size_t longestUniqueID = 64;

enum class Price { Orbs, PaidOrbs, Nothing };

// What sets one kind of draw apart, so that DrawFor can serve them all. Count and Limit are
// pointers to members: they name the player's counter and the gacha's column that belong together.
struct Kind {
    const char* Function;
    int Times;
    Price Price;
    std::map<std::string, int> UserGachaDrawCount::* Count;
    int GachaRow::* Limit;  // -1 for none, 0 for never
};

constexpr Kind draw1{"Draw1", 1, Price::Orbs, &UserGachaDrawCount::Draw1Count, &GachaRow::Draw1LimitCount};
constexpr Kind draw10{"Draw10", 10, Price::Orbs, &UserGachaDrawCount::Draw10Count, &GachaRow::Draw10LimitCount};
constexpr Kind draw1Free{"Draw1Free", 1, Price::Nothing, &UserGachaDrawCount::Draw1FreeCount,
                         &GachaRow::Draw1FreeLimitCount};
constexpr Kind draw10Free{"Draw10Free", 10, Price::Nothing, &UserGachaDrawCount::Draw10FreeCount,
                          &GachaRow::Draw10FreeLimitCount};
// The paid kinds share counter and limit with the plain ones. Pay lets a gacha take only one of
// the two, so they don't compete for the limit.
constexpr Kind draw1Paid{"Draw1Paid", 1, Price::PaidOrbs, &UserGachaDrawCount::Draw1Count, &GachaRow::Draw1LimitCount};
constexpr Kind draw10Paid{"Draw10Paid", 10, Price::PaidOrbs, &UserGachaDrawCount::Draw10Count,
                          &GachaRow::Draw10LimitCount};

const GachaRow& Find(Call& call, const std::string& id)
{
    const auto* gacha = call.Table<Models::GachaCatalogue>().Gachas.Find(id);
    if (!gacha) throw Refusal::NotUnderstood;
    return *gacha;
}

// ---- What is asked for again

const FinishedDraw* FindFinished(const Call& call, std::string_view function, const Server::DrawRequest& asked)
{
    // The function is part of the key, so the same id sent to Draw1 and to Draw10 stands for two
    // draws. The result points into LastDraws and holds only until that changes.
    const auto& all = call.Caller.LastDraws;
    const auto found = std::ranges::find_if(all, [&](const FinishedDraw& draw) {
        return draw.Function == function && draw.GachaID == asked.GachaID && draw.UniqueID == asked.UniqueID;
    });
    return found == all.end() ? nullptr : &*found;
}

// The characters are those of the draw, all else is as it is now.
Server::Draw1Response Tell(Call& call, const FinishedDraw& draw)
{
    Server::Draw1Response reply;
    FillParts(call, reply.DrawResult);
    reply.DrawResult.Gacha = call.Caller.Gacha;
    reply.DrawResult.Draw = draw.Draw;
    reply.DrawResult.Duplicate = draw.Duplicate;
    return reply;
}

// ---- Whether he may, and what it costs

void CheckIsOpen(Call& call, const GachaRow& gacha)
{
    // Hours run from the creation of the player, and 0 means no such limit. With 72, the gacha
    // closes for him three days after he began, whatever its own end date.
    const int hours = gacha.FirstLoginDrawLimitHour;
    const bool isTooLate = hours > 0 && call.Now > call.Caller.CreationDate.AddHours(hours);
    if (isTooLate || !IsRunning(gacha.ID, gacha.StartDate, gacha.EndDate, call.Now)) throw Refusal::NotRunning;
}

// Counts calls, not characters: a draw of ten adds 1. With a limit of 3 the third draw still
// passes, as the count is then 2, and the fourth is refused.
void CountDraw(Call& call, const GachaRow& gacha, const Kind& kind)
{
    const int limit = gacha.*kind.Limit;
    int& count = (call.Caller.Gacha.DrawCounts.*kind.Count)[gacha.ID];
    if (limit != -1 && count >= limit) throw Refusal::NotPossible;
    ++count;
}

// A gacha for paid orbs takes only the paid kinds, and another only the plain ones. Free draws
// leave before that check, so they work on either and are held back by their limit alone.
void Pay(Call& call, const GachaRow& gacha, const Kind& kind)
{
    if (kind.Price == Price::Nothing) return;
    const bool takesPaidOrbs = gacha.Type == Models::GachaType::PaidOrb;
    if (takesPaidOrbs != (kind.Price == Price::PaidOrbs)) throw Refusal::NotPossible;
    if (!takesPaidOrbs) return PayOrbs(call, Rules::DrawCost * kind.Times);
    const int cost = gacha.PaidOrbPerDraw * kind.Times;
    if (call.Caller.Orb.Paid < cost) throw Refusal::TooFewOrbs;
    // Only Paid is lowered here, and only after the check above, so it can't go below zero.
    call.Caller.Orb.Paid -= cost;
}

// Returns how many characters the ticket is worth. The ticket must be one that this gacha names,
// and IsNone comes first so that a gacha without tickets can't be matched by an id that means
// none.
int PayTicket(Call& call, const GachaRow& gacha, const std::string& ticket)
{
    const bool isForOne = ticket == gacha.UseTicket1;
    if (Models::IsNone(ticket) || (!isForOne && ticket != gacha.UseTicket10)) throw Refusal::NotUnderstood;
    int& count = CountOf(call.Caller.GachaTickets, ticket);
    if (count < 1) throw Refusal::TooFewTickets;
    --count;
    return isForOne ? 1 : 10;
}

// ---- The draw itself

std::string DrawCharacter(Call& call, const GachaRow& gacha, const Rules::GachaChances& chances,
                          const std::vector<std::string>& drawn, const std::vector<std::string>& known)
{
    // A varied gacha also looks at what this draw has brought so far and at what the player owned
    // before it. A negative index means that nothing could be drawn.
    const int index = gacha.IsVaried ? Rules::DrawVaried(call.Random, chances, drawn, known)
                                     : Rules::Draw(call.Random, chances.Weights);
    if (index < 0) throw Refusal::NotPossible;
    return chances.Characters[index].ID;
}

Server::Draw1Response DrawCharacters(Call& call, const GachaRow& gacha, std::string_view function,
                                     const std::string& uniqueID, int times)
{
    const auto all = Rules::ChancesOf(gacha, Rarity::R, call.Game.Tables);
    const auto last = Rules::ChancesOf(gacha, gacha.DrawsLastLowRarity, call.Game.Tables);
    // The last character of several comes from its own chances, with DrawsLastLowRarity as the
    // lowest rarity. A draw of one uses them only if the gacha's type is Single.
    const bool isLastBetter = times > 1 || gacha.DrawType == Models::GachaDrawableType::Single;

    FinishedDraw draw{std::string(function), gacha.ID, uniqueID, call.Now, {}, {}};
    std::vector<std::string> known;
    // Taken once before the loop, so known stays what he owned at the start, while draw.Draw grows
    // with each character.
    for (const auto& hero : call.Caller.Characters) known.push_back(hero->ID);
    for (int i = 1; i <= times; ++i) {
        const auto id = DrawCharacter(call, gacha, i == times && isLastBetter ? last : all, draw.Draw, known);
        const auto isSame = [&](const OwnedCharacter& owned) { return owned->ID == id; };
        // Must come before GiveCharacter, or every new character would be found among his own and
        // be told as a duplicate.
        if (std::ranges::any_of(call.Caller.Characters, isSame)) draw.Duplicate.push_back(id);
        GiveCharacter(call, id);
        draw.Draw.push_back(id);
    }
    // Limit points go by characters, the mission by calls: ten at once bring 10 points but count
    // as 1 draw.
    if (gacha.IsLimitPoint) Give(call, MakeItem(ItemType::LimitPoint, gacha.ID, times));
    Count(call, MissionCondition::DrawGacha, 1, gacha.ID);

    auto& finished = call.Caller.LastDraws;
    // Notes older than a day are dropped whenever a new draw is made. An id whose note is gone
    // would start a new draw and be paid for again.
    std::erase_if(finished, [&](const FinishedDraw& old) { return old.Time.AddDays(1) < call.Now; });
    return Tell(call, finished.emplace_back(std::move(draw)));
}

// An empty id would make separate requests look like repeats of one draw.
void CheckUniqueID(const std::string& id)
{
    if (id.empty() || id.size() > longestUniqueID) throw Refusal::NotUnderstood;
}

template<const Kind& kind> Server::Draw1Response DrawFor(Call& call, const Server::Draw1Request& request)
{
    const auto& asked = request.DrawRequest;
    CheckUniqueID(asked.UniqueID);
    // Comes before all checks, so a repeat is answered even if the gacha has closed or the limit
    // was reached since.
    if (const auto* finished = FindFinished(call, kind.Function, asked)) return Tell(call, *finished);
    const auto& gacha = Find(call, asked.GachaID);
    CheckIsOpen(call, gacha);
    CountDraw(call, gacha, kind);
    Pay(call, gacha, kind);
    return DrawCharacters(call, gacha, kind.Function, asked.UniqueID, kind.Times);
}

// Has no CountDraw: tickets are bounded by how many he owns, not by the limits of the gacha.
Server::DrawGachaTicketResponse DrawGachaTicket(Call& call, const Server::DrawGachaTicketRequest& asked)
{
    constexpr const char* function = "DrawGachaTicket";
    CheckUniqueID(asked.UniqueID);
    if (const auto* finished = FindFinished(call, function, {asked.GachaID, asked.UniqueID})) {
        return Tell(call, *finished);
    }
    const auto& gacha = Find(call, asked.GachaID);
    CheckIsOpen(call, gacha);
    const int times = PayTicket(call, gacha, asked.GachaTicketID);
    return DrawCharacters(call, gacha, function, asked.UniqueID, times);
}

const GameFunction asDraw1("/api/Draw1", DrawFor<draw1>);
const GameFunction asDraw10("/api/Draw10", DrawFor<draw10>);
const GameFunction asDraw1Free("/api/Draw1Free", DrawFor<draw1Free>);
const GameFunction asDraw10Free("/api/Draw10Free", DrawFor<draw10Free>);
const GameFunction asDraw1Paid("/api/Draw1Paid", DrawFor<draw1Paid>);
const GameFunction asDraw10Paid("/api/Draw10Paid", DrawFor<draw10Paid>);
const GameFunction asDrawGachaTicket("/api/DrawGachaTicket", DrawGachaTicket);

}

}
