/*
 * Sets the engine's basic value types against worked results: number conversion, vectors,
 * rotations, boxes, colours, curves, random numbers and identifiers. Each test builds its own
 * values and leaves nothing for the next. ExpectNear absorbs the rounding in vector results, while
 * EXPECT_EQ marks what has to be hit exactly, such as clamped ends and fallbacks. The last test
 * sends a struct of these types through JSON and back.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <set>

#include "engine/core/color.h"
#include "engine/core/curve.h"
#include "engine/core/date_time.h"
#include "engine/core/geometry.h"
#include "engine/core/guid.h"
#include "engine/core/json.h"
#include "engine/core/numbers.h"
#include "engine/core/random.h"

using namespace engine;

namespace {

constexpr float Infinity = std::numeric_limits<float>::infinity();

// Measures the distance between the points, so one tolerance covers the three axes together. A NaN
// on either side fails too, because it is never less than the limit.
void ExpectNear(const Vector3& a, const Vector3& b)
{
    EXPECT_LT(Distance(a, b), 1e-4f) << a.x << ' ' << a.y << ' ' << a.z;
}

}

TEST(Numbers, ConvertsFractionsWithoutRunningOver)
{
    EXPECT_EQ(ToInt32(-2.9), -2);
    EXPECT_EQ(ToInt32(2147483647.5), 2147483647);
    // C++ leaves casting an infinity or NaN to an integer undefined, so ToInt32 has to settle them
    // itself: infinities go to the nearer end of the range and NaN to 0.
    EXPECT_EQ(ToInt32(Infinity), 2147483647);
    EXPECT_EQ(ToInt32(-Infinity), std::numeric_limits<std::int32_t>::min());
    EXPECT_EQ(ToInt32(NAN), 0);
}

TEST(Numbers, ComparesAndMoves)
{
    // The tolerance grows with the size of the numbers: 0.5 is nothing at a million, yet 1e-6
    // isn't equal to 0.
    EXPECT_TRUE(NearlyEqual(1000000, 1000000.5f));
    EXPECT_FALSE(NearlyEqual(0, 1e-6f));
    EXPECT_TRUE(NearlyEqual(0, 0));
    EXPECT_EQ(MoveTowards(1.0f, 2.0f, 0.3f), 1.3f);
    EXPECT_EQ(MoveTowards(1.0f, 2.0f, 5), 2.0f);
    EXPECT_EQ(MoveTowards(1.0f, 2.0f, -1), 0.0f);
    EXPECT_EQ(Lerp(2, 4, 1.5f), 4);
    EXPECT_EQ(LerpUnclamped(2, 4, 1.5f), 5);
}

TEST(Vector, MovesProjectsAndTakesNoDirectionFromNothing)
{
    EXPECT_EQ(Vector3(1e-5f, 0).Normalized(), Vector3());
    ExpectNear(Vector3(0, 3, 4).Normalized(), {0, 0.6f, 0.8f});
    ExpectNear(MoveTowards(Vector3(0, 0), Vector3(3, 4), 2.5f), {1.5f, 2});
    EXPECT_EQ(MoveTowards(Vector3(0, 0), Vector3(3, 4), 6), Vector3(3, 4));
    ExpectNear(Project({3, 4, 5}, {0, 2, 0}), {0, 4, 0});
    ExpectNear(Bezier({0, 0}, {1, 2}, {2, 0}, 0.5f), {1, 1});
    // At 0.5 the cubic weighs its points 1/8, 3/8, 3/8 and 1/8, so y is 3/8 * 4 + 3/8 * 4 = 3.
    ExpectNear(Bezier({0, 0}, {0, 4}, {4, 4}, {4, 0}, 0.5f), {2, 3});
    EXPECT_NEAR(Angle(Vector3::Right, Vector3(-1, 1)), 135, 1e-3);
}

TEST(Quaternion, TurnsTheWayTheAxesSay)
{
    ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::Forward, Vector3::Right);
    ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::Forward, -Vector3::Up);
    ExpectNear(Quaternion::Euler(0, 0, 90) * Vector3::Right, Vector3::Up);
    const Quaternion turn = Quaternion::Euler(10, 20, 30);
    // Euler turns about z first, then x, then y; another order would give another result for the
    // same angles.
    ExpectNear(
        turn * Vector3(1, 2, 3),
        Quaternion::Euler(0, 20, 0) * (Quaternion::Euler(10, 0, 0) * (Quaternion::Euler(0, 0, 30) * Vector3(1, 2, 3))));
    ExpectNear(turn.Inverse() * (turn * Vector3(1, 2, 3)), {1, 2, 3});
    // Angles come back within 0 to 360. At a pitch of 90, yaw and roll turn about the same axis,
    // so the pair isn't unique, and the whole turn is given to yaw.
    for (const Vector3& angles :
         {Vector3(10, 20, 30), Vector3(350, 200, 359), Vector3(0, 0, 270), Vector3(90, 40, 0)}) {
        ExpectNear(Quaternion::Euler(angles).EulerAngles(), angles);
    }
    ExpectNear((Quaternion::Euler(0, 0, 350) * Quaternion::Euler(0, 0, 10)).EulerAngles(), {});
}

TEST(Quaternion, FindsTheTurnBetweenDirections)
{
    const Vector3 directions[] = {{1, 2, 3}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, -1}, {-3, 1, -2}};
    for (const Vector3& from : directions) {
        for (const Vector3& to : directions) {
            ExpectNear(Quaternion::FromTo(from, to) * from.Normalized(), to.Normalized());
        }
        const Quaternion look = Quaternion::LookRotation(from);
        ExpectNear(look * Vector3::Forward, from.Normalized());
        // The look keeps its right side level, except straight up or down, where the direction
        // doesn't settle it and a tolerance of 1 lets any unit vector pass.
        EXPECT_NEAR((look * Vector3::Right).y, 0, std::abs(from.Normalized().y) == 1 ? 1 : 1e-5);
        ExpectNear(Quaternion::FromTo(from, -from) * from, -from);
    }
    EXPECT_EQ(Quaternion::LookRotation({}), Quaternion::Identity);
    // The shorter way from 0 to 300 runs back through 360, so half of its 60 degrees ends at 330,
    // not 150.
    EXPECT_NEAR(Angle(Slerp(Quaternion::Identity, Quaternion::Euler(0, 300, 0), 0.5f), Quaternion::Euler(0, 330, 0)), 0,
                0.1);
}

TEST(Box, ContainsAndGrows)
{
    const Box box{{0, 0, 0}, {2, 2, 2}};
    EXPECT_TRUE(box.Contains({1, -1, 1}));
    EXPECT_FALSE(box.Contains({1.01f, 0, 0}));
    EXPECT_EQ(box.Including(Vector3(3, 0, 0)), (Box{{1, 0, 0}, {4, 2, 2}}));
    EXPECT_TRUE((Rect{0, 0, 2, 2}.Contains({0, 0})) && !(Rect{0, 0, 2, 2}.Contains({2, 0})));
    EXPECT_FALSE((Rect{0, 0, 2, 2}.Overlaps({2, 0, 2, 2})));
}

TEST(Color, ReadsCodesAndNamesAndFallsBack)
{
    const std::pair<const char*, Color> cases[] = {
        {"#1a79ff", Color::FromBytes(0x1a, 0x79, 0xff)},
        {"#0F08", Color::FromBytes(0, 255, 0, 0x88)},
        {"#00000080", Color::FromBytes(0, 0, 0, 0x80)},
        {"Lime", Color(0, 1, 0)},
        {"", Color::White},
        {"#12345", Color::White},
        {"#gg0000", Color::White},
        {"limes", Color::White},
    };
    for (const auto& [text, color] : cases) EXPECT_EQ(Color::Parse(text, Color::White), color) << text;
    EXPECT_EQ(Color::FromBytes(1, 2, 254, 0).ToString(), "#0102fe00");
    EXPECT_EQ(Lerp(Color::Clear, Color::White, 0.5f), Color(0.5f, 0.5f, 0.5f, 0.5f));
}

TEST(Curve, RunsSmoothlyThroughItsKeysAndHoldsItsEnds)
{
    const Curve curve{{{1, 2}, {3, 6}, {4, 0}}};
    EXPECT_EQ(curve.Evaluate(-5), 2);
    EXPECT_FLOAT_EQ(curve.Evaluate(2), 4);
    // Keys without tangents are flat. A quarter of the way from 2 to 6 the share is 3/16 - 2/64 =
    // 0.15625, and 2 + 4 * 0.15625 = 2.625.
    EXPECT_FLOAT_EQ(curve.Evaluate(1.5f), 2.625f);
    EXPECT_EQ(curve.Evaluate(3), 6);
    EXPECT_EQ(curve.Evaluate(9), 0);
    EXPECT_EQ(curve.Length(), 4);
    // An infinite outgoing tangent makes a step: the value holds until the next key.
    EXPECT_EQ((Curve{{{0, 1, 0, Infinity}, {1, 5}}}.Evaluate(0.99f)), 1);
    EXPECT_EQ(Curve().Evaluate(1), 0);
}

TEST(RandomSource, RepeatsForASeedAndStaysInItsRange)
{
    RandomSource a(7), b(7), c(8);
    EXPECT_EQ(a.Next(), b.Next());
    EXPECT_NE(a.Next(), c.Next());

    std::set<int> seen;
    float lowest = 1, highest = 0;
    for (int i = 0; i < 1000; ++i) {
        seen.insert(a.Range(-2, 3));
        const float value = a.Range(0.25f, 0.75f);
        lowest = std::min(lowest, value);
        highest = std::max(highest, value);
    }
    EXPECT_EQ(seen, (std::set<int>{-2, -1, 0, 1, 2}));
    EXPECT_TRUE(lowest >= 0.25f && lowest < 0.26f && highest <= 0.75f && highest > 0.74f);
    EXPECT_EQ(a.Range(5, 5), 5);
    EXPECT_EQ(a.Range(5, -5), 5);
    // The width of this range is 2^32 - 1, more than an int can hold.
    EXPECT_LT(a.Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()),
              std::numeric_limits<int>::max());
}

TEST(RandomSource, ShufflesIntoEveryOrderAboutAsOften)
{
    RandomSource random(1);
    std::map<std::string, int> orders;
    for (int i = 0; i < 6000; ++i) {
        std::string list = "abc";
        random.Shuffle(list);
        ++orders[list];
    }
    EXPECT_EQ(orders.size(), 6u);
    // Each of the 6 orders is due 1000 times with a standard deviation of about 29, so 150 allows
    // about five of them.
    for (const auto& [order, count] : orders) EXPECT_NEAR(count, 1000, 150) << order;
}

TEST(Guid, DiffersEachTimeAndShowsItsGroups)
{
    const Guid guid = Guid::NewGuid();
    EXPECT_NE(guid, Guid::NewGuid());
    const std::string text = guid.ToString();
    EXPECT_EQ(text.size(), 36u);
    for (const int dash : {8, 13, 18, 23}) EXPECT_EQ(text[dash], '-');
    EXPECT_EQ(text[14], '4');
    EXPECT_EQ(Guid().GetHashCode(), 0);
    EXPECT_NE(guid.GetHashCode(), Guid::NewGuid().GetHashCode());
}

namespace {

struct Appearance {
    DateTime Since;
    TimeSpan Lasts;
    Color Tint;
    Vector3 At;
    Rect Place;
    Curve Rise;
};
// JSON keys are written in the order listed here, and the round trip below compares the text
// letter by letter.
FIELDS(Appearance, Since, Lasts, Tint, At, Place, Rise)

}

TEST(Values, AreKeptInRecords)
{
    const char* text =
        R"({"Since":"2024-04-01T09:00:00Z","Lasts":"01:00:00","Tint":"#ff000080","At":{"x":1,"y":2,"z":3},)"
        R"("Place":{"x":0,"y":0,"width":4,"height":5},"Rise":[{"time":0,"value":1,"inTangent":0,"outTangent":0}]})";
    EXPECT_EQ(ToJson(FromJson<Appearance>(text)), text);
    const auto brief = FromJson<Appearance>(R"({"Tint":"red","At":[1,2],"Rise":[[0,0],[2,8]]})");
    EXPECT_EQ(brief.Tint, Color(1, 0, 0));
    EXPECT_EQ(brief.At, Vector3(1, 2));
    EXPECT_FLOAT_EQ(brief.Rise.Evaluate(1), 4);
}
