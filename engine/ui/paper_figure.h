#pragma once

#include "engine/animation/motion_track.h"
#include "engine/ui/graphic.h"

namespace engine {

// A paper figure of content/figures. It stands on the lower edge of its rectangle and is as high as that.
class PaperFigure : public Graphic {
public:
    PaperFigure() { _touch = false; }

    const std::string& Figure() const { return _figure; }
    void SetFigure(std::string figure) { _figure = std::move(figure); }
    void Play(const std::string& motion);  // from its beginning, again and again if it is made for that

    MotionTrack& Motions() { return _motions; }
    float TimeScale = 1;  // of its motions

    void Draw(Painter& painter, const Rect& area) override;

private:
    void OnStart() override;
    void OnUpdate() override;

    std::string _figure;
    std::string _motion;  // with which it begins
    MotionTrack _motions;
};

}
