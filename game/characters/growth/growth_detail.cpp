/*
 * Turns the panel tables and the player's present state into a snapshot of a growth board.
 * GrowthBoradData::Of makes one GrowthDetail for each panel of the character, and the constructor
 * of its condition works out at once whether it is released, what hinders it and whether it can be
 * released. These results don't follow later changes, so the data has to be made again after a
 * release or a purchase. SkillDetail is the exception: it reads the character's skill levels when
 * it is called.
 */
#include "game/characters/growth/growth_detail.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/server/growth.h"
#include "game/rules/skill_limits.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

using ReasonType = GrowthDetailCondition::ReasonType;
using Models::GrowthBoardRewardType;

constexpr const char* boards = "CGBCatalogue";

// A player without a record for this board has released nothing.
bool IsListed(const UserCharacterGrowthBoard* board, const std::string& panelID)
{
    return board && board->IsReleased(panelID);
}

// All that lies before it.
bool IsWayFree(const Models::PanelDetail& panel, const UserCharacterGrowthBoard* board)
{
    const auto master = MasterLoader::GetMaster<Models::CharacterGrowthBoard>(boards);
    // Walks back until a panel names no predecessor; one unreleased panel on the way is enough to
    // close it. The raw pointer outlives before, so the table has to keep its panels alive.
    for (const auto* at = &panel; !at->PrePanelID.empty();) {
        const auto before = master->GetPanel(at->PrePanelID);
        const bool isStart = before && before->PanelType == Models::PanelType::Start;  // nobody has to release it
        if (!isStart && !IsListed(board, at->PrePanelID)) return false;
        // The id is listed as released but the table doesn't know it, so there is nothing further
        // to follow and the way counts as free.
        if (!before) break;
        at = before.get();
    }
    return true;
}

// The burst message has two slots, first for the item asked for, then for the one used up instead.
// CheckMaterials fills them; the other messages are complete as they stand.
std::string MessageOf(ReasonType type)
{
    switch (type) {
        case ReasonType::UnreleasedPrePanel:
            return "前のパネルを解放してください";
        case ReasonType::NotEnoughLevel:
            return "レベルが足りません";
        case ReasonType::NotEnoughMaterials:
            return "素材が足りません";
        case ReasonType::NotEnoughCoin:
            return "ゴールドが足りません";
        case ReasonType::NotCharacterBurst:
            return "{0}が足りないため、{1}が消費されます";
    }
    return "";
}

}

// An item without an entry counts as zero.
int HeldCount(const std::string& materialID)
{
    const auto* held = gv::Instance().GetUserMaterial(materialID);
    return held ? held->Count : 0;
}

// ---- Burst items

BurstItems::BurstItems(const std::string& characterID) : Own(Rules::OwnBurstID(characterID))
{
    // The rarity comes from the player's own character, so he has to have it. The condition's
    // constructor returns before it gets here if he hasn't.
    const auto& master = gv::Instance().GetUserCharacter(characterID)->Character();
    Generic = gv::Generic_Burst_GameItem_ID(static_cast<Rarity>(master->Rarity));
}

const std::string& BurstItems::StandInFor(const std::string& item) const
{
    // The result is a reference, so the empty answer has to outlive the call.
    static const std::string none;
    return item == Own ? Generic : item == Generic ? Own : none;
}

// ---- Conditions

GrowthDetailCondition::GrowthDetailCondition(const Models::PanelDetail& panel, const UserCharacterGrowthBoard* board)
    : IsReleased(panel.PanelType == Models::PanelType::Start || IsListed(board, panel.ID))
{
    // Checked before the early return, so that released panels get this reason too: the lines of
    // the board take their style from it.
    if (!IsWayFree(panel, board)) Add(ReasonType::UnreleasedPrePanel);
    // For a released panel, or a character the player doesn't have, CanRelease stays false and no
    // prices are compared.
    if (IsReleased || !gv::Instance().HasUserCharacter(panel.CharacterID)) return;

    if (gv::Instance().GetUserCharacter(panel.CharacterID)->LV < panel.ConditionLv) Add(ReasonType::NotEnoughLevel);
    if (gv::Instance().CurrentUser.Status.G < panel.ConditionCoin) Add(ReasonType::NotEnoughCoin);
    CheckMaterials(panel);
    CanRelease = Reasons.empty() || (Reasons.size() == 1 && HasReason(ReasonType::NotCharacterBurst));
}

// The first that is missing is enough to know.
void GrowthDetailCondition::CheckMaterials(const Models::PanelDetail& panel)
{
    const auto condition = panel.GetMaterialCondition();
    if (!condition) return;
    const BurstItems burst(panel.CharacterID);
    for (const auto& need : condition->GetMaterials()) {
        int held = HeldCount(need.ID);
        const auto& standIn = burst.StandInFor(need.ID);
        if (const int others = HeldCount(standIn); held < need.NeedCount && others > 0) {
            held += others;
            const auto asked = Models::FindItem(need.ID);
            const auto used = Models::FindItem(standIn);
            const auto text = MessageOf(ReasonType::NotCharacterBurst);
            Reasons.push_back(
                {ReasonType::NotCharacterBurst, asked && used ? Format(text, asked->Name, used->Name) : text});
        }
        if (held < need.NeedCount) return Add(ReasonType::NotEnoughMaterials);
    }
}

void GrowthDetailCondition::Add(ReasonType type) { Reasons.push_back({type, MessageOf(type)}); }

bool GrowthDetailCondition::HasReason(ReasonType type) const
{
    return std::ranges::count(Reasons, type, &Reason::Type) > 0;
}

std::string GrowthDetailCondition::GetReasonText() const
{
    for (const auto first : {ReasonType::UnreleasedPrePanel, ReasonType::NotEnoughLevel}) {
        if (HasReason(first)) return MessageOf(first);
    }
    std::vector<std::string> messages;
    for (const auto& reason : Reasons) messages.push_back(reason.Message);
    return Join(" ", messages);
}

// ---- Panels

GrowthDetail::GrowthDetail(Models::PanelDetailPtr panel, const UserCharacterGrowthBoard* board)
    : Master(std::move(panel)), Condition(*Master, board)
{
    if (const auto condition = Master->GetMaterialCondition()) CostMaterials = condition->GetMaterials();
}

std::string GrowthDetail::SkillDetail() const
{
    using Server::StrengthenSkillType;
    if (!gv::Instance().HasUserCharacter(Master->CharacterID)) return "";
    const auto owned = gv::Instance().GetUserCharacter(Master->CharacterID);
    const auto& character = *owned->Character();
    Models::SkillDataPtr skill;
    // Picks the skill one level above the present one: at level 3 of 5 that is level 4, at 5 of 5
    // none. Each skill reward overwrites the last, so with several the final one decides the text.
    const auto show = [&](StrengthenSkillType type, int level, int highest) {
        skill = level < highest ? character.GetSkillData(type, level + 1) : nullptr;
    };
    for (const auto& reward : Master->GetRewards()) {
        switch (reward.Type) {
            case GrowthBoardRewardType::ActionSkillUp:
                show(StrengthenSkillType::Action, owned->ActionLV, Rules::MaxSkillLevel);
                break;
            case GrowthBoardRewardType::Passive1Up:
                show(StrengthenSkillType::Passive1, owned->Passive1LV(), Rules::MaxSkillLevel);
                break;
            case GrowthBoardRewardType::Passive2Up:
                show(StrengthenSkillType::Passive2, owned->Passive2LV(), Rules::MaxSkillLevel);
                break;
            case GrowthBoardRewardType::Passive3Up:
                show(StrengthenSkillType::Passive3, owned->Passive3LV(), Rules::MaxSkillLevel);
                break;
            case GrowthBoardRewardType::BossSkillUp:
                // The highest level of this skill depends on the character; the others share a
                // fixed one.
                show(StrengthenSkillType::Special, owned->BossLV, character.GetEffectiveSkillMaxLv());
                break;
            default:
                break;
        }
    }
    return skill ? Format("Lv{0}:{1}", skill->LV, skill->Description) : "";
}

// ---- The board

GrowthBoradData GrowthBoradData::Of(const std::string& characterID)
{
    // May be null, which IsListed takes as nothing released.
    const auto* board = gv::Instance().GetUserGrowthBoard(characterID);
    const auto master = MasterLoader::GetMaster<Models::CharacterGrowthBoard>(boards);
    GrowthBoradData data;
    for (const auto& panel : master->GetCharacterPanel(characterID)) data.Details.emplace_back(panel, board);
    return data;
}

// The pointer leads into Details and is good only until that list is changed or replaced.
const GrowthDetail* GrowthBoradData::Find(const std::string& panelID) const
{
    const auto found = std::ranges::find(Details, panelID, &GrowthDetail::ID);
    return found == Details.end() ? nullptr : &*found;
}

}
