#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// Keeps its object where another one is.
class ObjectFollower : public Host::BrindleBehaviour {
public:
    Ref<Entity> Target;

private:
    void OnUpdate() override;
};

}
