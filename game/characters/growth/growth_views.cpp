/*
 * Shows a character's values and the progress of his growth board. InitCharacter sets the values
 * at once; UpdateStatus later lets each label count from the value that it remembers to the new
 * one. The progress view compares the panels in gv with those in the master data.
 */
#include "game/characters/growth/growth_views.h"

#include <algorithm>
#include <cmath>

#include "engine/core/text.h"
#include "game/characters/growth/counting.h"
#include "game/data/master_loader.h"
#include "game/data/models/growth_board.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"

namespace Orvane {

FIELDS(GrowthBoardStatusLabel, ValueText)
FIELDS(GrowthBoardCharacterView, characterNode, CP, Hp, Attack, Defense, ChangeCT, SkillCT)
FIELDS(GrowthBoardProgressView, ProgressText, MaxText)

void GrowthBoardStatusLabel::Initialize(float value)
{
    _value = value;
    // Start and end are the same, so the number stands there without counting.
    CountUp(ValueText, value, value);
}

void GrowthBoardStatusLabel::UpdateValue(float value)
{
    if (value == _value) return;
    // Going from 1200 to 1350 shows whole numbers only, while 12.5 to 12 keeps one decimal place
    // on the way.
    const bool areWhole = value == std::floor(value) && _value == std::floor(_value);  // so is all between them
    const auto format = areWhole ? "N0" : "#,0.#";
    // The exchange hands over the old value as the start and remembers the new one for the next
    // update.
    CountUp(ValueText, std::exchange(_value, value), value, format);
}

// Both callers go through this one list, so a label added here is both initialized and updated.
template<class F> void GrowthBoardCharacterView::ForEachValue(const UserCharacter& character, F show)
{
    show(*CP, static_cast<float>(character.CP()));
    show(*Hp, static_cast<float>(character.ModifiedTotalHP()));
    show(*Attack, static_cast<float>(character.ModifiedTotalATK()));
    show(*Defense, static_cast<float>(character.ModifiedTotalDEF()));
    show(*ChangeCT, character.ModifiedPlayerChangeCT());
    show(*SkillCT, character.ModifiedActionSkillCT());
}

void GrowthBoardCharacterView::InitCharacter(const OwnedCharacter& character)
{
    characterNode->Initialize(character);
    ForEachValue(*character, [](GrowthBoardStatusLabel& label, float value) { label.Initialize(value); });
}

void GrowthBoardCharacterView::UpdateStatus(const OwnedCharacter& character)
{
    characterNode->Initialize(character);
    ForEachValue(*character, [](GrowthBoardStatusLabel& label, float value) { label.UpdateValue(value); });
}

void GrowthBoardProgressView::UpdateView(const std::string& characterID)
{
    const auto* board = gv::Instance().GetUserGrowthBoard(characterID);
    const auto master = MasterLoader::GetMaster<Models::CharacterGrowthBoard>("CGBCatalogue");
    // The first panel is left out on both sides: 1 released of 31 reads as 0 / 30. The floor of 0
    // covers a character without a board or panels.
    const auto withoutFirst = [](std::size_t count) { return std::max(static_cast<int>(count) - 1, 0); };
    const int released = withoutFirst(board ? board->ReleasePanels.size() : 0);
    const int all = withoutFirst(master->GetCharacterPanel(characterID).size());
    _isComplete = released >= all;
    ProgressText->SetText(released);
    MaxText->SetText(Format("/ {0}", all));
}

}
