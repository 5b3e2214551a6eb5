#pragma once

#include "framework/app/behaviour.h"
#include "game/enemies/ai/action_param.h"
#include "game/enemies/boss_voice.h"
#include "game/sound/sfx_param.h"

namespace Orvane {

namespace Models {
struct EnemySkillData;
struct SkillData;
}
class CustomizableBehaviour;
class EnemyController;
class MotionControllerBase;

// Something that an enemy does before everybody's eyes: an attack, a move, a change of its state. It stands on an
// object below the enemy, whose behaviour starts it on all members in one order with the same parameter.
class EnemyAction : public BrindleBehaviour {
public:
    virtual void Initialize(CustomizableBehaviour& parent);
    virtual void PreAction(const ActionParam&) {}  // where it is called, and only there
    // True when it is done, false if it has failed; so has one that ends without a value.
    virtual Stream<bool> Action(const ActionParam& param) = 0;
    virtual void PostAction() {}  // however it ended

protected:
    CustomizableBehaviour& Parent() const;
    EnemyController& Enemy() const;
    Ref<MotionControllerBase> View() const;
    void PlayAttackSFX(const SFXParam& param) { PlaySFX(param, life); }
    Stream<Unit> PlayAndWait(const std::string& motion, int priority) const;  // until it is over; or refused

private:
    Ref<CustomizableBehaviour> _parent;
};

// One that performs a skill of the enemy's master data. Several skills may share it.
class EnemySkillAction : public EnemyAction {
public:
    void Initialize(CustomizableBehaviour& parent) final;
    Stream<bool> Action(const ActionParam& param) final;
    // A skill of the enemy chooses what it aims at; without one it is the action's own.
    virtual ParamCreator CreateParamCreator(const Models::EnemySkillData*) { return {}; }

protected:
    virtual Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) = 0;
    virtual void SkillInitialize() {}
    int TimesDone() const { return _timesDone; }  // in this fight, the running one included

    int SkillNumber = 0;
    BossVoice SkillVoice;
    float WarnTime = 0;  // seconds in which its posture tells what is coming

private:
    int _timesDone = 0;
};

}
