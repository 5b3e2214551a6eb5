#pragma once

#include <string>

#include "framework/app/behaviour.h"
#include "game/data/master_types.h"

namespace engine {
class Animator;
class Label;
}

namespace Orvane {

class Character;
class EnemyController;
class PlayerController;
class SkillInfo;
class Slumber;
enum class ChangeCharacterRequestResult : std::int32_t;

// The own party as a ring: who leads is in the middle, who would follow stands beside him. It shows what the controls
// below it do, and takes no touches itself.
class MyPlayerInfo : public BrindleBehaviour {
public:
    void Bind(PlayerController& player);
    Ref<SkillInfo> PlaceOf(int hero) const;
    bool CanFire() const;               // as far as its charge and the first run's order of lessons go
    void ShowPress(bool asksForSkill);  // or has only begun to

protected:
    void OnUpdate() override;

private:
    void UpdateIcons() const;
    void ShowWhoSuits();
    void ShowLock();
    void HeedSleeper();
    void TellHowToFire() const;
    void Turn(ChangeCharacterRequestResult result);
    std::string UseOfLoad() const;
    bool IsSkillOfUse() const;
    void TellOfSkill();
    void AskForSecondTap();
    void Tell(const std::string& words, float seconds = 1.4f);

    Ref<SkillInfo> Center, Left, Right;
    Ref<Animator> PlayerIconAnimator;
    Ref<Entity> SkillLogo;  // what two taps do now: fire the skill,
    Ref<Entity> ThrowLogo;  // or throw what is carried
    Ref<Entity> SkillLock;  // on it
    Ref<Label> Word;        // about skills: how to ask for one, and why none comes
    Ref<PlayerController> _player;
    Ref<EnemyController> _met;  // the boss,
    Ref<Slumber> _sleeper;      // and who sleeps on him
    bool _isHushed = false;
    Models::Attributes _boss = Models::Attributes::Nothing;
    float _suitsFor = 0;                  // so many seconds it is still told
    bool _hasSeenShields = false;         // of this colour
    bool _callsFriend = false;            // who is strong here, in the first run
    float _awaitsSecondTap = 0;           // for so many seconds
    bool _isLocked = false;               // his skill
    bool _isRefused = false;              // and that is told
    std::optional<float> _skillIsToldIn;  // seconds, since there was red ground
    bool _hasToldOfSkill = false;
    float _tells = 0;  // likewise
};

}
