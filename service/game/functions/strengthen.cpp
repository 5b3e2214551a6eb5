/*
 * Turns materials into experience and levels for one character. The request is read into portions,
 * these are cut down to what he can still take in, and only then are coins and materials paid and
 * the new values written. Rules::Grow is asked twice: with a boundless gain, to learn how much
 * room is left up to his highest level, and with the real gain, to learn the result and its cost.
 */
#include <algorithm>
#include <limits>

#include "game/data/game_config.h"
#include "game/data/server/growth.h"
#include "game/data/tables/growth_tables.h"
#include "game/data/tables/item_tables.h"
#include "game/rules/levels.h"
#include "service/game/game_function.h"
#include "service/game/growth.h"
#include "service/game/items.h"
#include "service/game/missions.h"

// A character eats items that give experience.
namespace service {

namespace {

// Worth and Count are 64 bits wide so that their product doesn't overflow an int.
struct Portion {
    std::string ID;
    std::int64_t Worth = 0;
    std::int64_t Count = 0;
};

// The most nourishing first. The player must have all of them, even if not all are needed.
std::vector<Portion> ReadPortions(Call& call, const std::vector<Server::ConsumeItem>& asked)
{
    std::vector<Portion> portions;
    for (const auto& item : asked) {
        const auto* row = call.Table<Models::ItemMasterCatalogue>().GetItemByID(item.ItemID);
        // Each entry is compared with the stock by itself, so two entries of 5 would both pass
        // with only 5 held.
        const bool isTwice = std::ranges::count(portions, item.ItemID, &Portion::ID) > 0;
        if (!row || item.Count < 1 || isTwice || !std::ranges::count(GameConfig::Strengthen_Item_IDs, item.ItemID)) {
            throw Refusal::NotUnderstood;
        }
        const auto* held = call.Caller.GetMaterial(item.ItemID);
        if (!held || held->Count < item.Count) throw Refusal::TooFewMaterials;
        portions.push_back({item.ItemID, row->Value, item.Count});
    }
    if (portions.empty()) throw Refusal::NotUnderstood;
    std::ranges::stable_sort(portions, std::greater(), &Portion::Worth);
    return portions;
}

std::int64_t Sum(const std::vector<Portion>& portions)
{
    std::int64_t sum = 0;
    for (const auto& portion : portions) sum += portion.Worth * portion.Count;
    return sum;
}

// Puts back what isn't needed for so much.
void LeaveRest(std::vector<Portion>& portions, std::int64_t needed)
{
    // With 3 portions of 100 and 5 of 10 for a need of 215, the surplus is 135: one 100 goes back,
    // then three 10s, and 220 remain. Division rounds down, so what stays never falls below the
    // need.
    auto surplus = Sum(portions) - needed;
    for (auto& portion : portions) {
        // A worth of 0 would divide by zero below.
        if (surplus <= 0 || portion.Worth < 1) continue;
        const auto left = std::min(portion.Count, surplus / portion.Worth);
        portion.Count -= left;
        surplus -= left * portion.Worth;
    }
}

Server::StrengthenResponse Strengthen(Call& call, const Server::StrengthenRequest& asked)
{
    const auto growing = Grow(call, asked.CharacterID);
    auto& character = growing.Character;
    const int highest = Rules::MaxLevel(character.Evolution);
    const auto levels = call.Table<Models::GrowthCatalogue>().GetLevels(growing.Row.GrowthGroupID);
    // The limit is the lower of what his evolution allows and the number of rows in his growth
    // group.
    if (character.LV >= std::min(highest, static_cast<int>(levels.size()))) throw Refusal::HighestLevel;

    auto portions = ReadPortions(call, asked.ConsumeItems);
    constexpr int all = std::numeric_limits<int>::max();
    LeaveRest(portions, Rules::Grow(levels, character.EXP, all, highest).EXP - character.EXP);
    // Capped before the cast, since the last portion may overshoot the need.
    const auto gain = static_cast<int>(std::min<std::int64_t>(Sum(portions), all));
    const auto grown = Rules::Grow(levels, character.EXP, gain, highest);

    PayCoins(call, grown.Cost);
    for (const auto& portion : portions) PayMaterial(call, portion.ID, static_cast<int>(portion.Count));
    character.EXP = grown.EXP;
    character.LV = grown.LV;
    Count(call, MissionCondition::Strengthen);
    return WithParts<Server::StrengthenResponse>(call);
}

const GameFunction strengthen("/api/Strengthen", Strengthen);

}

}
