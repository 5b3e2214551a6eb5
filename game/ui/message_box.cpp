/*
 * Asks the player something in a box cloned for the occasion and yields his answer as a stream.
 * The public helpers choose a type and lead to Open, which loads the template when somebody
 * subscribes and then runs Ask. Ask sets up the buttons and waits on _selected; a press runs
 * Answer, which closes the box and feeds _selected. Confirm, Consent and the others narrow the
 * reason down to what their callers need.
 */
#include "game/ui/message_box.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "framework/core/exceptions.h"
#include "game/data/helpers/animations.h"

namespace Orvane {

FIELDS(MessageBox, BASE(DialogBase), Caption, Message, OK, Yes, No, Reject, CloseButton, Window, DialogAnimator)

Stream<MessageBoxReason> MessageBox::Open(const std::string& caption, const std::string& message, Type type,
                                          MenuButtonType buttonOkType, MenuButtonType buttonCancelType)
{
    return engine::Defer([=] {
        return TemplateFactory::CloneAsync<MessageBox>(Template).FlatMap([=](const Ref<MessageBox>& box) {
            return box->Ask(caption, message, type, buttonOkType, buttonCancelType);
        });
    });
}

Stream<MessageBoxReason> MessageBox::Open(const std::string& caption, const std::string& message, Type type,
                                          const Stream<Unit>& isDead)
{
    return engine::Defer([=] {
        // The signal may come before the template has loaded: then no box opens. Later it closes the box, whoever still
        // waits for an answer.
        const auto end = std::make_shared<ReadOnlyProperty<Unit>>(isDead);
        return TemplateFactory::CloneAsync<MessageBox>(Template)
            .FlatMap([=](const Ref<MessageBox>& box) {
                // The subscription belongs to the box and goes with it. TakeUntil below ends the
                // caller's stream at the same signal, without an answer.
                end->Subscribe([box, end](Unit) { box->Destroy(); }).AddTo(*box);
                return box->Ask(caption, message, type, MenuButtonType::Ok, MenuButtonType::Cancel);
            })
            .TakeUntil(Stream<Unit>(*end));
    });
}

// The strings are taken by value because the coroutine waits for the player, long after the
// caller's own may be gone.
Flow<MessageBoxReason> MessageBox::Ask(std::string caption, std::string message, Type type, MenuButtonType buttonOkType,
                                       MenuButtonType buttonCancelType)
{
    // Starts at no size, so the box doesn't flash up in full before the opening animation.
    Window->place.scale = Vector3::Zero;
    Caption->SetText(caption);
    Message->SetText(message);

    // Confirm shows OK, Choice shows Yes and No, Cancel shows Reject, and NoButton shows none of
    // them. The close button is shown if the template has it switched on, whatever the type; it
    // counts as No for a choice and as Cancel otherwise.
    const struct {
        Ref<Button> button;
        Reason reason;
        MenuButtonType sound;
        bool shown;
    } answers[] = {
        {OK, Reason::Ok, buttonOkType, type == Type::Confirm},
        {Yes, Reason::Yes, buttonOkType, type == Type::Choice},
        {No, Reason::No, buttonCancelType, type == Type::Choice},
        {Reject, Reason::Cancel, buttonOkType, type == Type::Cancel},
        {CloseButton, type == Type::Choice ? Reason::No : Reason::Cancel, MenuButtonType::CloseWindow,
         CloseButton->Self().IsActiveSelf()},
    };
    for (const auto& answer : answers) {
        answer.button->Self().SetActive(answer.shown);
        // The reason is copied into the handler, since the table is local to this coroutine.
        Bind(answer.button, answer.sound, [this, reason = answer.reason] { return Answer(reason); });
    }
    co_await EtcHelper::PlayOneShot(DialogAnimator, Dialog_Open);
    co_return co_await _selected;
}

// The answer goes out last, after the closing animation and Destroy, so whatever the asker does
// next doesn't start over a box that is still closing.
Flow<Unit> MessageBox::Answer(Reason reason)
{
    Window->SetActive(false);
    co_await EtcHelper::PlayOneShot(DialogAnimator, Dialog_Close);
    Destroy();
    _selected.OnNext(reason);
}

// Drops the reason, so the close button lets the caller go on just as OK does.
Stream<Unit> MessageBox::Confirm(const std::string& caption, const std::string& message, MenuButtonType buttonOkType)
{
    return Open(caption, message, Type::Confirm, buttonOkType, MenuButtonType::Cancel).ToUnit();
}

Stream<MessageBoxReason> MessageBox::Choice(const std::string& caption, const std::string& message)
{
    return Open(caption, message, Type::Choice, MenuButtonType::Ok, MenuButtonType::Cancel);
}

// Yields on Yes alone. After No the stream ends without a value, and steps chained to it with
// FlatMap don't run.
Stream<Unit> MessageBox::Consent(const std::string& caption, const std::string& message)
{
    return Choice(caption, message).Filter([](Reason answer) { return answer == Reason::Yes; }).ToUnit();
}

// Yields when the player rejects or closes the box; if isDead comes first, the stream ends without
// a value.
Stream<Unit> MessageBox::Cancel(const std::string& caption, const std::string& message, const Stream<Unit>& isDead)
{
    return Open(caption, message, Type::Cancel, isDead).ToUnit();
}

// None of the four answer buttons shows here, so it is mainly isDead that takes the box away.
Stream<Unit> MessageBox::NoButton(const std::string& caption, const std::string& message, const Stream<Unit>& isDead)
{
    return Open(caption, message, Type::NoButton, isDead).ToUnit();
}

Stream<Unit> MessageBox::Error(const std::string& message, const std::string& title) { return Confirm(title, message); }

namespace {

// typeid on the dereferenced pointer names the class that was thrown, not std::exception.
// Something thrown that isn't a std::exception gives "unknown".
std::string KindOf(const std::exception_ptr& error)
{
    const auto* known = As<std::exception>(error);
    return known ? TypeName(typeid(*known)) : "unknown";
}

}

Stream<Unit> MessageBox::Error(const std::string& message, const std::exception_ptr& exception)
{
    // Shows the caller's message first, then the class of the error, then the message of its root
    // cause.
    return Confirm("エラー", Format("{0}\n\nException={1}\n\nERROR={2}", message, KindOf(exception),
                                    GetRootCauseMessage(exception)));
}

Stream<Unit> MessageBox::Error(const std::exception_ptr& exception)
{
    return Confirm("エラー", Format("Exception={0}\n\nERROR={1}", KindOf(exception), GetRootCauseMessage(exception)));
}

}
