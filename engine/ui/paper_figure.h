#pragma once

#include "engine/ui/graphic.h"

namespace engine {

// A paper figure of content/figures. It stands on the lower edge of its rectangle and is as high as that.
class PaperFigure : public Graphic {
public:
    PaperFigure() { _touch = false; }

    const std::string& Figure() const { return _figure; }
    void SetFigure(std::string figure) { _figure = std::move(figure); }
    void Play(std::string motion);  // from its beginning
    bool HasPlayedOnce() const;

    void Draw(Painter& painter, const Rect& area) override;

private:
    void OnUpdate() override;

    std::string _figure;
    std::string _motion = "idle";
    float _seconds = 0;
};

}
