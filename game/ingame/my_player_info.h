#pragma once

#include "framework/app/behaviour.h"
#include "game/data/master_types.h"

namespace engine {
class Animator;
}

namespace Orvane {

class Character;
class PlayerController;
class RingWords;
class SkillInfo;
enum class ChangeCharacterRequestResult : std::int32_t;

// The own party as a ring: who leads is in the middle, who would follow stands beside him. It shows what the controls
// below it do, and takes no touches itself.
class MyPlayerInfo : public BrindleBehaviour {
public:
    void Bind(PlayerController& player);
    Ref<SkillInfo> PlaceOf(int hero) const;
    bool CanFire() const;                              // as far as its charge and the first run's order of lessons go
    bool IsLocked() const { return _isLocked; }        // his skill
    bool CallsFriend() const { return _callsFriend; }  // who is strong here, in the first run
    void ShowPress(bool asksForSkill);                 // or has only begun to

protected:
    void OnUpdate() override;

private:
    void UpdateIcons() const;
    void ShowWhoSuits();
    void ShowLock();
    void Turn(ChangeCharacterRequestResult result);

    Ref<SkillInfo> Center, Left, Right;
    Ref<Animator> PlayerIconAnimator;
    Ref<Entity> SkillLogo, ThrowLogo;  // what two taps do now
    Ref<Entity> SkillLock;
    Ref<RingWords> Words;
    Ref<PlayerController> _player;
    Models::Attributes _boss = Models::Attributes::Nothing;
    float _suitsFor = 0;           // so many seconds it is still told
    bool _hasSeenShields = false;  // of this colour
    bool _callsFriend = false;
    bool _isLocked = false;
};

}
