#pragma once

#include <string>

#include "engine/animation/animator.h"
#include "engine/animation/timeline.h"
#include "framework/names.h"

// Motions that are played once and waited for. Each subscription plays them anew.
namespace Orvane::EtcHelper {

using AnimatorRef = Ref<Animator>;

// Starts the state at a share of its length and yields at once.
Stream<AnimatorRef> PlayOnSubscribe(const AnimatorRef& animator, const std::string& stateName, int layer = 0,
                                    float startTime = 0);

// Yields when the state has ended or was left, also by switching the object off, and switches it off if it should.
Stream<AnimatorRef> PlayOneShot(const AnimatorRef& animator, const std::string& stateName, int layer = 0,
                                bool deactivateAfterFinished = false);
Stream<AnimatorRef> PlayOneShotByNormalizedTime(const AnimatorRef& animator, const std::string& stateName, int layer,
                                                float startNormalizedTime, float endNormalizedTime,
                                                bool deactivateAfterFinished = false);

// Plays the timeline at each subscription and yields when it has stopped. Who ends the subscription stops it.
Stream<Unit> PlayAsObservable(const Ref<Timeline>& director);

// The first particle system in the object, with all below it. Those that fly when it is stopped live out.
void PlayEffect(const Entity& effect);
void StopEffect(const Entity& effect);  // called by nobody yet

}
