#pragma once

#include <string>

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"

namespace engine {

// A short text or number in the world, before all that stands.
class WorldText : public Scenic {
public:
    std::string Text;
    std::string Style = "damage";
    float Size = 1;  // 1: a unit of its type is a hundredth of one of the world
    engine::Color Color{1, 1, 1, 1};
    bool IsSaidOnce = false;  // where the same word stands already, it isn't written over it
    bool StaysWhole = false;  // near an edge of the picture it steps in

    float LetterSize() const;  // in units of the world
    float HalfWidth() const;   // about
    double Since() const { return _since; }
    void FallSilent() { _isSilent = true; }  // until it is shown anew
    bool IsSilent() const { return _isSilent || Text.empty(); }

    void DrawAbove(Scenery& scenery) override;

protected:
    void OnShow() override;

private:
    bool IsSaidAlready() const;

    double _since = 0;  // on the game's clock
    bool _isSilent = false;
};

}
