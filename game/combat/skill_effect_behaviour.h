#pragma once

#include "engine/object/entity.h"
#include "game/combat/combatants.h"
#include "game/data/models/skill.h"

namespace Orvane {

// What one effect of a skill does to its targets, and how it is taken away again.
struct SkillEffectBehaviour {
    Ref<Status> Owner;
    std::int32_t SkillID = 0;
    Orvane::SkillType SkillType = Orvane::SkillType::None;
    Orvane::TargetType TargetType = Orvane::TargetType::None;
    Orvane::ShowIconType ShowIconType = Orvane::ShowIconType::None;
    Function<void(Entity& target, bool isPermanent)> Apply;  // a target that it doesn't fit is left alone
    Function<void(Entity& target)> Disapply;                 // none: what is done is done

    using Targets = std::vector<Ref<Entity>>;
    Targets FindTargets(const Ref<Entity>& triggered) const;
    void ApplyTo(const Targets& targets, bool isPermanent) const;  // and announces the skill if it is to be
    void DisapplyFrom(const Targets& targets) const;
};

namespace SkillEffectFactory {

// Throws a FormatException for an effect that this version doesn't know or whose values are damaged.
SkillEffectBehaviour CreateBehaviour(const Models::SkillData& skill, std::size_t index, Entity& invoker);

// What its blows will about cost the defender, as a share of all his life.
float ExpectCost(const Models::SkillData& skill, const Status& attacker, const Status& defender);

std::int32_t ConvertSkillId(std::string_view text);  // the number behind SKL or ESK; 0 if there is none
DamageSourceType ConvertDamageType(std::int32_t code);

}

}
