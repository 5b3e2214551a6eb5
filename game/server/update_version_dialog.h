#pragma once

#include "engine/animation/animator.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

ENUM(UpdateVersionReason, Yes = 0, No = 1)

// Tells the player that this version of the game is too old for its server, and offers the way to the store.
class UpdateVersionDialog : public ExclusiveButtonBlockUI {
public:
    using Reason = UpdateVersionReason;

    static constexpr const char* Dialog_Open = "Dialog_Open";
    static constexpr const char* Dialog_Close = "Dialog_Close";

    static Stream<Reason> Open();
    static Stream<Unit> Open(Function<void()> action);  // for who goes to the store; the others end it without a value

private:
    Flow<Reason> OpenInternal();
    Flow<Unit> OnClick(Reason reason);

    Ref<Button> TransitionAppStoreButton;
    Ref<Button> Close;
    Ref<Animator> DialogAnimator;
    ResultSubject<Reason> _selected;  // a choice made while the dialog still opens counts too
};

}
