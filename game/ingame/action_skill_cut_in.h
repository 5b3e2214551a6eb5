#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class Animator;
class Image;
class Label;
}

namespace Orvane {

class Character;

// The band across the screen that announces a hero's action skill.
class ActionSkillCutIn : public BrindleBehaviour {
public:
    void Prepare(const Character& character) const;  // his picture is drawn ahead
    void Show(const Character& character);

private:
    Ref<engine::Animator> Animator;
    Ref<Image> Plate;  // the hero on his band
    Ref<Image> Icon;
    Ref<Label> CharacterName, SkillName;
};

}
