#pragma once

#include "engine/ui/dropdown.h"
#include "engine/ui/toggle.h"
#include "framework/app/behaviour.h"

namespace Orvane {

class MotionControllerBase;

// Lets any figure do what it can: those that stand in the scene, and all that a run beside it brings.
class AnimationTest : public BrindleBehaviour {
protected:
    void OnStart() override;

private:
    void Add(const Ref<Entity>& candidate);
    void Choose(int place);  // 0: none
    void Set(const char* variable, bool value) const;

    Ref<Entity> TargetParents;
    Ref<engine::Dropdown> TargetList, ActionList;
    Ref<engine::Toggle> IsAir, IsLift, IsBrake;
    std::vector<Ref<Entity>> SpawnedTargetObjects;
    Ref<MotionControllerBase> _target;
};

}
