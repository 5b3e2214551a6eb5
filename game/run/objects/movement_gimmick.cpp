#include "game/run/objects/movement_gimmick.h"

#include <algorithm>

#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "engine/physics/physics.h"
#include "engine/rx/time.h"
#include "game/run/layer.h"

// Platforms move by who stands on them. Each member's do so by themselves: all see the same parties.

namespace Orvane {

// Moves its platforms the farther, the more parties stand in its colliders.
class MovementGimmickManagement final : public Component {
public:
    static constexpr int executionOrder = StepOrder::Course;

private:
    void OnPhysicsStep() override;

    std::vector<Ref<MovementGimmick>> MovementGimmickList;
    std::vector<Ref<Collider>> Colliders;
    int MovementCondition = 1;  // so many parties move them all the way
};

struct MovementGroup {  // one side of a seesaw
    std::vector<Ref<MovementGimmick>> Gimmicks;
    std::vector<Ref<Collider>> Colliders;  // who stands in any of them weighs on this side

    void Move(float ratio) const
    {
        for (const auto& one : Gimmicks) one->Move(ratio);
    }
};

// Tilts to the side on which more parties stand.
class SeeSawGimmickManager final : public Component {
public:
    static constexpr int executionOrder = StepOrder::Course;

private:
    void OnPhysicsStep() override;

    MovementGroup FirstMovements;
    MovementGroup SecondMovements;
};

FIELDS(MovementGimmick, MoveSpeed, MovedPosition)
FIELDS(MovementGimmickManagement, MovementGimmickList, Colliders, MovementCondition)
FIELDS(MovementGroup, Gimmicks, Colliders)
FIELDS(SeeSawGimmickManager, FirstMovements, SecondMovements)

int CountParties(const std::vector<Ref<Collider>>& colliders)
{
    std::vector<Ref<Collider>> parties;
    for (const auto& collider : colliders) {
        for (const auto& party : Physics::Instance().Overlap(collider->Pose(), LayerBit(Layer::Player))) {
            if (std::ranges::find(parties, party) == parties.end()) parties.push_back(party);
        }
    }
    return static_cast<int>(parties.size());
}

void MovementGimmick::OnCreate() { _defaultPosition = _goalPosition = Place().position; }

void MovementGimmick::OnPhysicsStep()
{
    const Vector3 rest = _goalPosition - Place().position;
    const float step = MoveSpeed * Time().delta, length = rest.Length();
    if (length > 0) Place().position = length <= step ? _goalPosition : Place().position + rest * (step / length);
}

void MovementGimmickManagement::OnPhysicsStep()
{
    const float share =
        static_cast<float>(CountParties(Colliders)) / static_cast<float>(std::max(1, MovementCondition));
    for (const auto& one : MovementGimmickList) one->Move(std::min(1.0f, share));
}

void SeeSawGimmickManager::OnPhysicsStep()
{
    constexpr float perParty = 0.25f;
    const int weight = CountParties(FirstMovements.Colliders) - CountParties(SecondMovements.Colliders);
    FirstMovements.Move(perParty * static_cast<float>(weight));
    SecondMovements.Move(-perParty * static_cast<float>(weight));
}

}
