#pragma once

#include "engine/animation/staging.h"
#include "engine/core/curve.h"
#include "game/enemies/actions/attack_action.h"
#include "game/enemies/enemy_attackable.h"

namespace engine {
class Timeline;
}

// A boss's greatest attack: all of the ground before him blinks red, the screen flashes, and whoever runs there is
// hurt.
namespace Orvane {

class WarningArea;

class SpecialAttackBase : public AttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override { return {}; }

protected:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) final;
    virtual Stream<Unit> Strike() = 0;  // until it is over; the ground blinks all the time
    virtual void OnReset() {}           // however it ended

    void EnableDamage(float depth);  // from the front on
    void DisableDamage() const;
    float Depth() const { return _depth; }

    float FrontPosition = 0;  // from the boss

private:
    Flow<bool> Stage(Models::SkillData skill);
    void PlaceArea();

    Ref<Orvane::WarningArea> AoEObj;
    Ref<EnemyAttackable> Attackable;  // with a box, which is made as large as the blow
    float _depth = 0;                 // of the red ground
};

// The blow rolls from the boss to behind the party.
class SpecialAttackAction : public SpecialAttackBase {
protected:
    Stream<Unit> Strike() override;
    void OnPhysicsStep() override;
    void OnReset() override { _struck = -1; }
    virtual void OnFlashFadeIn() {}  // the screen is white

private:
    void Begin();

    float EffectTime = 1;        // from the effects to the end
    float EffectAttackTime = 1;  // when it begins to hurt
    float Speed = 20;            // units a second
    bool IsFlash = true;
    float FlashFadeInTime = 0.1f;
    float FlashFadeOutTime = 0.4f;
    float _struck = -1;  // how far it has rolled; below 0: it doesn't
};

// He dives through the party meanwhile, and is back where he was when the light is gone.
class MechaSharkSpecialAttack final : public SpecialAttackAction {
private:
    Stream<Unit> Strike() override;
    void OnUpdate() override;
    void OnFlashFadeIn() override { Return(); }
    void OnReset() override;
    void Return();

    Curve CurveX, CurveY, CurveZ;  // over the share of the time: units aside and up, and the share of the way
    float DiveDistance = 14;       // towards the party
    float MoveSecnd = 1;
    std::string FinishActionName;  // how he comes up again,
    float StartFinalActionSecond = 1;
    float _elapsed = -1;  // below 0: he stands
    Ref<MotionControllerBase> _figure;
    Ref<Entity> _aura;  // it doesn't dive
    SerialSubscription _finish;
};

// A timeline directs it. With its first FlashSignal it hurts for a while.
class SpecialAttackTimelineAction final : public SpecialAttackBase, public MarkerReceiver {
public:
    void OnNotify(const Marker& marker) override;

private:
    Stream<Unit> Strike() override;
    Flow<Unit> Hurt();
    void OnReset() override;

    Ref<engine::Timeline> Timeline;
    float HitTime = 0.3f;
    Subject<Unit> _flash;
};

}
