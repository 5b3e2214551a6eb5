/*
 * These tests fix the behaviour of the replaceable random generator and of the helpers that draw
 * from it. Random::Reset chooses the generator and its seed, and later calls of Random::Next and
 * RandomUtils go on from there, so a test that needs known numbers resets first. Exact sequences
 * are compared where a seed must repeat them; elsewhere ranges and frequencies are checked.
 */
#include "framework/core/random.h"

#include <gtest/gtest.h>

#include <limits>
#include <map>
#include <set>

#include "engine/core/exception.h"
#include "engine/core/process.h"

using namespace Brindle;

namespace {

// Takes numbers from the common generator and so moves it on for whoever draws next.
std::vector<std::int32_t> Draws(int count)
{
    std::vector<std::int32_t> numbers;
    while (count-- > 0) numbers.push_back(Random::Next());
    return numbers;
}

}

TEST(Random, RepeatsTheXorshiftSequenceOfASeed)
{
    Random::Reset("Xorshift", 0);
    EXPECT_EQ(Draws(6), (std::vector<std::int32_t>{57345, 65536, 57345, 133693696, 16775400, 117905416}));
    Random::Reset(XorshiftProvider, 12345);
    const auto first = Draws(20);
    // 77881 is 12345 + 65536, so the two seeds differ above the lower 16 bits alone.
    Random::Reset(XorshiftProvider, 77881);  // the same lower 16 bits
    EXPECT_EQ(Draws(20), first);
}

TEST(Random, TakesKindAndSeedFromTheEnvironment)
{
    SetVariable("RANDOM_TYPE", "Xorshift");
    SetVariable("RANDOM_SEED", "0");
    Random::Reset();
    EXPECT_EQ(Draws(2), (std::vector<std::int32_t>{57345, 65536}));
    const auto shared = SharedRandom().Next();
    // No seed is given here, so the one from the environment applies, and it sets the shared
    // source back as well: its first number comes again.
    Random::Reset(XorshiftProvider);  // as the game does at its start
    EXPECT_EQ(SharedRandom().Next(), shared);
    SetVariable("RANDOM_SEED", "soon");
    EXPECT_THROW(Random::Reset(), FormatException);
    // Variables belong to the whole process and would reach later tests if they stayed.
    SetVariable("RANDOM_SEED", std::nullopt);
    SetVariable("RANDOM_TYPE", std::nullopt);
    EXPECT_EQ(Random::CreateProvider(), SystemRandomProvider);
    // Names are compared with their case, and one that is not known gives the system generator.
    EXPECT_EQ(Random::CreateProvider("xorshift"), SystemRandomProvider);

    // With no seed anywhere, Reset draws one from the shared source. Starting that source from 1
    // twice therefore gives the same run twice.
    SharedRandom() = RandomSource(1);
    Random::Reset();
    const auto run = Draws(3);
    SharedRandom() = RandomSource(1);
    Random::Reset();
    EXPECT_EQ(Draws(3), run);
}

TEST(Random, StaysInRangeWithEveryGenerator)
{
    for (const auto* name : {"SystemRandom", "RNGCrypto", "RandomNumberGenerator", "Xorshift"}) {
        Random::Reset(name, 99);
        std::set<int> seen;
        for (int i = 0; i < 500; ++i) {
            EXPECT_GE(Random::Next(), 0);
            // Both ends belong to the range. In 500 draws, missing one of six values is
            // practically impossible.
            seen.insert(RandomUtils::Range(1, 6));
            const double share = RandomUtils::Draw();
            EXPECT_TRUE(share >= 0 && share < 1);
        }
        EXPECT_EQ(seen, (std::set<int>{1, 2, 3, 4, 5, 6})) << name;
    }
    constexpr int last = std::numeric_limits<int>::max();
    EXPECT_EQ(RandomUtils::Range(3, 3), 3);
    // An inclusive upper end must not be turned into an exclusive one by adding 1 in int, which
    // would overflow here.
    EXPECT_EQ(RandomUtils::Range(last, last), last);
    // A range whose end lies below its start gives the start.
    EXPECT_EQ(RandomUtils::Range(1, 0), 1);
    EXPECT_EQ(Random::Next(5, 5), 5);
}

TEST(Random, HitsAndDrawsAsOftenAsTheWeightsSay)
{
    Random::Reset(SystemRandomProvider, 5);
    const std::vector<std::string> letters{"a", "b", "c"};
    const std::map<std::string, int> weights{{"a", 1}, {"b", 0}, {"c", 3}};
    std::map<std::string, int> drawn;
    int none = 0;
    for (int i = 0; i < 4000; ++i) {
        ++drawn[*RandomUtils::Draw(letters, [&](const std::string& letter) { return weights.at(letter); })];
        // Two weights of 0.25 leave half of the draws without a hit, reported as -1, hence about
        // 2000 of 4000.
        none += RandomUtils::Draw({0.25f, 0.25f}) == -1;
        EXPECT_FALSE(RandomUtils::Hit(0, 100));
        EXPECT_TRUE(RandomUtils::Hit(100, 100) && RandomUtils::Hit(150, 100));
    }
    EXPECT_EQ(drawn.count("b"), 0u);
    // "a" has one part in four, about 1000 draws. The tolerance is more than five standard
    // deviations wide.
    EXPECT_NEAR(drawn["a"], 1000, 150);
    EXPECT_NEAR(none, 2000, 200);
}

TEST(Random, DrawsOnceAlsoWhereNothingCanBeDrawn)
{
    const std::vector<int> empty;
    Random::Reset("Xorshift", 0);
    EXPECT_EQ(RandomUtils::Draw(empty, [](int) { return 1; }), nullptr);
    // 65536 is the second number of seed 0, so the draw from the empty list used up the first. The
    // sequence stays in step whether or not there was something to draw.
    EXPECT_EQ(Random::Next(), 65536);
}

TEST(Shuffle, OrdersByOneDrawForEachElement)
{
    struct Counting : IRandom {
        // The keys go to a, b, c, d in turn and are sorted upwards: d has 0, b has 1, and a and c
        // share 5 and keep their order.
        std::vector<std::int32_t> keys{5, 1, 5, 0};
        std::size_t drawn = 0;
        std::int32_t Next() override { return keys[drawn++]; }
    } random;
    EXPECT_EQ(Shuffle(std::vector<std::string>{"a", "b", "c", "d"}, random),
              (std::vector<std::string>{"d", "b", "a", "c"}));
    EXPECT_EQ(random.drawn, 4u);

    std::vector<int> many(100);
    for (int i = 0; i < 100; ++i) many[i] = i;
    const auto first = Shuffle(many), second = Shuffle(many);
    EXPECT_NE(first, second);
    EXPECT_EQ(std::set<int>(first.begin(), first.end()).size(), 100u);
}
