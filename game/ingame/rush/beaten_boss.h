#pragma once

#include "engine/core/fields.h"
#include "engine/core/geometry.h"
#include "framework/names.h"

namespace Orvane {

ENUM(BeatenWay, Flattened = 0, Tossed = 1, Spun = 2, Rocked = 3, Swollen = 4, Thinned = 5)

// What blows do to a boss while all strike him: how his paper is bent, tilted and lifted. Each way answers to the taps,
// so that one sees what they are for. At last he ducks below what hangs over him, and is flat when it has fallen.
class BeatenBoss {
public:
    void Begin(BeatenWay way);
    void Strike(int side = 1);                     // right 1, left -1
    void Beat(float share) { _goal = share; }      // of all that he can take
    void Press(float share) { _pressed = share; }  // while a thumb holds him; at 1 he is full
    void SwingTo(float beats) { _beats = beats; }  // by himself: he is back at each whole one
    void Duck();
    void Flatten() { _sinceFall = 0; }
    void Pass(float seconds);

    Vector2 Stretch() const;
    float Turn() const;  // degrees
    float Height() const { return _height; }

private:
    Vector2 Beaten() const;
    void Swing();

    BeatenWay _way = BeatenWay::Flattened;
    float _recoil = 0;             // from the last blow, to one side or the other
    float _beaten = 0, _goal = 0;  // 0 to 1
    float _pressed = 0;
    float _beats = -1;  // below 0: only blows move him
    float _height = 0, _rise = 0;
    float _angle = 0, _swing = 0;  // degrees, and degrees a second
    bool _ducks = false;
    float _low = 0;  // how far he has ducked
    float _sinceFall = -1;
};

}
