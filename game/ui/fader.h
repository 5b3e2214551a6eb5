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
    // subscription stops only a fade that can be skipped; Skip then sets where it should be. Of two fades at once the
    // later one shows, but whoever waits for the other still goes on in time.
    Stream<Unit> Fade(float start, float end, float duration, const Color& color, bool isEnableSkip);
    Stream<Unit> FadeOut(float duration, const Color& color = Color::White)
    {
        return Fade(0, 1, duration, color, false);
    }
    Stream<Unit> FadeIn(float duration, const Color& color = Color::White)
    {
        return Fade(1, 0, duration, color, false);
    }
    void CrossFade(const Color& color, float duration);  // from what it shows, in the game's time
    void LetThrough();                                   // touches, until the next fade: the game goes on beneath it
    void Skip(float end);
    void Reset();

private:
    Ref<Image> FadeImage;
    float FadeTime = 1;
    int _fades = 0;
};

}
