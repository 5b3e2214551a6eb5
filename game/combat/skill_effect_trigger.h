#pragma once

#include "game/combat/hit_trigger.h"
#include "game/combat/skill_effect_behaviour.h"

namespace Orvane {

enum class RoleType : std::int32_t { Main = 0, Assist = 1, All = 2 };

// When one effect of a skill takes place, and on whom. There are two families:
//
// - When: something happens, and the effect is applied once.
// - Until: while a condition holds, the effect does too. If the trigger is stopped meanwhile, the effect stays.
//
// On copies of other members' combatants most of them rest: their owner's device applies the effect and tells all.
class SkillEffectTrigger {
public:
    // Throws a FormatException for a kind that this version doesn't know or whose values are damaged.
    SkillEffectTrigger(SkillEffectBehaviour behaviour, const Models::SkillData::TriggerParameter& parameter,
                       const HitTrigger* hits);

    void Start() { _begin(_life); }
    void Stop() { _life.Clear(); }

private:
    Function<void(Life& life)> _begin;
    Life _life;
};

}
