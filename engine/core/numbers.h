#pragma once

#include <cstdint>

// The arithmetic that the whole game shares, so that a sum comes out the same everywhere.
namespace engine {

// Toward zero; what is too large gives the nearest bound, NaN gives 0.
std::int32_t ToInt32(double value);

bool NearlyEqual(float a, float b);

template<class T> constexpr T Clamp(T value, T low, T high)  // bounds in the wrong order give the low one
{
    return value < low ? low : high < value ? (high < low ? low : high) : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }

constexpr float LerpUnclamped(float from, float to, float share) { return from + (to - from) * share; }
constexpr float Lerp(float from, float to, float share) { return LerpUnclamped(from, to, Clamp01(share)); }
constexpr float InverseLerp(float from, float to, float value)
{
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}

// Lands exactly; a negative step moves away.
constexpr float MoveTowards(float current, float target, float step)
{
    const float way = target - current;
    const float distance = way < 0 ? -way : way;
    return distance <= step ? target : current + (way < 0 ? -step : way > 0 ? step : 0);
}

inline constexpr float DegreesToRadians = 0.017453292f;
inline constexpr float RadiansToDegrees = 57.29578f;

}
