#pragma once

#include <vector>

#include "framework/app/behaviour.h"
#include "game/combat/hit_trigger.h"
#include "game/player/cool_time.h"

namespace Orvane {

class AttackRange;
class Character;

ENUM(AttackRangeType, Front = 0, Left = 1, Right = 2, Jump = 3, Dive = 4)

// How the blows of a weapon look where they hit an ordinary enemy.
struct BlowLook {
    Vector2 Squash{1.2f, 0.82f};  // of who is hit, while both hold still
    Vector3 Sky{7.2f, 7, 26};     // where he is seen last: from the course's middle outwards, up, and ahead
    float Arc = 2;                // how far above the straight way he flies
    float Spin = 640;             // degrees a second, as a wheel,
    float Twirl = 0;              // and as a top
};

// How a character moves and strikes: its motion, its sound, and for a few frames a collider that hits. All members see
// it; what is hit, its own device decides alone.
class CharacterAttacks : public BrindleBehaviour {
public:
    void Initialize(const Ref<Character>& owner);

    void MoveLeft(bool isAttack);
    void MoveRight(bool isAttack);
    void Charge();  // straight ahead
    void Jump(bool isAttack);
    void Dive(bool isAttack);

    bool CanAttack() const { return !_rest.IsRunning(); }
    bool IsAttackInvincible() const;  // a blow is open; asked by nobody yet
    bool IsInAttackableRange(AttackRangeType type) const;

    // One of its colliders has hit somebody: all of its skills hear of it.
    void HitSkill(const Ref<Collider>& collider, const Ref<Entity>& other);
    void RegisterHitTrigger(HitTrigger& trigger) { _hitTriggers.push_back(&trigger); }  // that lives as long as this
    std::vector<Ref<Collider>> Colliders() const;
    void SetArmed(bool isArmed);  // only who leads the party is
    const BlowLook& Look() const { return Blow; }
    const Ref<Entity>& Burst() const { return BlowBurst; }
    float Swings() const;  // in the last blow: below 0 to the left, above to the right

protected:
    void OnUpdate() override;

private:
    void Act(AttackRangeType type, const std::string& motion, bool isAttack);
    void Strike(AttackRangeType type);
    void PlayEffect(AttackRangeType type) const;
    void PlayAttackSFX() const;

    std::vector<Ref<AttackRange>> AttackRangeParent;  // in the order of their types
    std::vector<Ref<Entity>> AttackEffects;           // likewise
    Vector3 AttackEffectOffset{0, 0.35f, 0};
    int AttackMotionJudgeFrame = 3;  // drawn frames from the motion's beginning until it hits,
    int AttackTimeFrame = 6;         // and how long it does
    float AttackCoolTime = 0.3f;
    float HitStopTime = 0.06f;
    BlowLook Blow;
    Ref<Entity> BlowBurst;  // template: what flies where it hits

    Ref<Character> _owner;
    AttackRangeType _last = AttackRangeType::Front;
    CoolTime _rest;
    std::vector<HitTrigger*> _hitTriggers;
};

}
