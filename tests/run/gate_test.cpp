/*
 * Runs a party against a barrier in a networked room and checks that the run stands still before
 * it and later gets past. The room, the client and the game advance together in small steps, so
 * messages between them can arrive while the test waits.
 */
#include <gtest/gtest.h>

#include "game/data/models/stage.h"
#include "game/run/objects/gate_gimmick.h"
#include "tests/rooms/room_stage.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

TEST(Gate, HoldsTheRunUntilItsGongHasBeenStruck)
{
    RoomStage rooms;
    GameStage stage;
    net::RoomClient client(rooms.Access("P1"));
    client.Connect();
    const auto pass = [&](double seconds) {
        for (double passed = 0; passed < seconds; passed += RoomStage::frame) {
            rooms.Pass(RoomStage::frame);
            client.Tick(RoomStage::frame);
            stage.Frame(RoomStage::frame);
        }
    };
    pass(0.3);
    client.Create({.Name = "Sky"});
    pass(0.3);
    RunMember member("STG9000001", &client);
    pass(0.5);
    RunMember::Spawn();
    pass(0.5);
    member.SetUp();
    pass(0.3);
    RunMember::Start();
    auto& run = RunMember::Run();
    // Preparing the warp has the course built far enough to hold the barrier, which is taken to
    // stand 50 into its block.
    run.Events.PrepareWarpEvent.OnNext(4000);
    float barrier = 0, heldFor = 0;
    for (const auto& block : run.Stage().ConnectedBlocks()) {
        if (block->Master->Template == "block_barrier") barrier = block->AbsoluteDistance + 50;
    }
    run.Events.WarpEvent.OnNext(barrier - 20);

    // The party strikes what stands before it by itself.
    for (int i = 0; i < 80; ++i) {
        const float before = run.BasePosition();
        const bool isHeld = run.Events.ChangeRunPauseState.Value();
        pass(0.1);
        // Only a step that is held at both ends counts, since the run may still move in one where
        // the state changes.
        if (!isHeld || !run.Events.ChangeRunPauseState.Value()) continue;
        heldFor += 0.1f;
        EXPECT_EQ(run.BasePosition(), before);
        EXPECT_LT(before, barrier);
    }
    EXPECT_GT(heldFor, 0);
    EXPECT_GT(run.BasePosition(), barrier + 10);
}
