#pragma once

#include <string>
#include <vector>

#include "engine/object/component.h"
#include "framework/names.h"

namespace Orvane {

// Lets things grow on both sides of a piece of the course: each block would else list dozens of bushes.
class Verge : public Component {
public:
    struct Plant {
        std::string Picture;
        float Share = 0;  // of all places; what is left stays free, so that one thing at a time is looked at
        float Aside = 0;  // how much farther out it stands
        float Size = 1;
        float Shadow = 0;
    };
    // What grows in a place, and what its people have put up. It lies in settings/Verges.
    struct Plants {
        Plant Arch;  // over the course, where a piece of it begins
        Plant Lamp;  // now on the right, now on the left
        std::vector<Plant> All;
    };

    void SettleIn(const std::string& place);  // one that says no kind of its own grows what the place does

protected:
    void OnStart() override;

private:
    void LightRoad(const Plants& plants);
    void Grow(const Plants& plants);
    Ref<Entity> PutUp(const Plant& plant, float x, float groundX, float z, bool isFlipped = false);

    std::string Kind;     // of settings/Verges
    std::string Without;  // a picture of this kind that would be in the way here
    bool IsRoad = false;  // it has lamps and an arch
    float Length = 0;
    float Spacing = 2.2f;
    float Distance = 3.45f;  // from the middle of the course
    int Seed = 1;            // another one lets others grow
};

}
