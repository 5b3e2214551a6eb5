#pragma once

#include "engine/physics/physics.h"
#include "tests/support/test_stage.h"

constexpr int ground = 20, party = 21, enemy = 22;  // layers of no game

// A world of boxes, and steps one by one.
struct PhysicsStage : TestStage {
    engine::Physics& physics = engine::Physics::Instance();

    engine::Entity& Make(const std::string& name, engine::Vector3 position, int layer = ground,
                         engine::Entity* parent = nullptr)
    {
        auto& entity = World().NewEntity(name, parent);
        entity.place.position = position;
        entity.layer = layer;
        return entity;
    }
    engine::BoxCollider& MakeBox(const std::string& name, engine::Vector3 position, engine::Vector3 size = {1, 1, 1},
                                 int layer = ground, engine::Entity* parent = nullptr)
    {
        auto& box = *Make(name, position, layer, parent).Add<engine::BoxCollider>();
        box.size = size;
        return box;
    }
    void Step() { Frame(engine::physicsStep); }
};

// What the test does in the middle of each physics step. Older ones come first.
class StepProbe final : public engine::Component {
public:
    std::function<void()> act;

protected:
    void OnPhysicsStep() override
    {
        if (act) act();
    }
};
