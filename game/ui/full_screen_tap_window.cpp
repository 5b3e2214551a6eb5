#include "game/ui/full_screen_tap_window.h"

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"

namespace Orvane {

FIELDS(FullScreenTapWindow, BASE(DialogBase), WindowButton, DisplayImage)

Stream<Unit> FullScreenTapWindow::Open(const Sprite& sprite)
{
    return engine::Defer([sprite] {
        return TemplateFactory::CloneAsync<FullScreenTapWindow>("Templates/UI/FullScreenTapWindow")
            .FlatMap([sprite](const Ref<FullScreenTapWindow>& window) {
                window->Show(sprite);
                return window->OnClose().First().ToUnit();
            });
    });
}

void FullScreenTapWindow::Show(const Sprite& sprite)
{
    DisplayImage->SetPicture(sprite);
    DisplayImage->SetNativeSize();
    // Its own, so that a tap closes it also when nobody waits for that any more.
    WindowButton->OnClick().First().Subscribe([this](Unit) { CloseAnimation(Cause::Close); }).AddTo(this);
    OnClose().Subscribe([this](Cause) { Destroy(); }).AddTo(this);
}

}
