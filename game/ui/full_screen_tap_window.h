#pragma once

#include "engine/ui/image.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// A picture over the whole screen, which goes with a tap.
class FullScreenTapWindow : public DialogBase {
public:
    static Stream<Unit> Open(const Sprite& sprite);  // yields when it has gone

private:
    using DialogBase::Open;
    void Show(const Sprite& sprite);

    Ref<Button> WindowButton;
    Ref<Image> DisplayImage;
};

}
