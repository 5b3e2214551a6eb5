#pragma once

#include "engine/net/netplay.h"
#include "framework/names.h"

namespace Orvane {

class Liftable;
struct ThrowInformation;

// Two hands, of a party or of a trap. They hold one thing at a time.
class Lifter : public net::NetplayBehaviour {
public:
    void Lift(Liftable& liftable);  // it is theirs once all members agree
    void Throw(const ThrowInformation& info);

    const Property<Ref<Liftable>>& LiftedObject() const { return _liftedObject; }
    bool IsLifted() const { return bool(_liftedObject.Value()); }
    void SetLiftable(const Ref<Liftable>& liftable)
    {
        _liftedObject.Set(liftable);
    }  // called by what is held; none: gone

private:
    Property<Ref<Liftable>> _liftedObject;
};

}
