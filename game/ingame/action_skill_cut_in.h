#pragma once

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace engine {
class Animator;
class Image;
class Label;
}

namespace Orvane {

class Character;
class DuskSky;

// The band across the screen that announces a hero's action skill, and the dusk that falls for it. Before a boss, whose
// face and life lie there, it is a strip below the party.
class ActionSkillCutIn : public BrindleBehaviour {
public:
    void Prepare(const Character& character) const;  // his picture is drawn ahead
    void Show(const Character& character);

private:
    Ref<engine::Animator> Animator;
    Ref<Image> Plate;  // the hero on his band
    Ref<Image> Edge;   // of his member's colour, in a team
    Ref<Image> Icon;
    Ref<Label> CharacterName, SkillName;
    Ref<DuskSky> Dusk;
    float DuskTime = 1;

    SerialSubscription _dusk;
};

}
