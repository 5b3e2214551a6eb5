/*
 * Shows the growth board of a chosen character for a made-up user, whose characters, boards,
 * materials and coins are written straight into the global CurrentUser. Once the tables are
 * loaded, FillView gives him every character of the catalogue and connects the three dropdowns.
 * Each of them ends in SelectCharacter, which builds the board anew and hands the character to the
 * window; the item dropdown passes through SetItems first.
 */
#include "tools/scenes/growth_board_debug.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/characters/growth/character_grow_window.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/growth_board.h"
#include "game/state/gv.h"
#include "tools/scenes/all_tables.h"

namespace Orvane {

FIELDS(GrowthBoardDebug, Dropdown, UserDataModeDropdown, UserItemModeDropdown, CharacterGrowWindow)

using Models::PanelType;

namespace {

auto PanelsOf(const std::string& characterID)
{
    return MasterLoader::GetMaster<Models::CharacterGrowthBoard>("CGBCatalogue")->GetCharacterPanel(characterID);
}

// Mode 0 releases nothing, 1 only the Evolution and AttackUp_M panels, 2 all of them. The number
// is the place in UserDataModeDropdown, so its options have to keep this order.
bool IsReleased(const Models::PanelDetail& panel, int mode)
{
    const bool isOnTheWay = panel.PanelType == PanelType::Evolution || panel.PanelType == PanelType::AttackUp_M;
    return mode == 2 || (mode == 1 && isOnTheWay);
}

}

void GrowthBoardDebug::OnStart()
{
    tools::LoadAllTables().Subscribe([this](Unit) { FillView(); }).AddTo(this);
}

void GrowthBoardDebug::FillView()
{
    auto& owned = gv::Instance().CurrentUser.Characters;
    owned.clear();
    std::vector<std::string> options;
    for (const auto& row : MasterHelper::GetMaster<Models::CharacterCatalogue>("CHRCatalogue")->Characters) {
        const auto master = MasterLoader::GetMaster<Models::Character>(row.ID);
        owned.push_back(std::make_shared<UserCharacter>(master));
        options.push_back(row.Name + "_" + row.ID);
    }
    // An option reads name_ID, and the ID is taken back out of it as the second part. A name must
    // therefore hold no underscore itself.
    const auto idOf = [](const std::string& option) { return Split(option, "_")[1]; };
    std::ranges::sort(options, {}, idOf);
    const auto first = std::ranges::find(options, FirstSelectID, idOf);
    // Worked out before the options are moved into the dropdown, since the iterator points into
    // them. If FirstSelectID is not in the catalogue, the first option is taken.
    const auto place = first == options.end() ? 0 : static_cast<int>(first - options.begin());
    Dropdown->SetOptions(std::move(options));
    Dropdown->SetValueSilently(place);

    Dropdown->Values().Subscribe([this](int) { SelectCharacter(); }).AddTo(this);
    UserDataModeDropdown->OnValueChanged().Subscribe([this](int) { SelectCharacter(); }).AddTo(this);
    // The place in the dropdown is cast to UserItemMode, so the options must stand in the order of
    // the enum.
    UserItemModeDropdown->OnValueChanged()
        .Subscribe([this](int mode) { SetItems(static_cast<UserItemMode>(mode)); })
        .AddTo(this);
}

void GrowthBoardDebug::SelectCharacter()
{
    UserCharacterGrowthBoard board;
    board.CharacterID = Split(Dropdown->SelectedText(), "_")[1];
    for (const auto& panel : PanelsOf(board.CharacterID)) {
        if (IsReleased(*panel, UserDataModeDropdown->Value())) board.ReleasePanels.push_back({panel->ID});
    }
    // Replaces all boards, so only the chosen character has one. It is in place before the window
    // is given the character.
    gv::Instance().CurrentUser.GrowthBoards = {board};
    CharacterGrowWindow->SetActive(true);
    CharacterGrowWindow->SetCharacter(board.CharacterID);
}

// Of all panels, whether they are released or not. Without items the coins stay as they were.
void GrowthBoardDebug::SetItems(UserItemMode mode)
{
    auto& user = gv::Instance().CurrentUser;
    user.Materials.clear();
    if (mode != UserItemMode::None) {
        const int share = mode == UserItemMode::HalfRelease ? 2 : 1;
        user.Status.G = 0;
        for (const auto& panel : PanelsOf(Split(Dropdown->SelectedText(), "_")[1])) {
            // Added before the check for materials, so a panel that asks for none still counts
            // with its coins.
            user.Status.G += panel->ConditionCoin;
            const auto condition = panel->GetMaterialCondition();
            if (!condition) continue;
            for (const auto& need : condition->GetMaterials()) {
                // Several panels may need the same material; their counts are added up in one
                // entry per ID.
                const auto held = std::ranges::find(user.Materials, need.ID, &UserMaterial::ID);
                if (held == user.Materials.end())
                    user.Materials.push_back({need.ID, need.NeedCount});
                else
                    held->Count += need.NeedCount;
            }
        }
        // Halved after adding up, and rounded down: two panels that need 1 each give 2 / 2 = 1,
        // where halving each would give 0. A total of 5 becomes 2.
        user.Status.G /= share;
        for (auto& held : user.Materials) held.Count /= share;
    }
    Log(LogLevel::Debug, Format("===所持コイン：{0}", user.Status.G));
    for (const auto& held : user.Materials) {
        Log(LogLevel::Debug, Format("===所持アイテム：{0}, 数：{1}", held.ID, held.Count));
    }
    // Sets the character again, so that the window is given it after the new holdings are in
    // place.
    SelectCharacter();
}

}
