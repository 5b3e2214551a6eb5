#include "game/ui/fader.h"

#include "engine/ui/image.h"
#include "game/data/helpers/fades.h"

namespace Orvane {

FIELDS(Fader, FadeImage, FadeTime)

Stream<Unit> Fader::Fade(float start, float end, float duration, const Color& color, bool isEnableSkip)
{
    if (_running) _running->Kill();
    FadeImage->SetColor(color.WithAlpha(start));
    FadeImage->SetCatchesTouches(end > 0);
    _running = Count<float>(this, start, end, duration < 0 ? FadeTime : duration,
                            [image = FadeImage](float alpha) { image->SetAlpha(alpha); });
    _running->SetClock(Clock::Real);
    return isEnableSkip ? WaitForCompletedWithCancel(_running) : WaitForCompleted(_running);
}

void Fader::Skip(float end)
{
    if (_running) _running->Kill();
    FadeImage->SetAlpha(end);
    FadeImage->SetCatchesTouches(end > 0);
}

void Fader::Reset()
{
    Skip(0);
    FadeImage->SetColor({1, 1, 1, 0});
}

}
