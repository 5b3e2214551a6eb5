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
    // What grows in a place. It lies in settings/Verges.
    struct Plants {
        std::vector<Plant> All;
    };

    void SettleIn(const std::string& place);  // one that says no kind of its own grows what the place does

protected:
    void OnStart() override;

private:
    std::string Kind;  // of settings/Verges
    float Length = 0;
    float Spacing = 2.2f;
    float Distance = 3.45f;  // from the middle of the course
    int Seed = 1;            // another one lets others grow
};

}
