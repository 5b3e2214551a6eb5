#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

class RunCoordinator;

// Below a team that has won: who stands there, in his colour, and what he did best.
class TeamHonours : public BrindleBehaviour {
public:
    void Show(const RunCoordinator& run);

private:
    std::vector<Ref<Entity>> Cards;  // by the members' places
};

}
