#pragma once

#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Calls any function of the game's server, the account service's names, the store and both clocks, with a request that
// is written here, and shows what it answers. The player's own data follow it, as in the game.
class APITest : public ExclusiveButtonBlockUI {
protected:
    void OnStart() override;

private:
    Flow<Unit> LogIn();
    Flow<Unit> Call();
    Flow<Unit> Leave();
    void ShowExample(int function);

    Ref<engine::Button> Back, CallButton;
    Ref<engine::Label> BackendID, Result;
    Ref<engine::Dropdown> Functions;
    Ref<engine::InputField> Request;

    std::string _inviteKey;  // of the last invitation; a request says "!" for it, and "?" for a new id
};

}
