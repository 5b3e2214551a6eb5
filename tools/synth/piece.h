#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/fields.h"

// What a description in content/sounds/ says. content/sounds/README.md explains it with examples.
namespace synth {

ENUM(Wave, Sine, Triangle, Saw, Square, Noise, String, Voice, Bell)
ENUM(Filter, None, Low, Band, High)

struct Partial {      // may be written as a list
    float ratio = 1;  // to the height of the note
    float strength = 1;
    float haste = 1;  // how many times faster than the bell it fades
};

// Times are in seconds, heights in semitones, frequencies in Hz.
struct Instrument {
    Wave wave = Wave::Sine;
    float attack = 0.005f;
    float decay = 0.3f;    // until the sustain level is as good as reached
    float sustain = 0;     // share of the full strength that a held note keeps
    float release = 0.1f;  // until it is silent after its end

    std::vector<Partial> partials;  // of a bell, whose overtones are no multiples: that is how one knows it
    float beats = 0;                // each swells so often a second, for no bell is quite round

    float ring = 0;  // how strongly a second sine bends the first one: marimbas, glass, electric pianos
    float ringRatio = 2;
    float ringDecay = 0.2f;

    int players = 1;  // in unison, spread over the width
    float detune = 0;
    float vibrato = 0;
    float vibratoSpeed = 5.5f;
    float bend = 0;  // starts so much higher and falls to its height within bendTime: drums
    float bendTime = 0.05f;
    float breath = 0;  // noise in the tone

    Filter filter = Filter::None;
    float cutoff = 1000;  // noise has its filter at the height of its note instead
    float cutoffEnd = 0;  // 0: stays
    float cutoffTime = 0.2f;
    float resonance = 0;  // to below 1

    float size = 1;  // of a speaker's head: larger sounds darker
};

struct Track {  // may be written as a list: ["marimba", ["C5:0.07 E5:0.25"], 0.8]
    std::string instrument;
    std::vector<std::string> notes;
    float volume = 1;
    float room = 0;     // share that goes into the reverb
    float pan = 0;      // -1 left to 1 right
    std::string bars;   // "1-8 17-24"; all without
    int shift = 0;      // semitones above what is written
    std::string words;  // a syllable for each note of a voice that has none of its own, again and again
};

struct Piece {
    float tempo = 60;    // beats a minute
    std::string chords;  // gives the piece its length; the tracks repeat to fill it
    float swing = 0;     // by how much of a beat the second half of each beat comes late
    bool loop = false;   // what still sounds at the end goes on at the beginning
    bool stereo = false;
    float volume = 0;    // dB above the other sounds of the file
    int apart = 0;       // semitones from the sound under one name to that under the next
    int renderings = 1;  // each a little different; they take turns, so that what comes often never comes twice alike
    std::vector<Track> tracks;
};

struct Speaker {
    int pitch = 0;  // semitones above the written notes
    float speed = 1;
    std::string words;                                      // his syllables, wherever a line has notes alone
    std::map<std::string, std::vector<std::string>> lines;  // his own, instead of those that all have
    Instrument voice;
};

struct Sheet {
    float loudness = -16;                                   // dB, of every sound in the file
    std::map<std::string, Instrument> instruments;          // besides those of instruments.json
    std::map<std::string, Piece> sounds;                    // under one or more names with blanks between
    std::map<std::string, Speaker> speakers;                // each says each line: "voice_SPEAKER_LINE"
    std::map<std::string, std::vector<std::string>> lines;  // several under one name take turns
};

}
