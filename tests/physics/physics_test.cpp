/*
 * Checks casts, overlaps, body moves and the drawing between steps in a small world that is built
 * anew for each test. Boxes come from MakeBox, and what a cast finds is mostly compared as one
 * string of names in the order of the hits. Work that has to happen inside a physics step is given
 * to a StepProbe as its act, which runs while Step or Frame advances the world. A step lasts 0.02
 * seconds, and the expected speeds and falls rest on that.
 */
#include "engine/physics/physics.h"

#include <gtest/gtest.h>

#include "tests/support/physics_stage.h"

using namespace engine;

namespace {

struct PhysicsTest : testing::Test, PhysicsStage {
    // A space follows every name, the last one too, so expected strings end in a space and no hits
    // give an empty string.
    static std::string Names(const std::vector<Physics::Hit>& hits)
    {
        std::string names;
        for (const auto& hit : hits) names += hit.collider->Self().Name() + " ";
        return names;
    }
    // Looks down 20 units from the position with a box 0.8 wide, so a unit box is found if it
    // stands under that point but not if it stands three units beside it.
    std::string Below(Vector3 position)
    {
        return Names(physics.Cast(Shape::Of(position, {0.4f, 0.4f, 0.4f}), -Vector3::Up, 20, EveryLayer));
    }
};

}

TEST_F(PhysicsTest, ACastFindsTheNearestFirstAndAHundredthFurtherThanItIsTold)
{
    MakeBox("far", {0, 0, 10}, {4, 4, 1});
    MakeBox("near", {0, 0, 5}, {4, 4, 1});
    MakeBox("around", {0, 0, 0}, {3, 3, 3});
    // The trigger's front is at 2.5, so it is met at distance 2. The first cast lists it, those
    // with Triggers::Ignored leave it out.
    MakeBox("trigger", {0, 0, 3}, {1, 1, 1}).isTrigger = true;
    // Its near side is at x = 3 - 0.75 = 2.25, while the cast box reaches only to 0.5, so it must
    // not be hit.
    MakeBox("beside", {3, 0, 5}, {1.5f, 4, 1});
    MakeBox("other", {0, 0, 7}, {4, 4, 1}, enemy);
    const auto box = Shape::Of({}, {0.5f, 0.5f, 0.5f});

    const auto hits = physics.Cast(box, Vector3::Forward, 20, LayerBit(ground));
    ASSERT_EQ(Names(hits), "around trigger near far ");
    // The cast starts inside "around", so there is no way to travel and no side that was struck:
    // distance and normal are both zero.
    EXPECT_EQ(hits[0].distance, 0);
    EXPECT_EQ(hits[0].normal, Vector3::Zero);
    // The front of "near" is at 5 - 0.5 = 4.5 and the cast box reaches 0.5 ahead of its centre,
    // which leaves 4 to go.
    EXPECT_FLOAT_EQ(hits[2].distance, 4);
    EXPECT_EQ(hits[2].normal, -Vector3::Forward);
    EXPECT_EQ(hits[2].point, Vector3(0, 0, 4.5f));

    const auto both = LayerBit(ground) | LayerBit(enemy);
    EXPECT_EQ(Names(physics.Cast(box, Vector3::Forward, 7, both, Triggers::Ignored)), "around near other ");
    // "near" is 4 away. With the extra hundredth 3.98 reaches 3.99 and misses it, while 3.99 below
    // reaches 4 and finds it.
    EXPECT_EQ(Names(physics.Cast(box, Vector3::Forward, 3.98f, both, Triggers::Ignored)), "around ");
    EXPECT_EQ(Names(physics.Cast(box, Vector3::Forward, 3.99f, both, Triggers::Ignored)), "around near ");
}

TEST_F(PhysicsTest, WhatRestsAHundredthAboveTheGroundKeepsItAndWhatRisesDoesNotLand)
{
    MakeBox("ground", {0, -0.5f, 0}, {10, 1, 10});
    // The box's underside is at 0.51 - 0.5 = 0.01 and the ground's top at 0, so a cast of length 0
    // still finds the ground, but one of negative length, as for something rising, finds nothing.
    const auto resting = Shape::Of({0, 0.51f, 0}, {0.5f, 0.5f, 0.5f});
    EXPECT_EQ(Names(physics.Cast(resting, -Vector3::Up, 0, LayerBit(ground))), "ground ");
    EXPECT_EQ(Names(physics.Cast(resting, -Vector3::Up, -0.1f, LayerBit(ground))), "");
}

TEST_F(PhysicsTest, CollidersAreFoundWhereTheirObjectsStandTurnedAndScaled)
{
    auto& block = Make("block", {10, 0, 0});
    block.place.rotation = Quaternion::Euler(0, 90, 0);
    block.place.scale = {2, 2, 2};
    auto& box = MakeBox("box", {0, 0, 3}, {1, 1, 4}, ground, &block);
    // The centre is in the box's own space, so it is scaled and turned with the block: (0, 1, 3)
    // becomes (0, 2, 6), then (6, 2, 0), and from the block's place (16, 2, 0).
    box.center = {0, 1, 0};
    const Box bounds = box.Bounds();  // 3 ahead is 6 to the right
    EXPECT_LT(Distance(bounds.center, {16, 2, 0}), 1e-4f);
    EXPECT_LT(Distance(bounds.size, {8, 2, 2}), 1e-4f);
    EXPECT_LT(Distance(box.ClosestPoint({16, 10, 0}), {16, 3, 0}), 1e-4f);

    // Three behind the block becomes six to its left, which puts the ball at x = 4 with a radius
    // of 1. A probe of radius 0.1 reaches it from 0.9 away but not from 1.2.
    auto& ball = *Make("ball", {0, 0, -3}, ground, &block).Add<SphereCollider>();
    EXPECT_EQ(physics.Overlap(Shape::Ball({4, 0, 0.9f}, 0.1f), EveryLayer), std::vector<Ref<Collider>>{&ball});
    EXPECT_TRUE(physics.Overlap(Shape::Ball({4, 0, 1.2f}, 0.1f), EveryLayer).empty());
    // PoseAt asks where the box would be if its object stood at (4, -1, 0). Its centre is then 2
    // higher, at y = 1, and its underside at 0, so it must rise by 1 to clear the ball's top.
    const auto way = Penetration(box.PoseAt({4, -1, 0}), ball.Pose());
    ASSERT_TRUE(way);
    EXPECT_LT(Distance(*way, {0, 1, 0}), 1e-4f);
}

TEST_F(PhysicsTest, BodiesAreFoundWhereTheyAreWithinAStepHoweverTheyWereMoved)
{
    auto& stageRoot = Make("stage", {});
    const auto stage = stageRoot.Add<Body>();
    auto& field = Make("field", {}, ground, &stageRoot);
    MakeBox("lawn", {0, 0, 0}, {1, 1, 1}, ground, &stageRoot);
    // The walker has a body of its own but hangs below the stage's body through "field", so it
    // must follow moves of either.
    auto& walker = MakeBox("walker", {0, 5, 0}, {1, 1, 1}, enemy, &field);
    const auto body = walker.Self().Add<Body>();
    Step();

    std::vector<std::string> seen;
    // All lookups happen within a single step, right after each move, so a query that saw places
    // only as they were at the start of the step would fail here.
    Make("probe", {}).Add<StepProbe>()->act = [&] {
        stage->MoveTo({10, 0, 0});
        seen.push_back(Below({10, 10, 0}) + "/" + Below({0, 10, 0}));
        // This bypasses the body and writes the local position. With the stage at 10 the walker
        // stands at 13.
        walker.Place().position.x = 3;  // of itself
        seen.push_back(Below({13, 10, 0}));
        // The walker keeps its local 3 and so comes to 23, while the lawn, which has no offset,
        // lies at 20.
        stage->PlaceAt({20, 0, 0});
        seen.push_back(Below({23, 10, 0}) + "/" + Below({20, 10, 0}));
        body->MoveTo({0, 5, 0});
        seen.push_back(Below({0, 10, 0}));
        auto& late = MakeBox("late", {});
        late.Place().position = {40, 0, 0};
        seen.push_back(Below({40, 10, 0}));
        walker.SetEnabled(false);
        seen.push_back(Below({0, 10, 0}));
    };
    Step();
    EXPECT_EQ(seen, (std::vector<std::string>{"walker lawn /", "walker ", "walker /lawn ", "walker ", "late ", ""}));
}

TEST_F(PhysicsTest, AMoveHasAVelocityUntilTheEndOfTheNextStep)
{
    const auto body = Make("body", {}).Add<Body>();
    std::vector<float> speeds;
    int step = 0;
    Make("probe", {}).Add<StepProbe>()->act = [&] {
        // Two speeds are noted per step, before and after the possible move, so index 1 is right
        // after MoveTo, 3 is in the following step and 4 in the one after that.
        speeds.push_back(body->velocity.z);
        if (step++ == 0) body->MoveTo({0, 0, 0.2f});
        speeds.push_back(body->velocity.z);
    };
    for (int i = 0; i < 3; ++i) Step();
    ASSERT_EQ(speeds.size(), 6u);
    EXPECT_EQ(speeds[0], 0);
    // 0.2 units in a step of 0.02 seconds make 10 per second.
    EXPECT_FLOAT_EQ(speeds[1], 10);
    EXPECT_FLOAT_EQ(speeds[3], 10);
    EXPECT_EQ(speeds[4], 0);

    // keepsHeight holds back the height of MoveTo but not that of PlaceAt, which also leaves no
    // velocity behind.
    body->keepsHeight = true;
    body->MoveTo({1, 5, 1});
    EXPECT_EQ(body->Place().position, Vector3(1, 0, 1));
    body->PlaceAt({1, 5, 1});
    EXPECT_EQ(body->Place().position, Vector3(1, 5, 1));
    EXPECT_EQ(body->velocity, Vector3::Zero);
}

TEST_F(PhysicsTest, ADynamicBodyFliesAndFallsByItselfUnlessItIsMoved)
{
    const auto body = Make("body", {}).Add<Body>();
    body->isKinematic = false;
    body->useGravity = true;
    body->velocity = {1, 0, 0};
    for (int i = 0; i < 50; ++i) Step();
    EXPECT_NEAR(body->Place().position.x, 1, 1e-4f);
    // Velocity changes before position in each step, so the fall is 9.81 * 0.02 * 0.02 * (1 + 2 +
    // ... + 50) = 9.81 * 0.51 = 5.0031, not the 4.905 of a smooth fall.
    EXPECT_NEAR(body->Place().position.y, -5.0031f, 1e-3f);
    EXPECT_NEAR(body->velocity.y, -9.81f, 1e-3f);
    body->keepsHeight = true;
    const float height = body->Place().position.y;
    for (int i = 0; i < 50; ++i) Step();
    EXPECT_EQ(body->Place().position.y, height);
}

// 60 frames hold 50 steps; what is drawn moves evenly all the same, and a leap isn't smoothed.
TEST_F(PhysicsTest, WhatMovesInStepsIsDrawnBetweenThem)
{
    const auto body = Make("body", {}).Add<Body>();
    const auto probe = Make("probe", {}).Add<StepProbe>();
    probe->act = [&] { body->MoveTo(body->Place().position + Vector3(0, 0, 0.2f)); };
    // What is drawn is the stepped position plus Lag, so anything that follows a moving body on
    // screen needs both.
    const auto drawn = [&] { return (body->Place().WorldPosition() + body->Lag()).z; };
    Frames(10);
    float last = drawn();
    for (int i = 0; i < 30; ++i) {
        Frame();
        // 0.2 in each step of 0.02 seconds is 10 per second, hence a sixth of a unit per frame,
        // whether one step or none fell into that frame.
        EXPECT_NEAR(drawn() - last, 10.0f / 60, 1e-3f);
        last = drawn();
    }
    probe->act = [&] { body->PlaceAt({0, 0, 100}); };
    Frames(2);
    // An exact comparison: after PlaceAt no lag may be left, or the body would be seen sliding to
    // its new place.
    EXPECT_EQ(drawn(), 100);
}

TEST_F(PhysicsTest, LayersAreKnownByName)
{
    EXPECT_GE(FindLayer("Ground"), 0);
    EXPECT_EQ(FindLayer("Nowhere"), -1);
    // An unknown name adds no bit to the mask, although FindLayer answers -1 for it.
    EXPECT_EQ(LayerMask({"Enemy", "Nowhere", "Gate"}), LayerBit(FindLayer("Enemy")) | LayerBit(FindLayer("Gate")));
}
