#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

class State;

// What hinders a party is seen on it: sticky threads, a whirl around its feet, rust while its blows are
// weaker, or birds around a head that takes left for right.
class PlayerUIStateEffectController : public BrindleBehaviour {
protected:
    void OnStart() override;

private:
    void Show(const State& state, bool isThere) const;

    Ref<Entity> NebanebaEffect, VortexEffect, RustEffect, DizzyEffect;
};

}
