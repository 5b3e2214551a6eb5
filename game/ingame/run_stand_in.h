#pragma once

#include "framework/app/behaviour.h"
#include "game/ingame/run_finish.h"

namespace Orvane {

// Takes the place of a run until there are courses: the party runs past for a moment, and has won.
class RunStandIn : public BrindleBehaviour {
protected:
    void OnStart() override;

private:
    Flow<Unit> Run();
    RunEnd End() const;

    float Seconds = 2.5f;
};

}
