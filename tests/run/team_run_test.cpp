#include <gtest/gtest.h>

#include "tests/enemies/team.h"
#include "tests/support/log_lines.h"

using namespace Orvane;

// Four whole games in one process. Whoever is host when the course is done tells the others.
TEST(TeamRun, EndsForAllFourAtOnce)
{
    Team team(4);
    team.Each([](EnemyCourse& course) { EXPECT_EQ(course.Run().Players().size(), 4u); });
    for (int second = 0; second < 30; ++second) {
        int member = 0;
        team.Each([&](EnemyCourse& course) {
            using enum InGameEvents::InputDirection;
            if ((second + member++) % 4 == 0) course.Run().Events.SwipeEvent.OnNext(second % 8 < 4 ? Left : Right);
        });
        team.Pass(1);
    }

    // Each of them sees every party on the lane where its owner sees it.
    std::map<int, float> places;
    team.Each([&](EnemyCourse& course) {
        const auto mine = course.Run().MyPlayer();
        places[mine->PlayerNum()] = mine->LaneMovement().Position();
    });
    team.Each([&](EnemyCourse& course) {
        for (const auto& player : course.Run().Players()) {
            EXPECT_NEAR(player->LaneMovement().Position(), places[player->PlayerNum()], 2) << player->PlayerNum();
        }
    });

    team.Pass(150);
    team.Each([](EnemyCourse& course) {
        EXPECT_FALSE(course.Run().WasRunning.Value());
        EXPECT_TRUE(course.Run().IsAllCompleted.Value() || course.Run().IsGameOver());
    });
}

// A party may vanish between two steps, and nobody asks it anything any more.
TEST(TeamRun, GoesOnWithoutWhoLeaves)
{
    Team team(3);
    team.Pass(2);
    const LogLines log;
    {
        const engine::Engine::Turn turn(team.courses.back()->Engine());
        team.rooms.members.back()->client.Leave();
    }
    team.Pass(2);
    const engine::Engine::Turn turn(team.courses.front()->Engine());
    EXPECT_EQ(RunMember::Run().Players().size(), 2u);
    for (const auto& [level, text] : log.lines) EXPECT_NE(level, engine::LogLevel::Error) << text;
}
