#pragma once

#include "framework/app/behaviour.h"

namespace Brindle::Host {

// Destroys its entity when the last reference to it is disposed. One that nobody ever took a reference to stays. The
// shared loading overlay is held this way.
class RefCountableEntity : public BrindleBehaviour {
public:
    Subscription AddRef();

private:
    int _references = 0;
};

Subscription AddRef(const Entity& entity);  // of its RefCountableEntity

}

namespace Brindle {
using Host::AddRef;
using Host::RefCountableEntity;
}
