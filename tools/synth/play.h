#pragma once

#include "tools/synth/canvas.h"
#include "tools/synth/notation.h"
#include "tools/synth/piece.h"

namespace synth {

struct Place {
    double start = 0;    // in seconds
    double seconds = 1;  // until the note is let go
    float volume = 1;
    float pan = 0;
    float room = 0;
};

void Play(const Instrument& instrument, const Note& note, const Place& place, Canvas& canvas);

}
