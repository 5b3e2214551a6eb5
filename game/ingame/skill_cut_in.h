#pragma once

#include "framework/app/behaviour.h"
#include "game/run/in_game_events.h"

namespace engine {
class Animator;
class Image;
class Label;
class Rectangle;
class Tween;
}

namespace Orvane {

// A banner that tells of a skill that has fired by itself, and before a boss also of one that a hero was told to fire:
// that one has his colour. It slides in, stays a moment and goes by itself.
class SkillCutIn : public BrindleBehaviour {
public:
    void Initialize(const InGameEvents::SkillCutIn& skill, const Rectangle& row);
    void SetTarget(const Rectangle& row);  // pushed there by a newer one
    Rect OnScreen() const;                 // pixels

    static std::string ConvertItemSkillEffectValue(const InGameEvents::SkillCutIn& skill);

protected:
    void OnStart() override;

private:
    Ref<engine::Animator> Animator;
    Ref<Label> Name;
    Ref<Label> Value;
    Ref<Image> Ground;  // of the hero's colour
    Ref<Image> Edge;    // of the member's colour, in a team
    Ref<Image> SkillIcon;
    Ref<Image> CharacterIcon;
    bool GrowsWithName = true;
    float Duration = 0.2f;  // from row to row
    Ptr<Tween> _move;
};

}
