/*
 * Clones the dialog from its template, plays it in and waits for one of its two buttons. The
 * choice is given out after the closing animation and Destroy, so the action of the second Open
 * starts once the dialog is gone.
 */
#include "game/server/update_version_dialog.h"

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/animations.h"

namespace Orvane {

FIELDS(UpdateVersionDialog, TransitionAppStoreButton, Close, DialogAnimator)

Stream<UpdateVersionReason> UpdateVersionDialog::Open()
{
    return TemplateFactory::CloneAsync<UpdateVersionDialog>("Templates/UI/UpdateVersionDialog")
        .FlatMap([](const Ref<UpdateVersionDialog>& dialog) { return dialog->OpenInternal(); });
}

Stream<Unit> UpdateVersionDialog::Open(Function<void()> action)
{
    // A No is filtered out here, so the action doesn't run.
    return Open().IsTrue([](Reason reason) { return reason == Reason::Yes; }).Map([action](Reason) { action(); });
}

Flow<UpdateVersionReason> UpdateVersionDialog::OpenInternal()
{
    // Bound before the opening animation is awaited, so that the buttons already answer while it
    // plays.
    Bind(TransitionAppStoreButton, MenuButtonType::Ok, [this] { return OnClick(Reason::Yes); });
    Bind(Close, MenuButtonType::CloseWindow, [this] { return OnClick(Reason::No); });
    co_await EtcHelper::PlayOneShot(DialogAnimator, Dialog_Open);
    co_return co_await _selected;
}

Flow<Unit> UpdateVersionDialog::OnClick(Reason reason)
{
    co_await EtcHelper::PlayOneShot(DialogAnimator, Dialog_Close);
    Destroy();
    _selected.OnNext(reason);
}

}
