/*
 * Provides a repeatable generator, one shared source and random bytes from OpenSSL. Every draw of
 * RandomSource goes through Next, so the same seed and order of calls give the same numbers. A
 * source set by UseRandom is only pointed to and must outlive its use.
 */
#include "engine/core/random.h"

#include <openssl/rand.h>

#include "engine/core/exception.h"

namespace engine {

RandomSource::RandomSource(std::uint64_t seed) : _state(seed)
{
    // Neighbouring seeds begin alike; these steps part them.
    Next();
    _state += seed;
    Next();
}

// Melissa O'Neill's PCG: a plain 64-bit recurrence whose upper bits are shifted and turned into the result.
std::uint32_t RandomSource::Next()
{
    const std::uint64_t old = _state;
    _state = old * 6364136223846793005u + 1442695040888963407u;
    const auto mixed = static_cast<std::uint32_t>((old >> 18 ^ old) >> 27);
    const auto turn = static_cast<std::uint32_t>(old >> 59);
    // Rotates right; the mask avoids an undefined shift by 32 when turn is 0.
    return mixed >> turn | mixed << (-turn & 31);
}

std::uint32_t RandomSource::Below(std::uint32_t end)
{
    // Scales instead of dividing: a draw of 2147483648 with end 6 gives 3. The end itself is never
    // reached.
    return static_cast<std::uint32_t>(static_cast<std::uint64_t>(Next()) * end >> 32);
}

std::int32_t RandomSource::Range(std::int32_t min, std::int32_t end)
{
    // An empty range gives min but still uses up one draw.
    const std::int64_t width = end > min ? static_cast<std::int64_t>(end) - min : 0;
    return static_cast<std::int32_t>(min + static_cast<std::int64_t>(Below(static_cast<std::uint32_t>(width))));
}

float RandomSource::Range(float min, float max)
{
    // Divided by the largest draw, so max itself can come out.
    const double share = Next() / 4294967295.0;
    return static_cast<float>(min + (static_cast<double>(max) - min) * share);
}

namespace {

RandomSource* inUse = nullptr;

}

void UseRandom(RandomSource* source) { inUse = source; }

RandomSource& SharedRandom()
{
    if (inUse) return *inUse;
    static RandomSource source([] {
        const Bytes seed = SecureRandom(4);
        return seed[0] | seed[1] << 8 | seed[2] << 16 | static_cast<std::uint64_t>(seed[3]) << 24;
    }());
    return source;
}

Bytes SecureRandom(std::size_t count)
{
    Bytes bytes(count);
    if (RAND_bytes(bytes.data(), static_cast<int>(count)) != 1) {
        throw InvalidOperationException("The system has no secure random numbers.");
    }
    return bytes;
}

}
