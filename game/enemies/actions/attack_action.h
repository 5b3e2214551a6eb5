#pragma once

#include "engine/rx/combine.h"
#include "engine/rx/flow.h"
#include "game/enemies/ai/enemy_action.h"
#include "game/enemies/attacks/attack_object.h"

namespace Orvane {

// What every attack has, whatever it strikes with: a sound, a motion of the enemy and effects on its object, each at
// its own time. They go on side by side with the blow, and the action is over when all of them are:
//
//     return Together({PlayMotion(), PlayEffects(), After(StartSpawnTime, [=, this] { ... })});
class AttackAction : public EnemySkillAction {
public:
    void CallOff() { _endOfFight.OnNext(); }  // what is on its way doesn't come

protected:
    void SkillInitialize() override;

    static Stream<bool> Together(std::vector<Stream<Unit>> parts) { return WaitAll(std::move(parts)).To(true); }
    Stream<Unit> After(float seconds, Function<void()> act);
    Flow<Unit> PlayMotion(int priority = 1);
    Stream<Unit> PlayEffects();
    void ShowEffect(std::size_t index) const;

    virtual bool IsKnown() const { return KnownTime > 0 && TimesDone() > KnownAfter; }  // everybody can read him by now
    // When the ground tells of a blow, whose times are given from the same moment.
    float MarkAfter(float first, float strike) const;

    // A setting that names no other action is bound to this one itself.
    bool IsOther(const Ref<EnemySkillAction>& action) const { return action && action.Get() != this; }

    // Of so many ways that grow: each in its turn, then any of the later half.
    int NextWay(int all) const;

    const Orvane::LaneMovement& LaneMovement() const;  // an enemy off the lanes has failed
    // What the skill's row names below this object, or else the only one there.
    template<class T> Ref<T> FindSetting(const Models::EnemySkillData* skill) const
    {
        const auto named = FindNamed(skill);
        return named ? named->template Get<T>() : Self().template GetInChildren<T>();
    }
    // Resets the object when the enemy falls or is stunned.
    template<class T> void EndWithFight(T& object)
    {
        _endOfFight.Subscribe([&object](Unit) { object.ResetAttack(); }).AddTo(object.life);
    }

    std::string ActionName;
    SFXParam ActionSFXParam;
    float StartActionTime = 0;
    float AfterActionTime = 0;  // from the end of the motion to that of the action
    float StartEffectTime = 0;
    std::vector<Ref<Entity>> Effects;
    Ref<Entity> SpawnObject;  // what strikes
    // Who announces an attack himself, before the ground does, may be read: once he has done it so often, the ground
    // tells only so many seconds before the blow, unless the party is still unsettled. 0: always as the first time.
    int KnownAfter = 1;
    float KnownTime = 0;

private:
    Ref<Entity> FindNamed(const Models::EnemySkillData* skill) const;

    Subject<Unit> _endOfFight;
};

}
