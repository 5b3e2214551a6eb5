#pragma once

#include "engine/ui/graphic.h"
#include "framework/names.h"

namespace Orvane {

// Dusk for a great moment, over the upper part of the world and in the light on all things.
class DuskSky final : public Graphic {
public:
    DuskSky() { _touch = false; }

    enum class Mood {
        Tense,
        Festive,  // rays of light turn slowly in it
        Sad,
    };
    void Begin(float seconds, Mood mood);  // in which it falls. Each needs its own End
    void End();

    void Draw(Painter& painter, const Rect& area) override;

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    float Depth = 620;  // how far down it reaches
    float LeaveTime = 0.25f;

    int _wanted = 0;  // by so many
    Mood _mood = Mood::Tense;
    float _fallTime = 0.5f;
    float _fallen = 0;
    float _age = 0;
};

}
