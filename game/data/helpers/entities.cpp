#include "game/data/helpers/entities.h"

#include "engine/core/numbers.h"
#include "engine/rx/time.h"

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

Stream<float> GetTweener(float duration)
{
    return EveryLateFrame()
        .Scan<float>(0.0f, [](float elapsed, Unit) { return elapsed + Time().delta; })
        .Map([duration](float elapsed) { return duration > 0 ? Clamp01(elapsed / duration) : 1; });
}

}
