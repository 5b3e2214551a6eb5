#include "game/ingame/rush/rush_thumb.h"

#include <cmath>
#include <utility>

namespace Orvane {

namespace {

constexpr float Plain = 0.7f;  // a tap that isn't what the hand shows
constexpr float ATap = 0.25f;  // seconds. Whoever presses longer holds him

constexpr RushBlow Tap{.taps = 1, .worth = Plain};
// Each does as much as a drummer does in the time that it takes.
constexpr RushBlow InTime{.taps = 4, .worth = 4, .isGood = true};
constexpr RushBlow LetGoEarly{.taps = 2, .worth = 1.5f};
constexpr float LetGo = 5.3f;
constexpr RushBlow BoiledOver{.taps = 3, .worth = 1.5f};
constexpr RushBlow Stroke{.taps = 1, .worth = 1.3f, .isGood = true}, WrongStroke{.taps = 1, .worth = 0.5f};

// He swings to the left first.
int SideAt(float beat) { return static_cast<int>(beat) % 2 == 0 ? 1 : -1; }

}

void RushThumb::Begin(ThumbWay way, float seconds, int full)
{
    *this = {};
    _full = full;
    _way = way;
    _seconds = seconds;
    _lastTap = -Beat;
    if (way == ThumbWay::InTurn || way == ThumbWay::Swing) _side = -1;
}

RushBlow RushThumb::Press(float x)
{
    const float since = _time - std::exchange(_lastTap, _time);
    switch (_way) {
        case ThumbWay::Drum:
            return {.taps = 1, .worth = 1};
        case ThumbWay::InTurn:
            if ((x < 0.5f) != (_side < 0)) return Tap;
            _side = -_side;
            return {.taps = 1, .worth = 1};
        case ThumbWay::InTime:
        case ThumbWay::Swing: {
            constexpr float off = 0.08f, rest = Beat / 2;  // who drums is always near, and hasn't waited for him
            const float beat = std::round(Beats());
            const bool isThere = _way == ThumbWay::InTime || (x < 0.5f) == (SideAt(beat) < 0);
            return isThere && beat >= 1 && std::abs(_time - beat * Beat) <= off && since >= rest ? InTime : Tap;
        }
        case ThumbWay::Hold:
            _held = 0;
            return Tap;
        default:
            _from = x;
            _stroked = 0;
            return Tap;
    }
}

// Each stroke counts once, however long it is. A finger that rubs to and fro makes one each time that it turns.
RushBlow RushThumb::Move(float x)
{
    constexpr float far = 0.12f;
    if (_way != ThumbWay::Swipe) return {};
    const float gone = x - _from;
    const int side = gone < 0 ? -1 : 1;
    if (side == _stroked) _from = x;
    if (side == _stroked || std::abs(gone) < far) return {};
    _stroked = side;
    _from = x;
    return side == _side ? Stroke : WrongStroke;
}

RushBlow RushThumb::Release()
{
    const float held = std::exchange(_held, -1.0f);
    if (held >= 0 && held < ATap) ++_hasty;
    if (held < ATap) return {};
    return held < Ready ? LetGoEarly : RushBlow{.taps = _full, .worth = LetGo, .isGood = true};
}

RushBlow RushThumb::Key(int side)
{
    if (const auto held = Release(); held.taps > 0) return held;
    const float to = static_cast<float>(side) / 4;
    const auto tap = Press(0.5f + to), stroke = Move(0.5f + 2 * to);
    return {.taps = tap.taps + stroke.taps, .worth = tap.worth + stroke.worth, .isGood = tap.isGood || stroke.isGood};
}

RushBlow RushThumb::Pass(float seconds)
{
    const float before = Beats();
    _time += seconds;
    const bool isTimed = _way == ThumbWay::InTime || _way == ThumbWay::Swing;
    _isCalled = isTimed && std::floor(Beats()) > std::floor(before);
    if (_way == ThumbWay::Swing) _side = SideAt(std::floor(Beats()) + 1);
    if (_way == ThumbWay::Swipe && _time >= _seconds / 2) _side = -1;
    if (_held < 0) return {};
    _isCalled = _held < Ready && _held + seconds >= Ready;
    _held += seconds;
    if (_held >= ATap) _hasty = 0;
    if (_held < Over) return {};
    _held = 0;  // and fills again
    return BoiledOver;
}

}
