#pragma once

#include <string>

#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// The white trace that a blow leaves in the air. It begins when it is switched on.
class Slash : public Scenic {
public:
    void Draw(Scenery& scenery) override;
    void MakeDrawings() const override;

protected:
    void OnShow() override { _age = 0; }
    void OnUpdate() override;

private:
    void DrawTool(Scenery& scenery, float side) const;

    float From = 118;  // degrees, counted as in school
    float To = -38;
    float Radius = 1.5f;
    float Width = 0.42f;        // where it is widest, as a part of the radius
    bool GoesOutwards = false;  // to the nearer edge of the course, where it throws them; else as it says
    std::string Tool;           // a picture that stands on its grip
    float _age = 0;
};

}
