#pragma once

#include "game/ui/dialog_base.h"

namespace Orvane {

// Asks a player who has cleared a few quests how he likes the game.
class PromoteReviewDialog : public DialogBase {
protected:
    void OnStart() override;

private:
    Ref<Button> ComfirmButton;  // to the store
    Ref<Button> CloseButton;    // to the support desk
    Ref<Button> CrossButton;
};

}
