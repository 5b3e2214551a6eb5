/*
 * Small helpers that switch objects, set their layers, test touches and measure time by frames.
 */
#include "game/data/helpers/entities.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/ui/graphic.h"
#include "engine/ui/touches.h"

namespace Orvane::EtcHelper {

Stream<Unit> SetActiveWithReturnUnit(Entity& entity, bool active)
{
    entity.SetActive(active);
    return ReturnUnit();
}

void SetLayer(Entity& entity, int layer)
{
    entity.layer = layer;
    for (auto* child : entity.Children()) child->layer = layer;
}

bool IsTappedEntity(const Entity& entity, Vector2 screenPosition)
{
    // Identity is compared, so a hit on a child doesn't count for its parent.
    return std::ranges::any_of(Touches::Current().At(screenPosition),
                               [&](const Ref<Graphic>& hit) { return &hit->Self() == &entity; });
}

Stream<float> GetTweener(float duration)
{
    // Sums up frame times from 0: with a duration of 2, half a second gives 0.25. A duration of 0
    // or less gives 1 from the first frame on.
    return EveryLateFrame()
        .Scan<float>(0.0f, [](float elapsed, Unit) { return elapsed + Time().delta; })
        .Map([duration](float elapsed) { return duration > 0 ? Clamp01(elapsed / duration) : 1; });
}

}
