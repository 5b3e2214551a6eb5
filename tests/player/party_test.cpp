#include <gtest/gtest.h>

#include "engine/scenery/scenic.h"
#include "game/player/character.h"
#include "game/player/dash_and_brake.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

using Swipe = InGameEvents::InputDirection;

// One party on the first stage, running.
class RunningParty : public GameStage {
public:
    RunningParty()
    {
        Pass(0.5s);
        member.Spawn();
        Pass(0.1s);
        member.SetUp();
        Pass(0.2s);
        member.Start();
        Pass(1s);
    }

    InGameEvents& Events() { return member.Run().Events; }
    PlayerController& Player() { return *member.Run().MyPlayer(); }
    Vector3 At() { return ShownPlace(Player().Self()); }

    RunMember member{"STG1001001"};
};

}

TEST(Party, ChangesLanesQuicklyAndWithoutSwingingBeyond)
{
    RunningParty stage;
    const float from = stage.At().x;
    stage.Events().SwipeEvent.OnNext(Swipe::Right);
    std::vector<float> way;
    for (int i = 0; i < 40; ++i) {
        stage.Frame();
        way.push_back((stage.At().x - from) / 1.5f);
    }
    const std::pair<int, float> expected[] = {{4, 0.43f}, {6, 0.63f}, {10, 0.84f}, {15, 0.94f}};
    for (const auto& [frames, share] : expected) EXPECT_NEAR(way[static_cast<std::size_t>(frames - 1)], share, 0.12f);
    EXPECT_LT(*std::ranges::max_element(way), 1.02f);
    EXPECT_NEAR(way.back(), 1, 0.02f);
}

TEST(Party, JumpsAsHighAndLongAsItsCurve)
{
    RunningParty stage;
    const float ground = stage.At().y;
    stage.Events().JumpEvent.OnNext();
    float top = 0;
    int frames = 0;
    do {
        stage.Frame();
        top = std::max(top, stage.At().y - ground);
    } while (++frames < 3 || !stage.Player().IsGrounded());
    EXPECT_NEAR(top, 1.97f, 0.05f);
    EXPECT_NEAR(frames / 60.0f, 0.7f, 0.05f);
}
