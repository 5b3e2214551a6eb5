#pragma once

#include <string>
#include <vector>

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"

namespace engine {

// A picture that stands in the world, on the middle of its lower edge: a tree, a chest, a sign above a head.
class WorldSprite : public Scenic {
public:
    std::string Picture;  // 100 units of it are one of the world
    float Size = 1;
    engine::Color Color{1, 1, 1, 1};
    float Shadow = 0;  // half its width
    bool Flip = false;
    bool Glows = false;     // the light doesn't touch it
    bool Centered = false;  // its middle stands there, not its foot

    void SetPicture(std::size_t index) { Picture = Pictures.at(index); }  // one of those it may show

    void DrawMark(Scenery& scenery) override;
    void Draw(Scenery& scenery) override;
    void MakeDrawings() const override;

private:
    std::vector<std::string> Pictures;
};

}
