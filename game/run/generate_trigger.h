#pragma once

#include "engine/core/fields.h"
#include "engine/physics/collider.h"
#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace Orvane {

class Block;

// Decides when something in a block begins: a spawner's object, or an event of the course.
class GenerateTriggerBase : public BrindleBehaviour {
public:
    virtual Stream<Unit> OnTrigger() = 0;
};

class NoneGenerateTrigger final : public GenerateTriggerBase {
public:
    Stream<Unit> OnTrigger() override { return ReturnUnit(); }
};

// When a party enters its collider; each time.
class CollisionGenerateTrigger final : public GenerateTriggerBase {
public:
    Stream<Unit> OnTrigger() override { return _entered; }

protected:
    void OnTriggerEnter(const Touch& touch) override;

private:
    Subject<Unit> _entered;
};

// Whose place on the course counts: the foremost party's, or the own pace maker's with its limits.
ENUM(GenerateReferenceType, Mileage = 0, PaceMakerFront = 1, PaceMakerCenter = 2, PaceMakerRear = 3)

// Once, when somebody has come far enough into the block.
class DistanceGenerateTrigger final : public GenerateTriggerBase {
public:
    Stream<Unit> OnTrigger() override
    {
        return _isTriggered.Filter([](bool is) { return is; }).ToUnit();
    }

protected:
    void OnPhysicsStep() override;

private:
    float Reference() const;

    float RelativeDistance = 0;
    GenerateReferenceType Type = GenerateReferenceType::Mileage;
    Ref<Block> _block;
    Property<bool> _isTriggered{false};
};

}
