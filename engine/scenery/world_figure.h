#pragma once

#include <map>
#include <string>

#include "engine/animation/motion_track.h"
#include "engine/core/color.h"
#include "engine/render/figure.h"
#include "engine/scenery/scenic.h"

namespace engine {

// A paper figure that stands in the world, on its object's place.
class WorldFigure : public Scenic {
public:
    std::string Figure;  // of content/figures; "CHR1008001:back" shows its back
    float Height = 2;
    float Shadow = 0.5f;       // half its width
    bool FacesMiddle = false;  // of the course; else it looks to the right
    float TimeScale = 1;       // of its motions
    bool OwnLight = false;     // it keeps its colours at dusk and at night
    bool IsVisible = true;
    float Turn = 0;  // degrees, around its foot
    Vector2 Stretch{1, 1};
    FigureSlip Slip;
    engine::Color Color{1, 1, 1, 1};

    void Play(const std::string& motion);   // from its beginning, again and again if it is made for that
    void SetSkin(const std::string& skin);  // another side or another dress, by the rig's name for it; "" for none

    MotionTrack& Motions() { return _motions; }
    const MotionTrack& Motions() const { return _motions; }

    // How a material is drawn instead, until it is taken back. A figure of paper has only one, "paper".
    std::map<std::string, engine::Color> MaterialOverrides;

    void DrawMark(Scenery& scenery) override;
    void Draw(Scenery& scenery) override;
    void MakeDrawings() const override;

private:
    void OnUpdate() override;

    MotionTrack _motions;
};

}
