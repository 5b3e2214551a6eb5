/*
 * Feeds RushThumb with presses, moves, releases and keys at given times and adds up the blows it
 * returns. Most tests go through Play, which runs a whole rush in steps of a hundredth of a
 * second; those that ask for hints or worth call the thumb directly.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "game/ingame/rush/rush_thumb.h"

using namespace Orvane;

namespace {

enum class Does { Presses, Moves, LetsGo, PressesAKey };

struct Step {
    double at;  // seconds since the rush began
    Does what;
    float x = 0.5f;  // of a key: -1, 0 or 1
};

struct Sum {
    int taps = 0, good = 0;
    bool operator==(const Sum&) const = default;
    friend void PrintTo(const Sum& sum, std::ostream* out) { *out << sum.taps << " taps, " << sum.good << " good"; }
};

constexpr float Seconds = 3;

// Steps must be sorted by time, since `next` only goes forward. 300 frames of 0.01 make up the 3
// seconds, and a step is handed over before the frame in which it is due passes.
Sum Play(ThumbWay way, const std::vector<Step>& steps, int full = 5)
{
    RushThumb thumb;
    thumb.Begin(way, Seconds, full);
    Sum sum;
    const auto add = [&](const RushBlow& blow) { sum.taps += blow.taps, sum.good += blow.isGood; };
    constexpr int frames = 300;
    auto next = steps.begin();
    for (int i = 0; i < frames; ++i) {
        for (; next != steps.end() && next->at <= i * 0.01; ++next) {
            if (next->what == Does::Presses) add(thumb.Press(next->x));
            if (next->what == Does::Moves) add(thumb.Move(next->x));
            if (next->what == Does::LetsGo) add(thumb.Release());
            if (next->what == Does::PressesAKey) add(thumb.Key(static_cast<int>(next->x)));
        }
        // Passing time returns a blow as well, and it belongs to the sum.
        add(thumb.Pass(0.01f));
    }
    return sum;
}

// At 0.15 the presses run from 0 to 2.85, which makes 20. Stopping before 2.9 leaves room for the
// last release at 2.925.
std::vector<Step> Drumming(double each)
{
    std::vector<Step> steps;
    for (double at = 0; at < 2.9; at += each) {
        steps.push_back({at, Does::Presses});
        steps.push_back({at + each / 2, Does::LetsGo});
    }
    return steps;
}

}

TEST(RushThumb, CountsWhatIsDoneJustAsTheHandShowsIt)
{
    using enum Does;
    using enum ThumbWay;
    struct Case {
        const char* what;
        ThumbWay way;
        std::vector<Step> steps;
        Sum sum;
    };
    // A plain press is worth 1 and one in time 4, so three make 12. A hold adds what it has
    // gathered: 1 and 5 when full. Rubbing there, back and there again makes 1 and 3, but the way
    // back isn't good, hence 4 and 2.
    const Case cases[] = {
        {"in time", InTime, {{0.45, Presses}, {0.95, Presses}, {1.3, Presses}}, {12, 3}},
        {"between two times", InTime, {{0.65, Presses}}, {1, 0}},
        {"before he has come back once", InTime, {{0.02, Presses}}, {1, 0}},
        {"where he swings", Swing, {{0.45, Presses, 0.3f}, {0.9, Presses, 0.7f}, {1.35, Presses, 0.3f}}, {12, 3}},
        {"where he doesn't", Swing, {{0.45, Presses, 0.7f}, {0.9, Presses, 0.3f}}, {2, 0}},
        {"lets go when he is full", Hold, {{0.2, Presses}, {0.82, LetsGo}}, {6, 1}},
        {"lets go too early", Hold, {{0.2, Presses}, {0.55, LetsGo}}, {3, 0}},
        {"lets him boil over twice", Hold, {{0.2, Presses}, {1.9, LetsGo}}, {7, 0}},
        {"one long stroke", Swipe, {{0, Presses, 0.2f}, {0.1, Moves, 0.5f}, {0.2, Moves, 0.9f}}, {2, 1}},
        {"hardly a stroke", Swipe, {{0, Presses, 0.2f}, {0.1, Moves, 0.25f}}, {1, 0}},
        {"the other way", Swipe, {{0, Presses, 0.8f}, {0.1, Moves, 0.5f}}, {2, 0}},
        {"that way when the hand has turned", Swipe, {{1.6, Presses, 0.8f}, {1.7, Moves, 0.5f}}, {2, 1}},
        {"rubs", Swipe, {{0, Presses}, {0.1, Moves, 0.7f}, {0.2, Moves, 0.5f}, {0.3, Moves, 0.7f}}, {4, 2}},
        {"two keys hold", Hold, {{0.2, PressesAKey, 0}, {0.82, PressesAKey, 0}}, {6, 1}},
        {"an arrow swipes", Swipe, {{0, PressesAKey, 1}, {0.2, PressesAKey, -1}, {0.4, PressesAKey, 0}}, {5, 1}},
    };
    for (const auto& [what, way, steps, sum] : cases) EXPECT_EQ(Play(way, steps), sum) << what;
    // The last argument is what a full hold adds: 1 and 8 instead of 1 and 5.
    EXPECT_EQ(Play(Hold, {{0.2, Presses}, {0.82, LetsGo}}, 8), (Sum{9, 1})) << "a boss for whom that is worth more";
}

TEST(RushThumb, IsCalledWhenItIsTime)
{
    for (const auto& [way, calls] : {std::pair{ThumbWay::InTime, 2}, {ThumbWay::Hold, 1}, {ThumbWay::Swipe, 0}}) {
        RushThumb thumb;
        thumb.Begin(way, Seconds);
        thumb.Press(0.5f);
        int called = 0;
        // Counts the frames in which it calls, so a call must last a single frame; if it stayed
        // on, the sum would be far higher.
        for (int i = 0; i < 100; ++i) thumb.Pass(0.01f), called += thumb.IsCalled();
        EXPECT_EQ(called, calls) << engine::Name(way);
    }
}

// Nobody waits for him or holds him who only drums, but he hurts him as much in each way.
TEST(RushThumb, HearsEachTapOfWhoOnlyDrums)
{
    // Twenty presses give twenty in each way. For Hold the releases come after 0.075 seconds, too
    // soon to gather anything.
    for (const auto way :
         {ThumbWay::Drum, ThumbWay::InTurn, ThumbWay::InTime, ThumbWay::Hold, ThumbWay::Swipe, ThumbWay::Swing})
        EXPECT_EQ(Play(way, Drumming(0.15)), (Sum{20, 0})) << engine::Name(way);
}

// Who taps on is shown more clearly what to do, until he has held him once.
TEST(RushThumb, IsHastyUntilItHolds)
{
    RushThumb thumb;
    thumb.Begin(ThumbWay::Hold, Seconds);
    const auto press = [&thumb](int hundredths) {
        thumb.Press(0.5f);
        for (int i = 0; i < hundredths; ++i) thumb.Pass(0.01f);
        // Asked before the release, while the thumb is still down.
        const bool isHasty = thumb.IsHasty();
        thumb.Release();
        return isHasty;
    };
    // Three short presses are forgiven and the fourth is hasty. Once held for 0.3 seconds, a short
    // one no longer counts as haste.
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(press(8));
    EXPECT_TRUE(press(8));
    EXPECT_FALSE(press(30));
    EXPECT_FALSE(press(8));
}

TEST(RushThumb, WantsLeftAndRightByTurns)
{
    const auto worth = [](std::initializer_list<float> places) {
        RushThumb thumb;
        thumb.Begin(ThumbWay::InTurn, Seconds);
        float sum = 0;
        // No time passes between the presses, so only their places can make the difference.
        for (const float x : places) sum += thumb.Press(x).worth;
        return sum;
    };
    EXPECT_GT(worth({0.2f, 0.8f, 0.2f, 0.8f}), worth({0.2f, 0.2f, 0.2f, 0.2f}));
}
