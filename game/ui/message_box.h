#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/label.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

ENUM(MessageBoxType, Confirm = 0, Choice = 1, Cancel = 2, NoButton = 3)
ENUM(MessageBoxReason, Yes = 0, No = 1, Ok = 2, Cancel = 3)

// The one modal message: a caption, a text and up to two answers. Each call makes a new box, which goes with the
// answer. The stream yields it when the box has closed, and ends without one when `isDead` closed the box first.
class MessageBox : public DialogBase {
public:
    using Type = MessageBoxType;
    using Reason = MessageBoxReason;

    static Stream<Reason> Open(const std::string& caption, const std::string& message, Type type,
                               MenuButtonType buttonOkType, MenuButtonType buttonCancelType);
    static Stream<Reason> Open(const std::string& caption, const std::string& message, Type type,
                               const Stream<Unit>& isDead);
    static Stream<Unit> Confirm(const std::string& caption, const std::string& message,
                                MenuButtonType buttonOkType = MenuButtonType::Ok);
    static Stream<Reason> Choice(const std::string& caption, const std::string& message);
    static Stream<Unit> Consent(const std::string& caption, const std::string& message);  // yields only after a yes
    static Stream<Unit> Cancel(const std::string& caption, const std::string& message, const Stream<Unit>& isDead);
    static Stream<Unit> NoButton(const std::string& caption, const std::string& message, const Stream<Unit>& isDead);

    // The message comes first.
    static Stream<Unit> Error(const std::string& message, const std::string& title);
    static Stream<Unit> Error(const std::string& message, const std::exception_ptr& exception);
    static Stream<Unit> Error(const std::exception_ptr& exception);

private:
    static constexpr const char* Template = "Templates/UI/MessageBox";
    static constexpr const char* Dialog_Open = "Dialog_Open";
    static constexpr const char* Dialog_Close = "Dialog_Close";

    Flow<Reason> Ask(std::string caption, std::string message, Type type, MenuButtonType buttonOkType,
                     MenuButtonType buttonCancelType);
    Flow<Unit> Answer(Reason reason);

    Ref<Label> Caption;
    Ref<Label> Message;
    Ref<Button> OK, Yes, No, Reject;
    Ref<Button> CloseButton;
    Ref<Entity> Window;
    Ref<Animator> DialogAnimator;
    ResultSubject<Reason> _selected;
};

}
