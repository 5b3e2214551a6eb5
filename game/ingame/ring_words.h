#pragma once

#include <optional>
#include <string>

#include "framework/app/behaviour.h"

namespace engine {
class Label;
}

namespace Orvane {

class EnemyController;
class MyPlayerInfo;
class PlayerController;
class Slumber;

// What the party's ring says: how to ask for a skill, why none comes, and what becomes of a load.
class RingWords : public BrindleBehaviour {
public:
    void Follow(PlayerController& player);
    void AnswerPress(bool canFire, bool asksForSkill);
    void AnswerChange();
    bool AreSaid() const { return _tells > 0; }

protected:
    void OnUpdate() override;

private:
    void TellHowToFire() const;
    void TellUseOfLoad();
    void TellLock();
    void TellOfSleeper();
    void TellOfSkill();
    void AskForSecondTap();
    void Tell(const std::string& words, float seconds = 1.4f);

    Ref<MyPlayerInfo> Ring;
    Ref<Label> Word;       // above the ring
    Ref<Label> SkillLogo;  // what two taps on it do: fire the skill,
    Ref<Label> ThrowLogo;  // or throw what is carried

    Ref<PlayerController> _player;
    Ref<EnemyController> _met;  // the boss,
    Ref<Slumber> _sleeper;      // and who sleeps on him
    bool _isHushed = false;
    bool _wasLifted = false, _wasLocked = false;
    float _awaitsSecondTap = 0;           // for so many seconds
    bool _isRefused = false;              // a skill, and that is told
    std::optional<float> _skillIsToldIn;  // seconds, since there was red ground
    bool _hasToldOfSkill = false;
    float _tells = 0;  // for so many seconds
};

}
