#include "game/combat/hit_trigger.h"

#include <algorithm>

#include "engine/physics/layers.h"
#include "game/combat/status.h"

namespace Orvane {

bool HitTrigger::IsOwn(const Ref<Collider>& collider) const
{
    return std::ranges::find(_colliders, collider) != _colliders.end();
}

void HitTrigger::OnHit(const Ref<Collider>& collider, const Ref<Entity>& other)
{
    if (IsOwn(collider)) _hit.OnNext(other);
}

void HitTrigger::OnExit(const Ref<Collider>& collider)
{
    if (IsOwn(collider)) OnExitForced();
}

Stream<Ref<Entity>> HitTrigger::HitAsObservable(std::uint32_t layers, bool isVulnerableOnly) const
{
    return _hit.Filter([layers, isVulnerableOnly](const Ref<Entity>& other) {
        if (!other || !(layers & LayerBit(other->layer))) return false;
        const auto status = isVulnerableOnly ? other->Get<Status>() : Ref<Status>();
        return !status || !status->IsInvincible();
    });
}

}
