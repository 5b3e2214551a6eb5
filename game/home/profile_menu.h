#pragma once

#include <array>

#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace engine {
class PaperFigure;
}

namespace Orvane {

class ChangePlayerNameDialog;
class CharacterListPanel;
class CharacterNode;

// Who the player is, and which two of his characters others see and may borrow. What he changes goes to the server when
// he leaves by back or home.
class ProfileMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
protected:
    void OnEnable() override;
    void OnStart() override;

private:
    void ShowLevel();
    void ShowAssists();
    void Choose(std::size_t place);
    void Take(const std::string& id);
    Flow<Unit> Leave(bool toHome);
    Flow<Unit> UpdateProfile();

    Ref<Button> BackButton, HomeButton, NameChangeButton, CopyIDButton;
    Ref<Button> ShowAssist1IconsButton, ShowAssist2IconsButton;
    Ref<CharacterNode> Assist1CharacterIcon, Assist2CharacterIcon;
    Ref<Label> PlayerNameText, PlayerLevelText, EXPText, PlayerIDText;
    Ref<Slider> EXPProgressSlider;
    Ref<PaperFigure> Favorite;
    Ref<CharacterListPanel> AssistCharacterListPanel;
    Ref<Orvane::ChangePlayerNameDialog> ChangePlayerNameDialog;

    std::array<std::string, 2> _favorites;  // as the player has chosen them so far
    std::size_t _place = 0;                 // of them, for which he is choosing
    bool _isChanged = false;
};

}
