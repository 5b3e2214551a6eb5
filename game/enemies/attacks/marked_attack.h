#pragma once

#include "game/enemies/enemy_attackable.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/run/step_order.h"

namespace engine {
class Body;
class BoxCollider;
}

namespace Orvane {

class WarningArea;

// When something strikes ground that it marks first: seconds after it was made.
struct AttackTimes {
    float StartEffectTime = 0;
    float StartAoETime = 0;  // the ground turns red
    float StartHitTime = 0;  // it strikes there
};

// Strikes a piece of the field: first the ground is red, then it hurts there, and nowhere else, and it stays red until
// that is over. It moves on with the party, so that who leaves the mark is safe.
class MarkedAttack : public EnemyAttackable {
public:
    static constexpr int executionOrder = StepOrder::Thrown;

    void ResetAttack() { Destroy(); }  // its enemy has fallen, or was stunned

protected:
    void Begin(const CourseArea& marked, const CourseArea& struck, const AttackTimes& times, int effectIndex);
    void MoveTo(const Vector3& center);
    virtual bool OnStrike(float seconds) = 0;  // since all has begun; false: it is over
    void OnPhysicsStep() final;

    Ref<Body> Rigidbody;
    Ref<BoxCollider> Collider;
    Ref<WarningArea> AoEObj;                 // none any more: it does good
    Ref<Entity> Omen;                        // what lies there until it turns red
    std::vector<Ref<Entity>> AttackEffects;  // one is shown: that of the index, or the last
    SFXParam LandSFXParam;                   // as it strikes
    float FadeTime = 0;                      // seconds for which that stays afterwards
    int Signs = 0;                           // how many of them, the first ones, only tell which ground he means
    float SignTime = 1;                      // seconds for which they stay afterwards

private:
    enum class State { Hide, AoE, Attack };
    void ChangeState(State state);
    void ShowEffect();
    void End();
    bool IsSign() const { return _effectIndex >= 0 && _effectIndex < Signs; }

    AttackTimes _times;
    int _effectIndex = 0;
    float _lanes = 1;  // that it strikes
    float _elapsed = 0;
    bool _hasEffect = false, _hasLanded = false;
    bool _hasEnded = false;
};

// Puts a mark on the ground; it shows when it is switched on.
void Mark(WarningArea& mark, const CourseArea& area);

// What lies on the ground is drawn by where it begins. Behind this nobody looks: whatever reaches further back begins
// here, or it wouldn't be seen at all.
constexpr float Last_Seen = -4;

}
