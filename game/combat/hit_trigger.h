#pragma once

#include <vector>

#include "engine/physics/collider.h"
#include "engine/rx/subject.h"
#include "framework/names.h"

namespace Orvane {

// Whom a combatant's attack touches. Who owns the colliders reports their touches here; skills listen. It outlives the
// skill effects that it feeds.
class HitTrigger {
public:
    explicit HitTrigger(std::vector<Ref<Collider>> colliders = {}) : _colliders(std::move(colliders)) {}

    void OnHit(const Ref<Collider>& collider, const Ref<Entity>& other);  // heeds only its own colliders
    void OnExit(const Ref<Collider>& collider);                           // likewise
    void OnExitForced() { _exit.OnNext(); }

    // Those on one of the layers, and if asked only those that can be hurt.
    Stream<Ref<Entity>> HitAsObservable(std::uint32_t layers, bool isVulnerableOnly) const;
    const Stream<Unit>& ExitAsObservable() const { return _exit; }

private:
    bool IsOwn(const Ref<Collider>& collider) const;

    std::vector<Ref<Collider>> _colliders;
    Subject<Ref<Entity>> _hit;
    Subject<Unit> _exit;
};

}
