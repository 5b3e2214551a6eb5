#pragma once

#include "engine/ui/dropdown.h"
#include "framework/app/behaviour.h"

namespace Orvane {

class CharacterGrowWindow;

// The growth board of any character, with a player who is made up here: how much of it is released, and how much he
// holds of what the rest costs. Nothing of it is asked of a server; releasing a panel is, and so fails here.
class GrowthBoardDebug : public BrindleBehaviour {
public:
    enum class UserItemMode { None, HalfRelease, AllRelease };  // enough for that much of the board

private:
    static constexpr const char* FirstSelectID = "CHR1008001";

    void OnStart() override;
    void FillView();
    void SelectCharacter();
    void SetItems(UserItemMode mode);

    Ref<engine::Dropdown> Dropdown;
    Ref<engine::Dropdown> UserDataModeDropdown;  // nothing released, a few panels on the way, everything
    Ref<engine::Dropdown> UserItemModeDropdown;
    Ref<Orvane::CharacterGrowWindow> CharacterGrowWindow;
};

}
