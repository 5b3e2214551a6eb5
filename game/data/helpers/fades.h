#pragma once

#include "engine/animation/tween.h"
#include "engine/ui/graphic.h"
#include "framework/names.h"

// Fades that stop with their subscription, so that a player may skip them.
namespace Orvane {

Stream<Unit> WaitForCompletedWithCancel(const Ptr<Tween>& tween);  // a unit at the end; none if it was killed

// The fade begins with the call. Killed before anybody has subscribed, it leaves the picture invisible.
Stream<Unit> AlphaToWithCancel(Graphic& image, float endValue, float duration);
Stream<Unit> SkipAlphaTo(Graphic& image, float startValue, float endValue, float duration);  // called by nobody yet
inline void Skip(Graphic& image, float endValue) { image.SetAlpha(endValue); }

}
