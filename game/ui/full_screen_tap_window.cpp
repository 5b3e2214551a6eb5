#include "game/ui/full_screen_tap_window.h"

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"

namespace Orvane {

FIELDS(FullScreenTapWindow, WindowButton, DisplayImage)

Stream<Unit> FullScreenTapWindow::Open(const Sprite& sprite)
{
    return engine::Defer([sprite] {
        return TemplateFactory::CloneAsync("Templates/UI/FullScreenTapWindow")
            .FlatMap([sprite](const Ref<Entity>& made) {
                const auto window = made->Get<FullScreenTapWindow>();
                window->DisplayImage->SetPicture(sprite);
                window->DisplayImage->SetNativeSize();
                return window->WindowButton->OnClick().First().Do([made](Unit) { made->Destroy(); });
            });
    });
}

}
