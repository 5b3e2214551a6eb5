/*
 * Plays two members of a room against each other to see that their copies agree on who holds a
 * thing. Team joins both to one room and gives each a Netplay, and an id found by one member is
 * looked up in the other's copy. Calls made on one copy reach the other only while Team::Pass
 * runs, so the tests let time pass before they look. Both sets of copies live in the same engine
 * world.
 */
#include <gtest/gtest.h>

#include "game/player/liftable.h"
#include "game/player/lifter.h"
#include "tests/rooms/room_stage.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

class Things : public net::NetplayPool {
public:
    Entity* Instantiate(const std::string& address) override
    {
        auto& made = engine::Instantiate(address);
        made.SetActive(false);
        // Every object gets a Lifter, so the one prefab serves both as the thing and as the hands
        // that take it.
        made.GetOrAdd<Lifter>();
        return &made;
    }
};

// Two members in one world, each with his own copy of everything.
struct Team : RoomStage {
    Team()
    {
        Instantiate("Run/RunCoordinator");  // throws count from its stage
        for (const auto* name : {"P1", "P2"}) Join(name);
        RoomStage::Pass(0.2);
        // The room has to exist before the second member can join it, hence the time that passes
        // between the steps.
        members[0]->client.Create({.Name = "Meadow"});
        RoomStage::Pass(0.1);
        members[1]->client.Join("Meadow");
        RoomStage::Pass(0.1);
        for (const auto& member : members) all.push_back(std::make_unique<net::Netplay>(things, &member->client));
    }
    // Moves the room on by a frame, then ticks both Netplays. It doesn't run the world's own
    // frames; a test that needs those asks stage for them.
    void Pass(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += frame) {
            RoomStage::Pass(frame);
            for (const auto& one : all) one->Tick(frame);
        }
    }
    std::int32_t Make(std::size_t member) { return all[member]->Instantiate("Run/Liftable", {}).ID(); }
    // The id must already be known to that member, or there is nothing to dereference. Tests
    // therefore let time pass after Make.
    template<class T> T& At(std::size_t member, std::int32_t id) { return *all[member]->Find(id)->Get<T>(); }

    TestStage stage;
    Things things;
    // Declared last so that the Netplays go first, before the pool they draw from and the stage.
    // The clients they point to belong to the base and outlive them.
    std::vector<std::unique_ptr<net::Netplay>> all;
};

}

TEST(LiftingInATeam, AllAgreeWhoHoldsWhatTwoGrabAtOnce)
{
    Team team;
    const auto thing = team.Make(0);
    const std::int32_t hands[] = {team.Make(0), team.Make(1)};
    team.Pass(0.3);
    // Member 1 calls first and no time passes between the calls, yet both copies end with member
    // 0's hands. The order of the calls alone doesn't decide it.
    for (const std::size_t member : {1u, 0u}) {
        team.At<Lifter>(member, hands[member]).Lift(team.At<Liftable>(member, thing));
        EXPECT_FALSE(team.At<Lifter>(member, hands[member]).IsLifted());  // not before all know
    }
    team.Pass(0.3);
    for (const std::size_t member : {0u, 1u}) {
        // Checked in both copies, since each could be consistent in itself and still name a
        // different holder.
        EXPECT_EQ(team.At<Liftable>(member, thing).Lifter()->View().ID(), hands[0]) << member;
        EXPECT_TRUE(team.At<Lifter>(member, hands[0]).IsLifted());
        EXPECT_FALSE(team.At<Lifter>(member, hands[1]).IsLifted());
    }

    team.At<Lifter>(0, hands[0]).Throw({{0, 0, 5}, 10});
    team.Pass(0.3);
    // The same hands that lost before get it now, so a lost grab must leave nothing behind that
    // blocks the next.
    team.At<Lifter>(1, hands[1]).Lift(team.At<Liftable>(1, thing));
    team.Pass(0.3);
    EXPECT_EQ(team.At<Liftable>(0, thing).Lifter()->View().ID(), hands[1]);
    team.At<Liftable>(1, thing).Timeout();  // it isn't his to say
    team.At<Liftable>(0, thing).Timeout();
    team.Pass(0.3);
    for (const std::size_t member : {0u, 1u}) {
        EXPECT_FALSE(team.At<Lifter>(member, hands[1]).IsLifted());
        EXPECT_FALSE(team.At<Liftable>(member, thing).IsDisplaying().Value());
    }
}

TEST(LiftingInATeam, WhatALeaverCarriedLiesThereForTheOthers)
{
    Team team;
    const auto thing = team.Make(0);
    const std::int32_t hands[] = {team.Make(0), team.Make(1)};
    team.Pass(0.3);
    team.At<Lifter>(1, hands[1]).Lift(team.At<Liftable>(1, thing));
    team.Pass(0.3);
    ASSERT_TRUE(team.At<Liftable>(0, thing).IsLifted().Value());
    team.members[1]->client.Leave();
    team.Pass(0.5);
    // The world's frames run as well here, after the leaving has gone through the room.
    team.stage.Frames(2);
    EXPECT_FALSE(team.At<Liftable>(0, thing).IsLifted().Value());
    // It must not just look free: the one who stayed has to be able to take it up.
    team.At<Lifter>(0, hands[0]).Lift(team.At<Liftable>(0, thing));
    team.Pass(0.3);
    EXPECT_TRUE(team.At<Lifter>(0, hands[0]).IsLifted());
}
