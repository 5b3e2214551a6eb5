#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class DeleteAccountDialog;

// What the system menu offers beside other menus, in whichever form it comes: service pages and the way to the title.
class MenuEntries : public ScreenPart {
protected:
    void OnStart() override;

private:
    Ref<Button> TitleButton, DeleteAccountButton, FAQButton, PrivacyPolicyButton;
    Ref<Orvane::DeleteAccountDialog> DeleteAccountDialog;
};

// Asks first. From the question on, whatever the answer, a new day no longer leads to the title by itself.
Stream<Unit> ReturnToTitle();

}
