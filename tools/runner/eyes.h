#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/core/geometry.h"
#include "tools/runner/course_plan.h"

namespace engine {
class Collider;
}

namespace tools {

// Whether it hurts a party that touches it.
bool IsHarmful(const engine::Collider& collider);

// What can be seen of a run, without a picture of it: colliders and marks on the ground that lie before the party. How
// fast something comes is only known by watching it.
class Eyes {
public:
    struct Sight {
        std::int32_t who = 0;
        KnownCourse::Thing thing;
        float effort = 1;     // that it takes to make out what it is
        bool isMark = false;  // several that come together are seen as one
    };
    struct Land {
        std::int32_t who = 0;
        KnownCourse::Ground ground;
    };

    void Look(float far, bool readsOmens);
    const std::vector<Sight>& Things() const { return _things; }  // the nearest first
    const std::vector<Land>& Grounds() const { return _grounds; }
    float CourseHeight() const { return _height; }  // where the party is; all heights count from there

private:
    using Thing = KnownCourse::Thing;

    void See(const engine::Collider& collider);
    void SeeWhoDrops();
    void SeeHoles(float far);
    void SeeMarks(bool readsOmens);
    // In so many seconds it is at the feet. On a soft lane nobody has to leap; -1: there is none.
    void SeeWave(std::int32_t who, float seconds, float speed, int softLane = -1, float longer = 0);
    void SeeGround(float far);
    void Add(std::int32_t who, Thing thing, float effort);
    void Watch(std::int32_t who, Thing& thing);

    struct Watched {
        Thing before;
        double at = 0;
        bool isKnown = false;  // how it moves
        bool hangs = false;    // or did, and soon will again
    };
    std::map<std::int32_t, Watched> _watched;
    struct Mark {  // it goes with the party
        Thing thing;
        double until;
    };
    std::map<std::int32_t, Mark> _marks;
    std::vector<Sight> _things;
    std::vector<Land> _grounds;
    float _base = 0;  // where the pace maker is in the world
    float _height = 0;
};

}
