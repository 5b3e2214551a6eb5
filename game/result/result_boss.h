#pragma once

#include <string>
#include <vector>

#include "framework/app/behaviour.h"

namespace engine {
class Label;
}

namespace Orvane {

namespace Models {
struct Enemy;
}

// The boss of a won run. He feels better now, and says what he leaves as his thank-you.
class ResultBoss : public BrindleBehaviour {
public:
    void Show(const Models::Enemy& boss, bool isClear);  // who wasn't woken says what he said at first

private:
    Ref<Entity> Stand, UnderUmbrella, Bubble;
    Ref<engine::Label> Words;
    std::vector<std::string> Leavers;    // go home once they are won over; others stay as glad as they were
    std::vector<std::string> Sheltered;  // open an umbrella when they are glad, and need room for it
};

}
