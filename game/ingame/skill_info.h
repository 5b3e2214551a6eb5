#pragma once

#include "framework/app/behaviour.h"
#include "game/data/master_types.h"

namespace engine {
class Image;
class Label;
}

namespace Orvane {

class Character;
class CharacterIcon;

// One place of the party's ring: a hero, how far his skill is charged, and when he may lead again.
class SkillInfo : public BrindleBehaviour {
public:
    void SetCharacter(const Ref<Character>& character);
    struct Moment {           // of the whole party
        bool IsSelectable;    // false: the first run hasn't come to changes and skills yet
        bool AreHandsFull;    // nobody changes, or uses a skill
        bool IsSkillWorthIt;  // there is somebody to strike
    };
    void UpdateSkillInfo(const Moment& now);            // each frame
    void Await(float seconds) { _awaited = seconds; }   // what charges it now is still on its way
    void ShowIfSuits(Models::Attributes wanted) const;  // none: nobody is asked for

private:
    void Fill(float charge);
    void UpdateChangeCoolTimeRate(int rate);

    Ref<CharacterIcon> Icon;
    Ref<Image> AttributeIcon;
    Ref<Label> ChangeCoolTimeRate;
    Ref<Entity> SkillGaugeMax;  // there while the skill can be fired,
    Ref<Entity> Unselectable;   // and this before the first run has come to it

    Ref<Orvane::Character> _character;
    float _charge = 1;  // as the ring tells it: what it is given fills it before one's eyes
    float _awaited = 0;
    bool _isFilling = false;
    bool _canLead = false;  // or does already
    int _rate = -1;
};

}
