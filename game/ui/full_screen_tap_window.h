#pragma once

#include "engine/ui/image.h"
#include "framework/app/behaviour.h"

namespace engine {
class Button;
}

namespace Orvane {

// A picture over the whole screen, which goes with a tap.
class FullScreenTapWindow : public BrindleBehaviour {
public:
    static Stream<Unit> Open(const Sprite& sprite);  // yields when it has been tapped

private:
    void Show(const Sprite& sprite);

    Ref<Button> WindowButton;
    Ref<Image> DisplayImage;
    ResultSubject<Unit> _clicked;
};

}
