/*
 * Gives characters to a player, charges for their growth and works out what can be done with them
 * next. Owned characters are held through shared pointers; Grow and MarkCharacters put a copy in
 * the old one's place instead of changing it. SortCharacters has to run before MarkCharacters,
 * which dereferences the master row of whoever is in the list. The marks follow from what the
 * player holds at that moment, so a later gift or payment makes them stale.
 */
#include "service/game/growth.h"

#include <algorithm>

#include "game/data/game_config.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/growth_board_tables.h"
#include "game/data/tables/growth_tables.h"
#include "game/data/tables/item_tables.h"
#include "game/rules/levels.h"
#include "game/rules/limits.h"
#include "game/rules/skill_limits.h"
#include "service/game/items.h"

namespace service {

namespace {

using Board = Models::CharacterGrowthBoardCatalogue;
using Character = Models::CharacterCatalogue::CharacterMasterData;

int Held(const Player& player, const std::string& id)
{
    const auto* material = player.GetMaterial(id);
    return material ? material->Count : 0;
}

// For a burst, a character's own item and the generic one of its rarity count together.
int HeldOrReplaced(const Player& player, const std::string& id, const UserCharacter& character, Rarity rarity)
{
    // With 2 of the own item and 3 of the generic one, asking for either gives 5. Any other id
    // counts alone.
    const auto own = Rules::OwnBurstID(character.ID);
    const auto generic = Rules::GenericBurstID(rarity);
    return id == own || id == generic ? Held(player, own) + Held(player, generic) : Held(player, id);
}

// Only compares and takes nothing. Level, coins, orbs and materials must all suffice.
bool CanPay(Call& call, const Board::MasterData& panel, const UserCharacter& character, Rarity rarity)
{
    const auto& player = call.Caller;
    if (character.LV < panel.ConditionLv || player.Status.G < panel.ConditionCoin ||
        player.Orb.Total() < panel.ConditionOrb) {
        return false;
    }
    const auto* condition = call.Table<Models::CharacterGrowthBoardMaterial>().GetCondition(panel.ConditionMaterialsID);
    // A panel without a row of materials asks for none, so the checks above decide alone.
    if (!condition) return true;
    return std::ranges::all_of(condition->GetMaterials(), [&](const auto& need) {
        return HeldOrReplaced(player, need.ID, character, rarity) >= need.NeedCount;
    });
}

// With any of the items that give experience, and the coins for it.
bool CanLevelUp(Call& call, const UserCharacter& character, const Character& row)
{
    // At the highest level of this evolution no item helps; MarkCharacters then looks at evolving
    // instead.
    if (character.LV >= Rules::MaxLevel(character.Evolution)) return false;
    const auto growth = call.Table<Models::GrowthCatalogue>().GetLevels(row.GrowthGroupID);
    // The coins for a step are the difference of two totals: if the present experience is worth
    // 300 and that after the item 500, the step costs 200.
    const int worth = Rules::CostUpTo(growth, character.EXP);
    // One item of one kind is enough for the mark. Ids without a row are passed over.
    return std::ranges::any_of(GameConfig::Strengthen_Item_IDs, [&](const char* id) {
        const auto* item = call.Table<Models::ItemMasterCatalogue>().GetItemByID(id);
        if (!item || Held(call.Caller, id) < 1) return false;
        const int grown = Rules::CostUpTo(growth, character.EXP + item->Value);
        return grown - worth <= call.Caller.Status.G;
    });
}

}

void GiveCharacter(Call& call, const std::string& id)
{
    const auto* row = call.Table<Models::CharacterCatalogue>().GetCharacter(id);
    if (!row) throw Refusal::NotUnderstood;
    auto& owned = call.Caller.Characters;
    if (std::ranges::any_of(owned, [&](const auto& one) { return one->ID == id; })) {
        // Goes back through Give, so a full bag sends the item by mail. It can't loop, because the
        // type is now a material.
        return Give(call, MakeItem(ItemType::MaterialItem, Rules::OwnBurstID(id), 1));
    }
    UserCharacter character;
    character.ID = id;
    character.LV = character.ActionLV = 1;
    character.PlayerChangeCT = row->PlayerCT;
    character.ActionSkillCT = row->ActionCT;
    // Start panels are entered at once. The mission that counts released panels relies on this
    // when it subtracts one for each character.
    for (const auto& panel : call.Table<Board>().CharacterGrowthBoards.All<&Board::MasterData::CharacterID>(id)) {
        if (panel.PanelType == Models::PanelType::Start) character.ReleasedPanelIDs.push_back(panel.ID);
    }
    owned.push_back(std::make_shared<UserCharacter>(std::move(character)));
}

Growing Grow(Call& call, const std::string& id)
{
    auto& owned = call.Caller.Characters;
    const auto found = std::ranges::find(owned, id, [](const OwnedCharacter& one) -> const auto& { return one->ID; });
    const auto* row = call.Table<Models::CharacterCatalogue>().GetCharacter(id);
    if (found == owned.end() || !row) throw Refusal::NotUnderstood;
    // Whoever still holds the former pointer goes on seeing the character as he was before this
    // call.
    const auto changing = std::make_shared<UserCharacter>(**found);
    *found = changing;
    // The reference lasts while the list holds this copy. MarkCharacters or another Grow for the
    // same id replaces it, so a Growing mustn't be used after that.
    return {*changing, *row};
}

void PayStep(Call& call, const std::string& growthItem)
{
    const auto* step = call.Table<Models::GrowthItemGroupCatalogue>().GetGroup(growthItem);
    if (!step) throw Refusal::NotPossible;
    // Coins go first, then the materials one by one. Each payment checks only its own amount.
    PayCoins(call, step->Cost);
    for (const auto& material : step->Materials) PayMaterial(call, material.MaterialID, material.MaterialValue);
}

void PayPanelMaterial(Call& call, const Growing& growing, const std::string& id, int count)
{
    const auto own = Rules::OwnBurstID(growing.Character.ID);
    const auto generic = Rules::GenericBurstID(growing.Rarity());
    if (id != own && id != generic) return PayMaterial(call, id, count);
    // For 5 of an item of which 2 are held, 2 are taken here and the other 3 from its counterpart.
    // If that has fewer than 3, PayMaterial refuses.
    const int asked = std::min(Held(call.Caller, id), count);
    PayMaterial(call, id, asked);
    PayMaterial(call, id == own ? generic : own, count - asked);
}

void SortCharacters(Call& call)
{
    const auto& rows = call.Table<Models::CharacterCatalogue>();
    // The predicate moves as well as judges: it copies the pointer into the other list just before
    // the entry is erased from this one.
    const auto move = [&](auto& from, auto& to, bool hasRow) {
        std::erase_if(from, [&](const OwnedCharacter& owned) {
            if ((rows.GetCharacter(owned->ID) != nullptr) != hasRow) return false;
            to.push_back(owned);
            return true;
        });
    };
    // Who is set aside here has no row, so the second move doesn't bring him back. Afterwards
    // everybody in Characters has one.
    move(call.Caller.Characters, call.Caller.Notes.LeftTheGame, false);
    move(call.Caller.Notes.LeftTheGame, call.Caller.Characters, true);
}

bool IsReleased(Call& call, const UserCharacter& character, const std::string& panelID)
{
    if (std::ranges::count(character.ReleasedPanelIDs, panelID) > 0) return true;
    // A start panel counts even if the character's own list lacks it. An id that is neither listed
    // nor in the table isn't released.
    const auto* panel = call.Table<Board>().CharacterGrowthBoards.Find(panelID);
    return panel && panel->PanelType == Models::PanelType::Start;
}

void MarkCharacters(Call& call)
{
    auto& player = call.Caller;
    // The badge and the two flags are gathered anew from all characters, so what no longer holds
    // has to be cleared first.
    player.Badge = {};
    player.Status.CanAnyEvolution = player.Status.CanAnyBurst = false;
    for (auto& owned : player.Characters) {
        const auto& row = *call.Table<Models::CharacterCatalogue>().GetCharacter(owned->ID);
        const auto rarity = static_cast<Rarity>(row.Rarity);
        auto character = *owned;

        const auto isReleased = [&](const std::string& id) { return IsReleased(call, character, id); };
        character.NextReleasePanelIDs.clear();
        bool canRelease = false;
        for (const auto& panel :
             call.Table<Board>().CharacterGrowthBoards.All<&Board::MasterData::CharacterID>(owned->ID)) {
            // A panel is next if the one before it is released and it isn't itself. One that names
            // no predecessor is never offered.
            if (panel.PrePanelID.empty() || !isReleased(panel.PrePanelID) || isReleased(panel.ID)) continue;
            character.NextReleasePanelIDs.push_back(panel.ID);
            // Once one panel can be paid for, the rest are only listed and no longer checked
            // against the purse.
            canRelease = canRelease || CanPay(call, panel, character, rarity);
        }
        character.CanLvUp = CanLevelUp(call, character, row);
        // Needs the level at which CanLevelUp says no, so a character is never marked for both.
        character.CanEvolution =
            character.Evolution < Rules::MaxEvolution && character.LV >= Rules::MaxLevel(character.Evolution);
        character.CanBurst = character.Burst < Rules::MaxBurst &&
                             HeldOrReplaced(player, Rules::OwnBurstID(owned->ID), character, rarity) > 0;

        if (canRelease) player.Badge.CanReleasePanelCharacterIDs.push_back(owned->ID);
        if (character.CanLvUp) player.Badge.CanStrengthCharacterIDs.push_back(owned->ID);
        player.Status.CanAnyEvolution |= character.CanEvolution;
        player.Status.CanAnyBurst |= character.CanBurst;
        // The copy takes its place only when all its marks are set.
        owned = std::make_shared<UserCharacter>(std::move(character));
    }
}

}
