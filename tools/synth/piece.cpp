#include "tools/synth/piece.h"

namespace synth {

FIELDS(Instrument, wave, attack, decay, sustain, release, ring, ringRatio, ringDecay, players, detune, vibrato,
       vibratoSpeed, bend, bendTime, breath, filter, cutoff, cutoffEnd, cutoffTime, resonance, size)
FIELDS(Track, instrument, notes, volume, room, pan, bars, shift)
FIELDS(Piece, tempo, chords, swing, loop, stereo, volume, apart, tracks)
FIELDS(Speaker, pitch, speed, voice)
FIELDS(Sheet, loudness, instruments, sounds, speakers, lines)

}
