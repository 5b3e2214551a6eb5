#pragma once

#include "game/ui/dialog_base.h"

namespace Orvane {

// Leads to the support desk, which deletes accounts. The game itself goes on unchanged.
class DeleteAccountDialog : public DialogBase {
protected:
    void OnStart() override;

private:
    Ref<Button> ComfirmButton, CloseButton, CrossButton;
};

}
