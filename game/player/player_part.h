#pragma once

#include "engine/net/netplay.h"
#include "framework/names.h"
#include "game/run/step_order.h"

namespace Orvane {

class Character;
class PlayerController;
class RunCoordinator;
struct Hindrance;

// One subject of a party: a component beside its controller, with its own settings and its own calls to all members.
class PlayerPart : public net::NetplayBehaviour {
public:
    virtual void Begin() {}  // the course stands, and the party on it

protected:
    static RunCoordinator& Run();
    Character& At(std::int32_t characterIndex) const;  // as another member names it; throws if there is none
    bool IsHindered(bool Hindrance::*in) const;        // IsHindered(&Hindrance::Move)

    Ref<PlayerController> Player;
};

}
