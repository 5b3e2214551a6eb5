#pragma once

#include "engine/animation/tween.h"
#include "engine/core/color.h"
#include "framework/app/behaviour.h"

namespace engine {
class Image;
}

namespace Orvane {

// A full-screen image that covers the screen and clears it again. It keeps the colour and alpha of its last fade.
class Fader : public BrindleBehaviour {
public:
    // The fade starts at the call; the stream yields when it has ended. A negative duration means FadeTime. Ending the
    // subscription stops only a fade that can be skipped; Skip then sets where it should be.
    Stream<Unit> Fade(float start, float end, float duration, const Color& color, bool isEnableSkip);
    void Skip(float end);
    void Reset();

private:
    Ref<Image> FadeImage;
    float FadeTime = 1;
    Ptr<Tween> _running;
};

}
