#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/animation/ease.h"
#include "engine/core/json.h"

// What an animator plays, from content/animations. content/README.md describes the file.

namespace engine {

class Entity;

// What of an object moves. X and Y count from its own place; the others replace what it has.
ENUM(Moving, X, Y, Scale, ScaleX, ScaleY, Turn, Alpha, Fill, Active)

struct Track {
    std::string object;  // a path below the animator; empty is its own
    Moving moves = Moving::X;
    std::vector<std::vector<float>> keys;  // [time, value]
    Ease ease = Ease::OutQuad;             // between keys

    float At(float time) const;
};

// Calls an operation (EVENTS) of the components on the animator's object, or on `object`.
struct ClipEvent {
    float time = 0;
    std::string call;
    std::string object;
    std::string text;
    int number = 0;
    float real = 0;
};

struct State {
    float length = 0;  // 0: that of its longest track
    bool loop = false;
    std::string next;  // where it goes at its end; without one it stays at its last moment
    std::string tag;
    std::vector<Track> tracks;
    std::vector<ClipEvent> events;
};

// Leads from one state to another when its parameter says so: a trigger or bool that is set, a number that is reached.
struct StateChange {
    std::string from;  // empty: from any
    std::string to;
    std::string when;
    float reaches = 1;
    std::string during;  // only while this parameter is set,
    std::string unless;  // or isn't; both stay as they are
    bool atEnd = false;  // not before the state's end
};

struct Layer {
    std::string name = "Base Layer";
    std::string start;  // empty: the first in alphabetical order
    std::map<std::string, State> states;
    std::vector<StateChange> changes;
};

struct Motion {
    std::vector<Layer> layers;
    std::map<std::string, float> parameters;  // with their first values
};

const Motion& FindMotion(const std::string& address);  // one that is missing is logged once and has no states

// `self` is where the event's path begins, `file` what a warning names if nobody hears the call.
void Call(const ClipEvent& event, Entity& self, const std::string& file);

}
