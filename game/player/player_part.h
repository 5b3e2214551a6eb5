#pragma once

#include "engine/net/netplay.h"
#include "framework/names.h"
#include "game/run/step_order.h"

namespace Orvane {

class PlayerController;
class RunCoordinator;

// One subject of a party: a component beside its controller, with its own settings and its own calls to all members.
class PlayerPart : public net::NetplayBehaviour {
public:
    virtual void Begin() {}  // the course stands, and the party on it

protected:
    static RunCoordinator& Run();

    Ref<PlayerController> Player;
};

}
