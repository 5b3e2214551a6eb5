#pragma once

#include <vector>

#include "framework/app/behaviour.h"

namespace engine {
class Label;
class WorldText;
}

namespace Orvane {

// One place, one text: words that lie on each other can't be read. What stands in a bubble or on the screen keeps its
// place, and words in the world step off it, towards the middle of the picture. So does a bubble off a skill's name.
// Where two of those meet, the newer one stays, and the older one isn't heard again. Numbers have rules of their own.
class SpokenWords : public BrindleBehaviour {
public:
    static constexpr int executionOrder = 10;  // after bubbles have found their places

private:
    struct Word {
        Ref<engine::WorldText> text;
        Rect place;         // pixels
        float perUnit = 1;  // of the world, in pixels
    };

    void OnLateUpdate() override;
    void Gather();
    std::vector<Rect> Taken() const;
    void KeepTheNewest();

    std::vector<Ref<engine::Label>> Labels;  // on the screen
    std::vector<Word> _words;
};

}
