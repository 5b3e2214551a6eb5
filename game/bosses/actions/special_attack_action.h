#pragma once

#include "engine/animation/staging.h"
#include "engine/core/curve.h"
#include "game/enemies/actions/attack_action.h"

namespace engine {
class Timeline;
}

// A boss's greatest attack: all of the ground before him blinks red, then a wave runs from him to the party, and
// whoever doesn't leap over it is hurt. A white light comes only afterwards: nobody shall leap into it blindly.
namespace Orvane {

class GreatWave;
class SkippingRope;
class WarningArea;

class SpecialAttackBase : public AttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override { return {}; }

protected:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) final;
    virtual Stream<Unit> Strike() = 0;  // what one sees besides, until it is over
    virtual void OnReset() {}           // however it ended

    float EffectAttackTime = 2;  // until the wave is at the party's feet: players learn it by heart
    float StartAoETime = 0;      // until the ground tells of it. Before that, only the scene does
    float Lasts = 0;             // it takes so long to pass them, and who comes down meanwhile is hurt

private:
    Flow<bool> Stage(Models::SkillData skill);
    const Models::SkillData& SkillOfEcho(const Models::SkillData& own) const;
    void PlaceArea();
    Flow<Unit> SendWave();
    Flow<Unit> TurnRope();
    Flow<Unit> SendEcho();

    Ref<Orvane::WarningArea> AoEObj;
    Ref<GreatWave> Attackable;
    Ref<Entity> Scene;       // if there is one, it is seen all the time
    Ref<SkippingRope> Rope;  // if there is one, it strikes as it turns, and no wave runs
    Ref<Entity> Echo;        // if there is one, a wave that comes back from behind; the next time once more
    int MostEchoes = 2;
    float EchoTime = 1.4f;    // from when the first has passed until that one is at the party's feet
    float FrontPosition = 0;  // from the boss
    float Beyond = 5;         // how far it runs on behind whoever may be there
    int _echoes = 0;
    Vector3 _front;     // where the wave begins,
    float _depth = 0;   // how far it runs,
    float _behind = 0;  // and how much of that behind the party's middle
};

class SpecialAttackAction : public SpecialAttackBase {
protected:
    Stream<Unit> Strike() override;
    virtual void OnFlashFadeIn() {}  // the screen is white

private:
    void Flash();

    float EffectTime = 1;  // from the effects to the end
    bool IsFlash = true;
    Color FlashColor{1, 1, 1, 0.45f};
    float FlashFadeInTime = 0.1f;
    float FlashFadeOutTime = 0.4f;
};

// The great attack of ヒルアンドン: he dives through the party meanwhile, and when the light is gone he is still down
// there, in the dark. Whoever has something for him to do there calls him back afterwards. Later it is darker from the
// beginning.
class MechaSharkSpecialAttack final : public SpecialAttackAction {
public:
    void Return();

private:
    Stream<Unit> Strike() override;
    void OnUpdate() override;
    void OnFlashFadeIn() override { StayBelow(); }
    void OnReset() override;
    void StayBelow();

    Curve CurveX, CurveY, CurveZ;  // over the share of the time: units aside and up, and the share of the way
    float DiveDistance = 14;       // towards the party
    float MoveSecnd = 1;
    float Depth = 10;              // at which nothing is seen of him
    Ref<Entity> Blackout;          // is there meanwhile, but the first time only when he is below
    std::string FinishActionName;  // how he comes up again,
    float StartFinalActionSecond = 1;
    float _elapsed = -1;  // below 0: he doesn't move
    bool _isBelow = false;
    Ref<MotionControllerBase> _figure;
    Ref<Entity> _aura;  // it doesn't dive
    SerialSubscription _finish;
};

// A timeline directs what one sees besides.
class SpecialAttackTimelineAction final : public SpecialAttackBase, public MarkerReceiver {
public:
    void OnNotify(const Marker& marker) override;

private:
    Stream<Unit> Strike() override;
    void OnReset() override;

    Ref<engine::Timeline> Timeline;
};

}
