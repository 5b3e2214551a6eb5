#include "framework/ui/extensions.h"

#include "engine/ui/fades.h"
#include "framework/rx/observable.h"

namespace Brindle::Host {

bool IsCurrentStateMatched(const Ref<Animator>& animator, const std::string& stateName, int layer)
{
    return animator->IsIn(stateName, layer);
}

Stream<Ref<Animator>> PlayAsObservable(const Ref<Animator>& animator, const std::string& stateName, int layer,
                                       float normalizedTime)
{
    return Defer([=] {
        SetActive(animator, true);
        animator->Play(stateName, layer, normalizedTime);
        return Return(animator);
    });
}

Stream<Ref<Animator>> WaitForCompleted(const Stream<Ref<Animator>>& source, const std::string& stateName)
{
    return source.FlatMap([stateName](const Ref<Animator>& animator) {
        return Observable::WaitForFalse([=] { return animator && animator->IsIn(stateName); }).First().To(animator);
    });
}

Stream<Ref<Animator>> PlayAndWait(const Ref<Animator>& animator, const std::string& stateName, int layer,
                                  float normalizedTime, bool deactivateAfterFinished)
{
    return WaitForCompleted(PlayAsObservable(animator, stateName, layer, normalizedTime), stateName)
        .Do([=](const Ref<Animator>& played) {
            if (played && deactivateAfterFinished) SetActive(played, false);
        });
}

Stream<Unit> AlphaTo(const Ref<Image>& image, float endValue, float duration)
{
    return engine::WaitForCompleted(FadeTo(*image, endValue, duration));
}

Stream<Unit> AlphaTo(const Ref<Image>& image, float startValue, float endValue, float duration)
{
    image->SetAlpha(startValue);
    return AlphaTo(image, endValue, duration);
}

Ref<ParticleSystem> PlayWithChildren(const Ref<ParticleSystem>& particles, bool withChildren)
{
    PlayWithChildren(particles->Self().GetAllInChildren<ParticleSystem>(false), withChildren);
    return particles;
}

void PlayWithChildren(const std::vector<Ref<ParticleSystem>>& particles, bool withChildren)
{
    for (const auto& each : particles) each->Restart(withChildren);
}

Stream<Unit> WaitForCompleted(const Ref<ParticleSystem>& particles)
{
    return Observable::WaitForFalse([particles] { return particles && particles->IsAlive(); }).First();
}

Stream<Unit> PlayAndWait(const Ref<ParticleSystem>& particles, bool withChildren)
{
    PlayWithChildren(particles, withChildren);
    return WaitForCompleted(particles);
}

Subscription SubscribeToActive(const Stream<bool>& source, const Ref<Entity>& entity)
{
    return source.Subscribe([entity](bool active) { entity->SetActive(active); });
}

std::string GetOptionText(const Dropdown& list, int index)
{
    if (index < 0 || static_cast<std::size_t>(index) >= list.Options().size()) {
        throw IndexOutOfRangeException("the list has no option " + std::to_string(index));
    }
    return list.Options()[static_cast<std::size_t>(index)];
}

}
