/*
 * Works out in the constructor which panels can be paid for together. Take adds the price of a
 * chosen panel to NeedCoin and NeedMaterials, and CanTake subtracts those sums from what the
 * player holds before it judges the next one. The order of choice therefore decides who gets
 * scarce goods: evolutions and the ways to them come first, the remaining panels after.
 */
#include "game/characters/growth/growth_bulk_release_data.h"

#include <algorithm>

#include "game/state/gv.h"

namespace Orvane {

namespace {

using Panels = std::vector<const GrowthDetail*>;

int PositionOf(const GrowthDetail* panel) { return panel->Master->Position; }

// Matches the generic items of all three rarities, not just the one for this character.
bool IsBurstItem(const std::string& characterID, const std::string& item)
{
    for (const auto rarity : {Rarity::R, Rarity::SR, Rarity::SSR}) {
        if (item == gv::Generic_Burst_GameItem_ID(rarity)) return true;
    }
    return item == BurstItems(characterID).Own;
}

}

GrowthBulkReleaseData::GrowthBulkReleaseData(const GrowthBoradData& board)
{
    ChooseEvolutions(board);
    Panels rest;
    for (const auto& panel : board.Details) {
        if (!panel.IsReleased() && !IsChosen(panel)) rest.push_back(&panel);
    }
    // There is a single pass, so a panel is taken only if those before it are released or were
    // taken earlier.
    std::ranges::sort(rest, {}, [](const GrowthDetail* panel) -> const auto& { return panel->ID(); });
    for (const auto* panel : rest) {
        if (CanTake(board, *panel)) Take(*panel);
    }
}

// With all that lies before each. Where the way ends, so does this.
void GrowthBulkReleaseData::ChooseEvolutions(const GrowthBoradData& board)
{
    Panels evolutions;
    for (const auto& panel : board.Details) {
        if (!panel.IsReleased() && panel.Master->PanelType == Models::PanelType::Evolution) {
            evolutions.push_back(&panel);
        }
    }
    std::ranges::sort(evolutions, {}, PositionOf);
    for (const auto* evolution : evolutions) {
        Panels way;
        for (const auto* panel = evolution; panel; panel = board.Find(panel->Master->PrePanelID)) {
            if (!panel->IsReleased() && !IsChosen(*panel)) way.push_back(panel);
        }
        // The way was gathered backwards from the evolution. CanTake refuses a panel whose
        // predecessor isn't chosen yet, so the lower positions have to come first.
        std::ranges::sort(way, {}, PositionOf);
        for (const auto* panel : way) {
            // Gives up the later evolutions too, but keeps what was taken so far.
            if (!CanTake(board, *panel)) return;
            Take(*panel);
        }
    }
}

bool GrowthBulkReleaseData::IsChosen(const GrowthDetail& panel) const
{
    return std::ranges::count(CanReleasePanel, panel.ID(), &GrowthDetail::ID) > 0;
}

// Doesn't use the panel's own CanRelease, which measures it against all that is held, as if
// nothing else were bought.
bool GrowthBulkReleaseData::CanTake(const GrowthBoradData& board, const GrowthDetail& panel) const
{
    const auto& master = *panel.Master;
    for (const auto* before = board.Find(master.PrePanelID); before; before = board.Find(before->Master->PrePanelID)) {
        if (!before->IsReleased() && !IsChosen(*before)) return false;
    }
    const auto& state = gv::Instance();
    if (state.GetUserCharacter(master.CharacterID)->LV < master.ConditionLv || master.ConditionOrb > 0) return false;
    // With 1000 held and 700 already planned, a panel for 400 is refused.
    if (state.CurrentUser.Status.G - NeedCoin < master.ConditionCoin) return false;
    return std::ranges::all_of(panel.CostMaterials, [&](const Models::GrowthConditionMaterial& need) {
        return !IsBurstItem(master.CharacterID, need.ID) && HeldCount(need.ID) - Needed(need.ID) >= need.NeedCount;
    });
}

void GrowthBulkReleaseData::Take(const GrowthDetail& panel)
{
    CanReleasePanel.push_back(panel);
    NeedCoin += panel.Master->ConditionCoin;
    for (const auto& need : panel.CostMaterials) {
        // Kinds are merged, because Needed reads only the first entry it finds for an item.
        const auto known = std::ranges::find(NeedMaterials, need.ID, &Models::GrowthConditionMaterial::ID);
        if (known == NeedMaterials.end()) {
            NeedMaterials.push_back(need);
        } else {
            known->NeedCount += need.NeedCount;
        }
    }
}

int GrowthBulkReleaseData::Needed(const std::string& materialID) const
{
    const auto known = std::ranges::find(NeedMaterials, materialID, &Models::GrowthConditionMaterial::ID);
    return known == NeedMaterials.end() ? 0 : known->NeedCount;
}

}
