#pragma once

#include "framework/app/behaviour.h"

namespace Brindle::Host {

// Destroys its entity at the end of the frame in which the last reference to it is disposed; one that is taken before
// keeps it. An entity that nobody ever took a reference to stays. The shared loading overlay is held this way.
class RefCountableEntity : public BrindleBehaviour {
public:
    Subscription AddRef();

private:
    void GoIfUnused();

    int _references = 0;
};

Subscription AddRef(const Entity& entity);  // of its RefCountableEntity

}
