#pragma once

#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// The id and the password with which a player takes the account over to another device.
class AccountBindingOptions : public ScreenPart {
protected:
    void OnStart() override;

private:
    Flow<Unit> Reissue();

    Ref<Button> AccountConnect;  // a new password
    Ref<Button> UserIDCopyButton, PasswordCopyButton;
    Ref<Label> AccountID, AccountPassword;
};

}
