#include "engine/physics/physics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/support/test_stage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr int ground = 20, enemy = 22;  // layers of no game

struct PhysicsTest : testing::Test {
    TestStage stage;
    Physics& physics = Physics::Instance();

    Entity& Make(const std::string& name, Vector3 position, int layer, Entity* parent = nullptr)
    {
        auto& entity = stage.World().NewEntity(name, parent);
        entity.place.position = position;
        entity.layer = layer;
        return entity;
    }
    BoxCollider& MakeBox(const std::string& name, Vector3 position, Vector3 size, int layer = ground,
                         Entity* parent = nullptr)
    {
        auto& box = *Make(name, position, layer, parent).Add<BoxCollider>();
        box.size = size;
        return box;
    }
    void Step() { stage.Frame(physicsStep); }

    std::string Names(const std::vector<Physics::Hit>& hits)
    {
        std::string names;
        for (const auto& hit : hits) names += hit.collider->Self().Name() + " ";
        return names;
    }
};

// Does something in the middle of a physics step, before the others if its object is the older one.
class Mover : public Component {
public:
    std::function<void()> act;

protected:
    void OnPhysicsStep() override
    {
        if (act) act();
    }
};

}

FIELDS(Mover)

TEST_F(PhysicsTest, ACastFindsTheNearestFirstAndAHundredthFurtherThanItIsTold)
{
    MakeBox("far", {0, 0, 10}, {4, 4, 1});
    MakeBox("near", {0, 0, 5}, {4, 4, 1});
    MakeBox("around", {0, 0, 0}, {3, 3, 3});
    MakeBox("trigger", {0, 0, 3}, {1, 1, 1}).isTrigger = true;
    MakeBox("beside", {3, 0, 5}, {1.5f, 4, 1});
    MakeBox("other", {0, 0, 7}, {4, 4, 1}, enemy);
    const auto box = Shape::Of({}, {0.5f, 0.5f, 0.5f});

    const auto hits = physics.Cast(box, Vector3::Forward, 20, LayerBit(ground));
    ASSERT_EQ(Names(hits), "around trigger near far ");
    EXPECT_EQ(hits[0].distance, 0);
    EXPECT_EQ(hits[0].normal, Vector3::Zero);
    EXPECT_FLOAT_EQ(hits[2].distance, 4);
    EXPECT_EQ(hits[2].normal, -Vector3::Forward);
    EXPECT_EQ(hits[2].point, Vector3(0, 0, 4.5f));

    const auto solid = LayerBit(ground) | LayerBit(enemy);
    EXPECT_EQ(Names(physics.Cast(box, Vector3::Forward, 7, solid, Triggers::Ignored)), "around near other ");
    EXPECT_EQ(Names(physics.Cast(box, Vector3::Forward, 3.98f, LayerBit(ground), Triggers::Ignored)), "around ");
    EXPECT_EQ(Names(physics.Cast(box, Vector3::Forward, 3.99f, LayerBit(ground), Triggers::Ignored)), "around near ");
}

TEST_F(PhysicsTest, WhatRestsAHundredthAboveTheGroundKeepsItAndWhatRisesDoesNotLand)
{
    MakeBox("ground", {0, -0.5f, 0}, {10, 1, 10});
    const auto resting = Shape::Of({0, 0.51f, 0}, {0.5f, 0.5f, 0.5f});
    EXPECT_EQ(Names(physics.Cast(resting, -Vector3::Up, 0, LayerBit(ground))), "ground ");
    EXPECT_EQ(Names(physics.Cast(resting, -Vector3::Up, -0.1f, LayerBit(ground))), "");
}
