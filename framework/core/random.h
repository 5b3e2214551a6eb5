#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/random.h"
#include "framework/names.h"

// Chance in the game comes from one generator, so that a run can be repeated from its seed. Never draw secrets from it.

namespace Brindle {

class IRandom {
public:
    virtual ~IRandom() = default;
    virtual std::int32_t Next() = 0;  // 0..2147483646
};

// Makes a generator; some take no notice of the seed.
using IRandomProvider = std::unique_ptr<IRandom> (*)(std::int32_t seed);

std::unique_ptr<IRandom> SystemRandomProvider(std::int32_t seed);
std::unique_ptr<IRandom> XorshiftProvider(std::int32_t seed);   // knows only the seed's lower 16 bits
std::unique_ptr<IRandom> RNGCryptoProvider(std::int32_t seed);  // the operating system's own numbers

// The upper bound lies outside. Draws once also when the range is empty, which gives its minimum.
std::int64_t Next(IRandom& random, std::int64_t minValue, std::int64_t maxValue);

namespace Random {

inline constexpr std::string_view Default_Provider_Name = "SystemRandom";

// The environment chooses what isn't given: RANDOM_TYPE and RANDOM_SEED. Unknown names mean the default.
IRandomProvider CreateProvider();
IRandomProvider CreateProvider(std::string_view name);
std::int32_t GetSeed();

void Reset();
void Reset(std::int32_t seed);
void Reset(IRandomProvider provider);
void Reset(IRandomProvider provider, std::int32_t seed);
void Reset(std::string_view name);
void Reset(std::string_view name, std::int32_t seed);

std::int32_t Next();
std::int32_t Next(std::int32_t minValue, std::int32_t maxValue);
IRandom& Current();

}

namespace RandomUtils {

std::int32_t Range(std::int32_t minValue, std::int32_t maxValue);  // both bounds lie inside
double Draw();                                                     // 0 up to, but not 1
int Draw(const std::vector<float>& weights);  // an index; the weights are chances, and -1 has what they leave of 1
bool Hit(std::int32_t numerator, std::int32_t denominator);

// One of the elements, each as often as its whole-numbered weight says; none if no element has any.
template<class T, class Weight> const T* Draw(const std::vector<T>& elements, Weight weight)
{
    std::int64_t total = 0;
    for (const T& element : elements) total += weight(element);
    std::int64_t left = Next(Random::Current(), 1, total + 1);
    for (const T& element : elements) {
        left -= weight(element);
        if (left <= 0 && total > 0) return &element;
    }
    return nullptr;
}

template<class T, class Weight>
const T* Draw(const std::vector<T>&& elements, Weight weight) = delete;  // the result would point into nothing

}

// The elements in a new order that is drawn from the given generator, one number for each.
template<class T> std::vector<T> Shuffle(const std::vector<T>& elements, IRandom& random)
{
    std::vector<std::pair<std::int32_t, const T*>> keys;
    for (const T& element : elements) keys.emplace_back(random.Next(), &element);
    std::stable_sort(keys.begin(), keys.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::vector<T> shuffled;
    for (const auto& key : keys) shuffled.push_back(*key.second);
    return shuffled;
}

// The same without a draw from the game's generator.
template<class T> std::vector<T> Shuffle(std::vector<T> elements)
{
    SharedRandom().Shuffle(elements);
    return elements;
}

}
