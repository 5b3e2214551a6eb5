#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(ThumbWay, Drum = 0, InTurn = 1, InTime = 2, Hold = 3, Swipe = 4, Swing = 5)

// What came of a finger's movement: as many taps as it counts for, and what they are worth for what hangs on the boss.
struct RushBlow {
    int taps = 0;
    float worth = 0;
    bool isGood = false;  // just as the hand shows it
};

// How the thumb strikes in a rush. Each way asks for something else, and each of them hears a plain tap as well, so
// that who only drums hurts the boss as much as anybody:
//
//     Drum    as fast as one can
//     InTurn  at the left and at the right
//     InTime  one tap when he comes back, and none before
//     Swing   the same at the left and at the right, to which he swings by turns
//     Hold    press until he is full, and let go before he boils over
//     Swipe   the way that the hand goes; after half the time it turns round
//
// Places are shares of the screen's width.
class RushThumb {
public:
    static constexpr float Beat = 0.45f;  // seconds from one time that he comes back to the next
    static constexpr float Ready = 0.54f, Best = 0.62f, Over = 0.8f;  // seconds for which one holds

    void Begin(ThumbWay way, float seconds, int full = 5);  // so many taps is it worth to hold him until he is full

    RushBlow Press(float x);
    RushBlow Move(float x);
    RushBlow Release();
    RushBlow Key(int side);        // left -1, right 1, else 0; a key has no end: where one holds, the next lets go
    RushBlow Pass(float seconds);  // what he does by himself when he has been held for too long

    ThumbWay Way() const { return _way; }
    int Side() const { return _side; }            // that the hand shows: left -1, right 1
    float Beats() const { return _time / Beat; }  // he comes back at each whole one
    float Held() const { return _held; }          // seconds; below 0 when nobody holds
    bool IsCalled() const { return _isCalled; }   // just now: he is back, or full
    bool IsHasty() const { return _hasty >= 3; }  // it taps on where it should hold

private:
    ThumbWay _way = ThumbWay::Drum;
    int _side = 1;
    float _seconds = 0, _time = 0;
    int _full = 0;
    float _lastTap = 0;
    float _held = -1;
    int _hasty = 0;  // taps since it last held him
    bool _isCalled = false;
    float _from = 0;   // where the stroke began
    int _stroked = 0;  // the way that it went last
};

}
