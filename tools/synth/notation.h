#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/synth/piece.h"

// Notes as they are written: "C4 E4+G4:2 A4>C5 - C4*0.5" are a note, two together for two beats, one that glides, a
// rest and a soft one. A duration holds until the next one is written. A number is a tone of the chord at that time: 0
// its bass, 1 the lowest of its tones from G3 on; held over a change of chord, it moves along. "=tao" behind a note is
// a syllable: how it begins, its vowel, and the one it turns into.
namespace synth {

struct Note {
    double start = 0;  // in beats
    double beats = 1;
    float from = 60;  // in semitones; 60 is the C of the middle
    float to = 60;
    float strength = 1;
    std::string syllable;
};

// All notes of a track, repeated over its bars or, if the piece has chords, to the piece's end. Throws FormatException.
std::vector<Note> Read(const Piece& piece, const Track& track);

double LengthOf(const Piece& piece);  // in beats; 0 for one without chords

}
