#pragma once

#include "engine/object/entity.h"
#include "framework/names.h"

namespace Orvane::EtcHelper {

Stream<Unit> SetActiveWithReturnUnit(Entity& entity, bool active);  // switches it now; called by nobody yet
void SetLayer(Entity& entity, int layer);  // and its children, but none deeper; called by nobody yet

// Whether the object itself lies under a point of the screen, at any depth.
bool IsTappedEntity(const Entity& entity, Vector2 screenPosition);  // asked by nobody yet

// The share of the duration that has passed, after each frame's updates. It stays at 1 and never ends by itself.
Stream<float> GetTweener(float duration);  // called by nobody yet

}
