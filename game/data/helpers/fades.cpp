/*
 * Ties tweens to subscriptions: however the stream ends, Finally kills the tween.
 */
#include "game/data/helpers/fades.h"

#include "engine/ui/fades.h"

namespace Orvane {

Stream<Unit> WaitForCompletedWithCancel(const Ptr<Tween>& tween)
{
    return WaitForCompleted(tween).Finally([tween] { tween->Kill(); });
}

Stream<Unit> AlphaToWithCancel(Graphic& image, float endValue, float duration)
{
    const auto fade = FadeTo(image, endValue, duration);
    // The tween may outlive the picture, so it holds a Ref and tests it before use.
    fade->OnKill([shown = Ref<Graphic>(&image)] {
        if (shown) shown->SetAlpha(0);
    });
    return WaitForCompletedWithCancel(fade);
}

Stream<Unit> SkipAlphaTo(Graphic& image, float startValue, float endValue, float duration)
{
    // Set before the fade is made, so that it sets out from this value.
    image.SetAlpha(startValue);
    return AlphaToWithCancel(image, endValue, duration);
}

}
