#pragma once

#include <vector>

#include "engine/ui/graphic.h"
#include "framework/names.h"
#include "game/run/skill_gifts.h"

namespace engine {
class Label;
class Rectangle;
}

namespace Orvane {

class MyPlayerInfo;

// What somebody was given for his skill flies to his ring as a bright spark. There stands what it does.
class SkillSparks final : public Graphic {
public:
    SkillSparks() { _touch = false; }

    void Draw(Painter& painter, const Rect& area) override;

private:
    struct Spark {
        Vector2 from;  // pixels
        SkillGifts::Gift gift;
        float age = 0;
    };
    void OnStart() override;
    void OnUpdate() override;
    void Add(const SkillGifts::Gift& gift);
    Ref<Rectangle> GoalOf(const SkillGifts::Gift& gift) const;

    Ref<MyPlayerInfo> Ring;
    Ref<Rectangle> BossAngerGauge;
    Ref<Label> Gain;  // the word

    std::vector<Spark> _sparks;
    float _told = 0;
};

}
