#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

// Where everything that members share stands, to the last bit.
std::uint64_t StateHash()
{
    std::uint64_t hash = 0xcbf29ce484222325;
    const auto add = [&](float value) {
        std::uint32_t bits;
        std::memcpy(&bits, &value, sizeof bits);
        hash = (hash ^ bits) * 0x100000001b3;
    };
    for (const auto& view : World::Current().FindAll<net::NetplayView>(false)) {
        const Vector3 at = view->Place().WorldPosition();
        add(static_cast<float>(view->ID()));
        add(at.x), add(at.y), add(at.z);
    }
    add(static_cast<float>(RunMember::Run().Hp.Value()));
    return hash;
}

// A minute of a run with the same touches, looked at once a second.
std::vector<std::uint64_t> PlayAMinute()
{
    GameStage stage;
    RunMember member("STG1001004");
    stage.Pass(1s);
    member.Spawn();
    stage.Pass(0.5s);
    member.SetUp();
    stage.Pass(0.5s);
    member.Start();
    auto& events = member.Run().Events;
    std::vector<std::uint64_t> seconds;
    for (int second = 0; second < 60; ++second) {
        using enum InGameEvents::InputDirection;
        events.SwipeEvent.OnNext(second % 5 < 2 ? Left : Right);
        stage.Pass(0.4s);
        if (second % 3 == 0) events.JumpEvent.OnNext();
        if (second % 7 == 0) events.CharaChangeEvent.OnNext(Right);
        stage.Pass(0.6s);
        seconds.push_back(StateHash());
    }
    return seconds;
}

}

// Players could not be helped, nor a run be looked at again, if chance came from anywhere but the seed.
TEST(SameRun, ComesOfTheSameSeedAndTouches)
{
    const auto first = PlayAMinute(), second = PlayAMinute();
    const auto apart = std::ranges::mismatch(first, second).in1 - first.begin();
    EXPECT_EQ(apart, 60) << "they part in this second";
    RecordProperty("hash", std::to_string(first.back()));
}
