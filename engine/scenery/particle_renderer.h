#pragma once

#include <string>
#include <vector>

#include "engine/animation/particle_system.h"
#include "engine/scenery/scenic.h"

namespace engine {

// Shows the particles of the system on its object, in the world.
class ParticleRenderer final : public Scenic {
public:
    Ref<ParticleSystem> System() const { return Get<ParticleSystem>(); }
    void SetPictures(std::vector<std::string> pictures) { Pictures = std::move(pictures); }
    void SetPicture(std::size_t index) { _only = static_cast<int>(index); }  // of its pictures, for all; else in turn

    void Draw(Scenery& scenery) override;
    void DrawAbove(Scenery& scenery) override;
    void MakeDrawings() const override;

private:
    void DrawOnes(Scenery& scenery) const;

    std::vector<std::string> Pictures;  // without any: flat sparks, for crowds
    engine::Color Color{1, 1, 1, 1};
    float Size = 1;
    float LastSize = 0;
    float Length = 1;        // of flat sparks, against their width
    float Spin = 0;          // degrees a second
    bool IsUpright = false;  // at first; else each begins turned as chance wants it
    Vector3 Drift;           // units a second, of all together
    bool Glows = true;
    bool IsAbove = false;  // before all that stands
    int _only = -1;
};

}
