#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class WorldFigure;
}

namespace Orvane {

struct CourseArea;

// A boss's figure leaps onto lanes, and home. Only that moves: he is still where he was, and whoever stuns him finds
// him there. So near he is drawn smaller: he covers those lanes and no others, and all of him stays in the picture.
class LeapingFigure {
public:
    using LendsItsFields = void;

    struct Stand {
        Vector3 at;  // from his place
        float size = 1;
    };

    void Begin(const Ref<engine::WorldFigure>& figure);
    Stand StandOn(const CourseArea& ground) const;
    Stand Now() const;
    void Fly(const Stand& from, const Stand& to, float share) const;
    void Roll(const Stand& from, const Stand& to, float share) const;  // along the ground
    void Drop(const Stand& from, const Stand& to, float share) const;
    void Land() const;  // where he is
    void GoHome() const;

private:
    void Take(const Stand& stand) const;

    Ref<Entity> Landing;     // what one sees where he lands; with an ImpulseSource one feels it, too
    Ref<Entity> Companions;  // leap along, each on its own lane: nobody reaches them in the air
    float Height = 3;        // of a leap
    float Breadth = 6;       // of his figure
    Ref<engine::WorldFigure> _figure;
    Vector3 _home;
    float _shadow = 0;  // its own
};

}
