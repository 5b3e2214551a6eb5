#include "game/ui/fader.h"

#include "engine/ui/image.h"
#include "game/data/helpers/fades.h"

namespace Orvane {

FIELDS(Fader, FadeImage, FadeTime)

Stream<Unit> Fader::Fade(float start, float end, float duration, const Color& color, bool isEnableSkip)
{
    FadeImage->SetColor(color.WithAlpha(start));
    FadeImage->SetCatchesTouches(end > 0);
    const auto fade =
        Count<float>(this, start, end, duration < 0 ? FadeTime : duration, [this, number = ++_fades](float alpha) {
            if (number == _fades) FadeImage->SetAlpha(alpha);
        });
    fade->SetClock(Clock::Real);
    return isEnableSkip ? WaitForCompletedWithCancel(fade) : WaitForCompleted(fade);
}

void Fader::CrossFade(const Color& color, float duration)
{
    FadeImage->SetCatchesTouches(color.a > 0);
    Count<float>(this, 0, 1, duration, [this, from = FadeImage->Color(), color, number = ++_fades](float share) {
        if (number == _fades) FadeImage->SetColor(Lerp(from, color, share));
    });
}

void Fader::LetThrough() { FadeImage->SetCatchesTouches(false); }

void Fader::Skip(float end)
{
    ++_fades;
    FadeImage->SetAlpha(end);
    FadeImage->SetCatchesTouches(end > 0);
}

void Fader::Reset()
{
    Skip(0);
    FadeImage->SetColor({1, 1, 1, 0});
}

}
