#include "game/run/generate_trigger.h"

#include "game/run/layer.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(NoneGenerateTrigger)
FIELDS(CollisionGenerateTrigger)
FIELDS(DistanceGenerateTrigger, RelativeDistance, Type)

void CollisionGenerateTrigger::OnTriggerEnter(const Touch& touch)
{
    if (touch.other->Self().layer == Layer::Player) _entered.OnNext({});
}

float DistanceGenerateTrigger::Reference() const
{
    const auto& run = RunCoordinator::Instance();
    switch (Type) {
        case GenerateReferenceType::Mileage:
            return run.Mileage();
        case GenerateReferenceType::PaceMakerFront:
            return run.PaceMakerManager().ForwardLimitPosition();
        case GenerateReferenceType::PaceMakerCenter:
            return run.BasePosition();
        case GenerateReferenceType::PaceMakerRear:
            return run.PaceMakerManager().BackwardLimitPosition();
    }
    return 0;
}

void DistanceGenerateTrigger::OnPhysicsStep()
{
    if (_isTriggered.Value()) return;
    if (!_block) _block = GetInParent<Block>();
    if (_block && Reference() >= _block->AbsoluteDistance + RelativeDistance) _isTriggered.Set(true);
}

}
