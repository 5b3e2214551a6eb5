/*
 * Lays box colliders into an empty test world and checks the list that VisibleGround makes of
 * them, then what Terrain answers from such a list. The expected numbers follow from the boxes
 * alone: where they begin and end, how wide they are and how far they are tilted.
 */
#include "game/run/ground.h"

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "game/run/terrain.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
using namespace engine;

namespace {

struct GroundTest : testing::Test {
    TestStage stage;

    // The box is shifted so that the entity's position is the middle of its near upper edge: the
    // top lies at the given height and runs from z to z + length. A rotation therefore turns it
    // about that edge.
    Entity& Put(float z, float length, float top = 0, float width = 6)
    {
        auto& entity = stage.World().NewEntity("ground");
        const auto box = entity.Add<BoxCollider>();
        box->size = {width, 0.5f, length};
        box->center = {0, -0.25f, length / 2};
        entity.place.position = {0, top, z};
        entity.Add<Ground>();
        return entity;
    }
};

}

TEST_F(GroundTest, WhatIsPaintedIsTheTopOfTheCollidersFarthestFirst)
{
    Put(-10, 20);
    Put(10, 20);            // goes on
    Put(32, 30, 1);         // behind a gap, and higher
    Put(2, 4, 0.8f, 1.5f);  // stands on the first
    Put(300, 10);           // out of sight
    const auto all = VisibleGround(100, -8, 75);
    ASSERT_EQ(all.size(), 4);
    // Distances in the list have the first argument added: 100 + 32.
    EXPECT_FLOAT_EQ(all[0].from, 132);
    EXPECT_FLOAT_EQ(all[0].height, 1);
    EXPECT_FLOAT_EQ(all[1].from, 110);
    EXPECT_FALSE(all[1].goesOn);
    EXPECT_TRUE(all[2].goesOn);
    EXPECT_TRUE(all[1].follows);
    // The piece before ends at 10 + 20 = 30 and this one begins at 32.
    EXPECT_FLOAT_EQ(all[0].gap, 2);
    EXPECT_TRUE(all[3].liesAbove);  // and is painted last
    EXPECT_FLOAT_EQ(all[3].left, -0.75f);

    const View view({}, {}, 375);
    const Terrain terrain(view, all, 100);
    EXPECT_FLOAT_EQ(*terrain.HeightAt(0, 3), 0.8f);
    EXPECT_FLOAT_EQ(*terrain.HeightAt(2.5f, 3), 0);
    EXPECT_FALSE(terrain.HeightAt(0, 31));
    EXPECT_FALSE(terrain.HeightAt(9, 3));
}

TEST_F(GroundTest, StairsReachDownToWhatTheyStandOn)
{
    Put(-10, 40);
    auto& stairs = Put(10, 4, 0, 3);
    stairs.place.rotation = Quaternion::Euler(-15, 0, 0);
    const auto all = VisibleGround(0, -8, 75);
    ASSERT_EQ(all.size(), 2);
    EXPECT_TRUE(all[1].liesAbove);
    EXPECT_NEAR(all[1].nearWall, 0, 0.01);
    // The far end is lifted by 4 * sin 15° = 1.035.
    EXPECT_NEAR(all[1].farWall, 1.035, 0.01);
}

TEST_F(GroundTest, AHillHidesWhatStandsBehindItsCrest)
{
    Put(-10, 30);
    auto& hill = Put(20, 10, 0);
    hill.place.rotation = Quaternion::Euler(-20, 0, 0);  // it rises
    Put(30, 30, -2);
    const auto all = VisibleGround(0, -8, 75);
    const View view({}, {}, 375);
    const Terrain terrain(view, all, 0);
    EXPECT_LT(terrain.HiddenBelow(0, 40), view({0, -2, 40}).at.y);  // its feet
    EXPECT_GE(terrain.HiddenBelow(0, 10) + 0.5f, view({0, 0, 10}).at.y);
}
