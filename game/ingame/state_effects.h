#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

class State;

// What holds a party fast is seen on it: sticky threads, or a whirl around its feet.
class PlayerUIStateEffectController : public BrindleBehaviour {
protected:
    void OnStart() override;

private:
    void Show(const State& state, bool isThere) const;

    Ref<Entity> NebanebaEffect, VortexEffect;
};

}
