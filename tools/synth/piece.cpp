/*
 * Lists the members of each description struct in their order of declaration, which a track
 * written as a list follows as well: instrument, notes, volume.
 */
#include "tools/synth/piece.h"

namespace synth {

FIELDS(Partial, ratio, strength, haste)
FIELDS(Instrument, wave, attack, decay, sustain, release, partials, beats, ring, ringRatio, ringDecay, players, detune,
       vibrato, vibratoSpeed, bend, bendTime, breath, filter, cutoff, cutoffEnd, cutoffTime, resonance, size)
FIELDS(Track, instrument, notes, volume, room, pan, bars, shift, words)
FIELDS(Piece, tempo, chords, swing, loop, stereo, volume, apart, renderings, tracks)
FIELDS(Speaker, pitch, speed, words, lines, voice)
FIELDS(Sheet, loudness, instruments, sounds, speakers, lines)

}
