/*
 * Plays animator states, timelines and particle effects and turns their end into a stream.
 * PlayOneShot is the case from 0 to 1 of PlayOneShotByNormalizedTime, which starts the state
 * through PlayOnSubscribe and then looks at it every frame. Timelines report their stop
 * themselves.
 */
#include "game/data/helpers/animations.h"

#include "framework/ui/extensions.h"

namespace Orvane::EtcHelper {

Stream<AnimatorRef> PlayOnSubscribe(const AnimatorRef& animator, const std::string& stateName, int layer,
                                    float startTime)
{
    return Host::PlayAsObservable(animator, stateName, layer, startTime);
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
    // The animator is tested first, since it may be destroyed while the stream waits. An end of
    // 0.5 means halfway through the state.
    const auto isOver = [=](Unit) {
        return !animator || !animator->IsIn(stateName, layer) ||
               animator->CurrentState(layer).normalizedTime >= endNormalizedTime;
    };
    return PlayOnSubscribe(animator, stateName, layer, startNormalizedTime)
        .FlatMap([isOver](const AnimatorRef&) { return EveryFrame().First(isOver); })
        .Filter([animator](Unit) { return static_cast<bool>(animator); })
        .Map([=](Unit) {
            // The filter above has let through only an animator that still exists; if it is gone,
            // the stream ends without a value.
            if (deactivateAfterFinished) animator->Self().SetActive(false);
            return animator;
        });
}

Stream<Unit> PlayAsObservable(const Ref<Timeline>& director)
{
    // Defer puts off Play until somebody subscribes, and gives each subscription its own flag.
    return Defer([director] {
        director->Play();
        const auto hasStopped = std::make_shared<bool>(false);  // whoever hears of it may have played it anew
        // Do sets the flag before Finally runs, so Stop is called only when the subscription ended
        // before the timeline did.
        return director->OnStopped().First().Do([hasStopped](Unit) { *hasStopped = true; }).Finally([=] {
            if (!*hasStopped && director) director->Stop();
        });
    });
}

void PlayEffect(const Entity& effect)
{
    if (const auto particles = effect.GetInChildren<ParticleSystem>()) particles->Restart();
}

void StopEffect(const Entity& effect)
{
    if (const auto particles = effect.GetInChildren<ParticleSystem>()) particles->Stop();
}

}
