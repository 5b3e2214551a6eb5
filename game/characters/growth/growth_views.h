#pragma once

#include "engine/ui/label.h"
#include "framework/app/behaviour.h"
#include "game/data/user/user_character.h"

// What a growth board tells of its character.
namespace Orvane {

class CharacterNode;

// One value. A new one is counted up to.
class GrowthBoardStatusLabel : public BrindleBehaviour {
public:
    void Initialize(float value);
    void UpdateValue(float value);

private:
    Ref<Label> ValueText;
    float _value = 0;
};

class GrowthBoardCharacterView : public BrindleBehaviour {
public:
    void InitCharacter(const OwnedCharacter& character);
    void UpdateStatus(const OwnedCharacter& character);

private:
    template<class F> void ForEachValue(const UserCharacter& character, F show);

    Ref<CharacterNode> characterNode;
    Ref<GrowthBoardStatusLabel> CP, Hp, Attack, Defense, ChangeCT, SkillCT;
};

// How many panels are released, without the first, which everybody has.
class GrowthBoardProgressView : public BrindleBehaviour {
public:
    void UpdateView(const std::string& characterID);
    bool IsComplete() const { return _isComplete; }

private:
    Ref<Label> ProgressText, MaxText;
    bool _isComplete = false;
};

}
