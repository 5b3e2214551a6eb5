#include "game/data/helpers/animations.h"

namespace Orvane::EtcHelper {

Stream<AnimatorRef> PlayOnSubscribe(const AnimatorRef& animator, const std::string& stateName, int layer,
                                    float startTime)
{
    return Defer([=] {
        animator->Self().SetActive(true);
        animator->Play(stateName, layer, startTime);
        return Return(animator);
    });
}

Stream<AnimatorRef> PlayOneShot(const AnimatorRef& animator, const std::string& stateName, int layer,
                                bool deactivateAfterFinished)
{
    return PlayOneShotByNormalizedTime(animator, stateName, layer, 0, 1, deactivateAfterFinished);
}

Stream<AnimatorRef> PlayOneShotByNormalizedTime(const AnimatorRef& animator, const std::string& stateName, int layer,
                                                float startNormalizedTime, float endNormalizedTime,
                                                bool deactivateAfterFinished)
{
    const auto isOver = [=](Unit) {
        return !animator || !animator->IsIn(stateName, layer) ||
               animator->CurrentState(layer).normalizedTime >= endNormalizedTime;
    };
    return PlayOnSubscribe(animator, stateName, layer, startNormalizedTime)
        .FlatMap([isOver](const AnimatorRef&) { return EveryFrame().First(isOver); })
        .Filter([animator](Unit) { return static_cast<bool>(animator); })
        .Map([=](Unit) {
            animator->Self().SetActive(!deactivateAfterFinished);
            return animator;
        });
}

}
