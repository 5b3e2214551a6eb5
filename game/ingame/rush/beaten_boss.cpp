#include "game/ingame/rush/beaten_boss.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"

namespace Orvane {

void BeatenBoss::Begin(BeatenWay way)
{
    *this = {};
    _way = way;
}

void BeatenBoss::Duck()
{
    _ducks = true;
    _pressed = 0;
    _beats = -1;
}

void BeatenBoss::Strike(int side)
{
    constexpr float toss = 6.5f, highest = 2.4f, mostSpin = 900, spin = 190, rock = 85;
    _recoil = _recoil > 0 ? -1.0f : 1.0f;
    if (_way == BeatenWay::Tossed)
        _rise = toss * (0.6f + 0.5f * _beaten) * std::max(1 - _height / highest, 0.0f);  // he stays in the picture
    if (_way == BeatenWay::Spun) {
        const auto way = static_cast<float>(side);
        const float turns = std::max(_swing * way, 0.0f);  // who is turned the other way stops at once
        _swing = way * std::min(turns + spin, mostSpin * (0.4f + 0.6f * _beaten));
    }
    if (_way == BeatenWay::Rocked)
        _swing += (_swing < 0 ? -rock : rock) * (0.5f + 0.7f * _beaten);  // as one pushes a swing
}

// A bell is at its highest, whoever was tossed is down again, and a lamp is brightest just when the thumb shall come.
void BeatenBoss::Swing()
{
    constexpr float pi = 180 * DegreesToRadians, widest = 17, highest = 2.6f;
    const float wild = 0.7f + 0.3f * _beaten, part = _beats - std::floor(_beats);
    const float near = std::pow(0.5f + 0.5f * std::cos(2 * pi * _beats), 2.0f);
    if (_way == BeatenWay::Rocked) {
        _angle = widest * wild * std::cos(pi * _beats);
        _swing = 0;
    } else if (_way == BeatenWay::Tossed) {
        _height = highest * wild * 4 * part * (1 - part);
        _rise = 0;
        _pressed = near * near;
    } else {
        _pressed = near;
    }
}

void BeatenBoss::Pass(float seconds)
{
    constexpr float halfWay = 0.06f, fall = 22;
    _recoil *= std::exp2(-seconds / halfWay);
    _beaten += (_goal - _beaten) * (1 - std::exp2(-seconds / 0.04f));
    _low = Clamp01(_low + (_ducks ? seconds : -seconds) / 0.16f);
    if (_sinceFall >= 0) _sinceFall += seconds;
    _rise -= fall * seconds;
    _height = std::max(_height + _rise * seconds, 0.0f);
    if (_height <= 0) _rise = 0;
    if (_way == BeatenWay::Rocked) {
        constexpr float back = 50, friction = 2.4f;
        _swing -= (back * _angle + friction * _swing) * seconds;
    } else {
        _swing *= std::exp2(-seconds / 0.5f);
    }
    _angle += _swing * seconds;
    if (_beats >= 0) Swing();
}

Vector2 BeatenBoss::Beaten() const
{
    constexpr float edge = 0.14f;  // of paper that one sees from the side
    constexpr float most = 1.4f;   // under a thumb that holds him
    const float much = _beaten + (most - _beaten) * std::min(_pressed, 1.0f);
    const auto bent = [much](Vector2 full) { return Vector2{1, 1} + (full - Vector2{1, 1}) * much; };
    switch (_way) {
        case BeatenWay::Tossed:
            // Farther from the eye, and squat when he comes down.
            return Vector2{0.98f, 0.9f} - Vector2{0.1f, 0.08f} * _height + Vector2{0.12f, -0.16f} * _pressed;
        case BeatenWay::Spun: {
            const float seen = std::cos(_angle * DegreesToRadians);
            return {std::abs(seen) < edge ? std::copysign(edge, seen) : seen, 1};
        }
        case BeatenWay::Swollen:
            return bent({1.36f, 1.06f});
        case BeatenWay::Thinned:
            return bent({0.7f, 1.08f});
        case BeatenWay::Rocked:
            return {1, 1};
        default:
            return bent({1.26f, 0.7f});
    }
}

Vector2 BeatenBoss::Stretch() const
{
    constexpr float untilItFalls = 0.28f;  // as long as the great bell takes
    if (const float after = _sinceFall - untilItFalls; _sinceFall >= 0 && after > 0) {
        return Vector2{1.42f, 0.5f} + Vector2{-0.2f, 0.26f} * (std::exp(-5 * after) * std::sin(26 * after));
    }
    constexpr Vector2 low{1.12f, 0.78f};
    const float depth = std::abs(_recoil);
    return (Beaten() * (1 - _low) + low * _low) * Vector2{1 + 0.08f * depth, 1 - 0.1f * depth};
}

float BeatenBoss::Turn() const
{
    constexpr float most = 17;  // or his head leaves the picture
    const float swings = _way == BeatenWay::Rocked ? std::clamp(_angle, -most, most) : 0.0f;
    const float given = _way == BeatenWay::Tossed ? 9.0f : 3.0f;                         // nothing holds him up there
    const float boils = std::max(_pressed - 0.8f, 0.0f) * 14 * std::sin(70 * _pressed);  // soon he can't hold it
    return (given * _recoil + swings + (_beats < 0 ? boils : 0)) * (1 - _low);
}

}
