#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

#include "engine/core/bytes.h"

namespace engine {

// A generator that repeats its sequence for the same seed, on every machine. Never draw secrets from it.
class RandomSource {
public:
    explicit RandomSource(std::uint64_t seed = 0);

    std::uint32_t Next();

    // Each call draws once. An empty range gives its minimum.
    std::int32_t Range(std::int32_t min, std::int32_t end);  // the end lies outside
    float Range(float min, float max);                       // both ends lie inside
    float Value() { return Range(0.0f, 1.0f); }

    template<class List> void Shuffle(List& list)
    {
        for (std::size_t left = list.size(); left > 1; --left) {
            std::swap(list[left - 1], list[Below(static_cast<std::uint32_t>(left))]);
        }
    }

private:
    std::uint32_t Below(std::uint32_t end);

    std::uint64_t _state = 0;
};

// The source that everything without one of its own draws from. A test seeds it: SharedRandom() = RandomSource(1).
RandomSource& SharedRandom();
void UseRandom(RandomSource* source);  // called by the engine, as each has its own; none: the process's source

// From the operating system, for keys and passwords.
Bytes SecureRandom(std::size_t count);

}
