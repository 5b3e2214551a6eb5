#pragma once

#include "framework/app/behaviour.h"
#include "game/run/generate_trigger.h"

namespace Orvane {

// A place in a block that makes something happen in the run when its trigger fires, once. Every member's copy does so
// by itself. One that the party has left behind is gone.
class EventTriggerGimmick : public BrindleBehaviour {
protected:
    void OnStart() final;
    void OnPhysicsStep() final;
    virtual void Initialize() {}
    virtual void OnTrigger() = 0;

private:
    Ref<GenerateTriggerBase> Trigger;
};

}
