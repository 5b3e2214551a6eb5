/*
 * Supplies the game's random numbers from an exchangeable generator, and draws ranges, weighted
 * choices and chances from it. A provider chosen by name or environment makes the generator from a
 * seed, and Reset swaps it. The functions in Random and RandomUtils go through Generator(), so
 * their order of calls is part of what a seed repeats.
 */
#include "framework/core/random.h"

#include <cmath>
#include <cstdlib>

#include "engine/app/engine.h"
#include "framework/core/environment_variable.h"
#include "framework/core/strings.h"

namespace Brindle {

namespace {

constexpr std::int32_t End = 2147483647;

// The remainder comes before abs, as the size of -2147483648 doesn't fit into the type. That value
// leaves -1 and gives 1.
std::int32_t IntoRange(std::uint32_t bits) { return std::abs(static_cast<std::int32_t>(bits) % End); }

class SystemRandom : public IRandom {
public:
    explicit SystemRandom(std::int32_t seed) : _random(static_cast<std::uint32_t>(seed)) {}
    std::int32_t Next() override { return _random.Range(0, End); }

private:
    RandomSource _random;
};

class RNGCrypto : public IRandom {
public:
    std::int32_t Next() override
    {
        // Lowest byte first. The last one is widened before the shift to stay clear of the sign
        // bit of int.
        const Bytes b = SecureRandom(4);
        return IntoRange(b[0] | b[1] << 8 | b[2] << 16 | static_cast<std::uint32_t>(b[3]) << 24);
    }
};

// Marsaglia's xorshift128. All runs that were ever recorded by their seed depend on these very numbers.
class Xorshift : public IRandom {
public:
    // The upper bits are set so that the state is never all zero, which would yield zeros forever.
    // Seeds 1 and 65537 therefore give the same numbers.
    explicit Xorshift(std::int32_t seed) : _x0(static_cast<std::uint32_t>(seed) | 0xFFFF0000) {}

    std::int32_t Next() override
    {
        const std::uint32_t t = _x3 ^ _x3 << 11;
        const std::uint32_t n = _x0 ^ _x0 >> 19 ^ t ^ t >> 8;
        // Shifts from the oldest on, or values would be overwritten before they move.
        _x3 = _x2;
        _x2 = _x1;
        _x1 = _x0;
        _x0 = n;
        return IntoRange(n);
    }

private:
    std::uint32_t _x0;  // the newest
    std::uint32_t _x1 = 0;
    std::uint32_t _x2 = 0;
    std::uint32_t _x3 = 0;
};

// Each engine draws its own, so that what it plays comes of its seed alone.
struct Drawn {
    std::unique_ptr<IRandom> random = Random::CreateProvider()(Random::GetSeed());
};

std::unique_ptr<IRandom>& Generator()
{
    // Without a running engine one static generator serves, made at first use.
    if (Engine::IsRunning()) return Own<Drawn>().random;
    static Drawn beforeAny;
    return beforeAny.random;
}

}

std::unique_ptr<IRandom> SystemRandomProvider(std::int32_t seed) { return std::make_unique<SystemRandom>(seed); }
std::unique_ptr<IRandom> XorshiftProvider(std::int32_t seed) { return std::make_unique<Xorshift>(seed); }
std::unique_ptr<IRandom> RNGCryptoProvider(std::int32_t) { return std::make_unique<RNGCrypto>(); }

std::int64_t Next(IRandom& random, std::int64_t minValue, std::int64_t maxValue)
{
    const std::int64_t drawn = random.Next();
    // For 10 to 13, a drawn 8 gives 10 + 8 % 3 = 12.
    return maxValue > minValue ? minValue + drawn % (maxValue - minValue) : minValue;
}

namespace Random {

IRandomProvider CreateProvider()
{
    return CreateProvider(EnvironmentVariable::Get("RANDOM_TYPE", Default_Provider_Name));
}

IRandomProvider CreateProvider(std::string_view name)
{
    if (name == "Xorshift") return XorshiftProvider;
    if (name == "RNGCrypto" || name == "RandomNumberGenerator") return RNGCryptoProvider;
    return SystemRandomProvider;
}

std::int32_t GetSeed()
{
    if (const auto seed = GetVariable("RANDOM_SEED")) return ToInt(*seed);
    // The platform's own source differs at every start, unless somebody seeded it to repeat a run as a whole.
    return static_cast<std::int32_t>(SharedRandom().Next());
}

void Reset() { Reset(CreateProvider()); }
void Reset(std::int32_t seed) { Reset(CreateProvider(), seed); }
// Only this form seeds the platform's source; the forms that are given a seed replace the
// generator alone.
void Reset(IRandomProvider provider)
{
    const auto seed = GetSeed();
    // What draws from the platform's source repeats itself as well, or the seed would fix a part of the game only.
    if (GetVariable("RANDOM_SEED")) SharedRandom() = RandomSource(static_cast<std::uint32_t>(seed));
    Reset(provider, seed);
}
// The old generator is destroyed, so a reference taken from Current() must not be kept across a
// reset.
void Reset(IRandomProvider provider, std::int32_t seed) { Generator() = provider(seed); }
void Reset(std::string_view name) { Reset(CreateProvider(name)); }
void Reset(std::string_view name, std::int32_t seed) { Reset(CreateProvider(name), seed); }

std::int32_t Next() { return Generator()->Next(); }
std::int32_t Next(std::int32_t minValue, std::int32_t maxValue)
{
    return static_cast<std::int32_t>(Brindle::Next(*Generator(), minValue, maxValue));
}
IRandom& Current() { return *Generator(); }

}

namespace RandomUtils {

std::int32_t Range(std::int32_t minValue, std::int32_t maxValue)
{
    // Widened before the 1 is added, since 2147483647 + 1 would overflow.
    return static_cast<std::int32_t>(Next(Random::Current(), minValue, std::int64_t{maxValue} + 1));
}

// The largest draw is 2147483646, which stays just below 1 after the division.
double Draw() { return Random::Next() / static_cast<double>(End); }

int Draw(const std::vector<float>& weights)
{
    // One draw is held against the running sum: with weights 0.2 and 0.5, a draw of 0.6 gives
    // index 1 and 0.8 gives -1.
    const double drawn = Draw();
    float sum = 0;
    for (std::size_t i = 0; i < weights.size(); ++i) {
        sum += weights[i];
        if (drawn < sum) return static_cast<int>(i);
    }
    return -1;
}

// Hit(1, 4) succeeds for 1 out of 1 to 4, a quarter of the time. A numerator of 0 never hits, as
// Range gives at least 1.
bool Hit(std::int32_t numerator, std::int32_t denominator) { return numerator >= Range(1, denominator); }

}

}
