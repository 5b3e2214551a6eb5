#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/object/object.h"

// What a timeline plays, from content/animations. content/README.md describes the file.
//
// Clips and markers of a game's own kinds are records with FIELDS that derive from ClipBehaviour or Marker. One line in
// their .cpp lets files name them, as {"$type": "TimeScaleClip", "Start": 1, "End": 0.2}:
//
//     const bool isKnown = AddKind<ClipBehaviour, TimeScaleClip>("TimeScaleClip");

namespace engine {

// Acts on the object of its track while its clip plays. Each run of a timeline has a copy of its own.
class ClipBehaviour {
public:
    struct Moment {
        Ref<Entity> object;  // none if the track is bound to nothing
        float share = 0;     // of the clip that has passed; below 1 at the end if the timeline was stopped
        float duration = 0;
    };

    virtual ~ClipBehaviour() = default;  // when the whole timeline has stopped
    virtual void OnStart(const Moment&) {}
    virtual void OnFrame(const Moment&) {}
    virtual void OnEnd(const Moment&) {}
};
Kinds& KindsOf(Tag<ClipBehaviour>);

// A moment of a timeline that every MarkerReceiver on the track's object is told.
class Marker {
public:
    virtual ~Marker() = default;
};
Kinds& KindsOf(Tag<Marker>);

class MarkerReceiver {
public:
    virtual ~MarkerReceiver() = default;
    virtual void OnNotify(const Marker& marker) = 0;
};

template<class Base, class T> bool AddKind(std::string_view name)
{
    KindsOf(Tag<Base>{}).all.push_back(MakeKinds<Base, T>({name}).all.front());
    return true;
}

struct StagingClip {
    std::string name;
    float start = 0;
    float duration = 0;
    std::string state;  // which the object's animator begins
    std::shared_ptr<ClipBehaviour> does;
};

struct StagingMark : ClipEvent {
    std::shared_ptr<Marker> tells;  // instead of a call
};

struct StagingTrack {
    std::string name;        // by which code binds it
    std::string object;      // a path below the timeline, "." is its own; empty is left to code
    bool activates = false;  // the object is active while one of the clips lasts, and at no other time
    std::vector<StagingClip> clips;
    std::vector<StagingMark> marks;
};

struct Staging {
    float length = 0;  // 0: until all is over
    std::vector<StagingTrack> tracks;
};

}
