/*
 * Brackets a scene change with two iris motions. FadeOut ends with Cover in front, and FadeIn
 * takes Cover away before it plays and hides the iris afterwards.
 */
#include "game/ui/animation_fader.h"

#include "game/data/helpers/animations.h"

namespace Orvane {

FIELDS(AnimationFader, IrisiInOutAnimator, IrisInOut, Cover)

Stream<Unit> AnimationFader::Play(const std::string& state)
{
    IrisiInOutAnimator->Self().SetActive(true);
    return EtcHelper::PlayOneShotByNormalizedTime(IrisiInOutAnimator, state, 0, 0, 1, true).ToUnit();
}

Stream<Unit> AnimationFader::FadeOut()
{
    return Defer([this] {
        Cover->SetActive(false);
        // FadeIn leaves the iris hidden, so it must be shown before the motion starts.
        HideIris(false);
        return Play("IrisOut").Do([this](Unit) { Cover->SetActive(true); });
    });
}

Stream<Unit> AnimationFader::FadeIn()
{
    return Defer([this] {
        Cover->SetActive(false);
        return Play("IrisIn").Do([this](Unit) { HideIris(true); });
    });
}

}
