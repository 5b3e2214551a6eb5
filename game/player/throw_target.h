#pragma once

#include "engine/object/entity.h"
#include "framework/names.h"

namespace Orvane {

class Liftable;

// Something that catches what is thrown at it. Its collider has the tag "SetLiftable".
class IThrowTarget {
public:
    virtual ~IThrowTarget() = default;
    virtual bool CanPairing(const Liftable& liftable) const = 0;  // it takes this one
    virtual Transform& GetJointPoint() const = 0;                 // where one aims
    virtual float GetSpeed() const = 0;                           // its own, ahead
};

}
