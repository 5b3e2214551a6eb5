#pragma once

#include "game/combat/skill_effect.h"
#include "game/combat/status.h"

namespace Orvane {

// A skill that works from the start of the run on, except while its owner's passive skills are locked.
class PassiveSkill {
public:
    PassiveSkill(Status& status, const Models::SkillData& skill, const HitTrigger* hits = nullptr);

private:
    SkillEffect _skillEffect;
    Life life;
};

// A skill that works from the start of the run on.
class EffectiveSkillApplier {
public:
    EffectiveSkillApplier(Status& status, const Models::SkillData& skill, const HitTrigger* hits = nullptr);

private:
    SkillEffect _skillEffect;
    Life life;
};

}
