#pragma once

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/animation/tween.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "framework/core/logging.h"

// The platform's motions as streams, and other short ways over its widgets.
namespace Brindle::Host {

template<class C> void SetActive(const Ref<C>& component, bool value) { component->Self().SetActive(value); }

bool IsCurrentStateMatched(const Ref<Animator>& animator, const std::string& stateName, int layer);

// Starts the state at each subscription, on an object that it switches on, and yields the animator at once.
Stream<Ref<Animator>> PlayAsObservable(const Ref<Animator>& animator, const std::string& stateName, int layer = 0,
                                       float normalizedTime = 0);
// Yields it again once the state has been left.
Stream<Ref<Animator>> WaitForCompleted(const Stream<Ref<Animator>>& source, const std::string& stateName);
Stream<Ref<Animator>> PlayAndWait(const Ref<Animator>& animator, const std::string& stateName, int layer = 0,
                                  float normalizedTime = 0, bool deactivateAfterFinished = false);

// The tween starts at the call.
Stream<Unit> AlphaTo(const Ref<Image>& image, float endValue, float duration);
Stream<Unit> AlphaTo(const Ref<Image>& image, float startValue, float endValue, float duration);

Ref<ParticleSystem> PlayWithChildren(const Ref<ParticleSystem>& particles, bool withChildren);
void PlayWithChildren(const std::vector<Ref<ParticleSystem>>& particles, bool withChildren);
Stream<Unit> WaitForCompleted(const Ref<ParticleSystem>& particles);  // when nothing of it flies any more
Stream<Unit> PlayAndWait(const Ref<ParticleSystem>& particles, bool withChildren);

// Writes each value as the function says it, at the level Debug, and hands it on.
template<class T> Stream<T> Log(const Stream<T>& source, std::type_identity_t<Function<std::string(const T&)>> action)
{
    return source.Do([action](const T& value) { Logging::LogDebug(action(value)); });
}
template<class T>
Stream<T> LogDebug(const Stream<T>& source, std::type_identity_t<Function<std::string(const T&)>> action)
{
    return Log(source, std::move(action));
}

Subscription SubscribeToActive(const Stream<bool>& source, const Ref<Entity>& entity);

inline std::string GetSelectOptionText(const Dropdown& list) { return list.SelectedText(); }
std::string GetOptionText(const Dropdown& list, int index);

}
