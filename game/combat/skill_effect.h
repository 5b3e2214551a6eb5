#pragma once

#include <memory>

#include "game/combat/hit_trigger.h"
#include "game/data/models/skill.h"

namespace Orvane {

class SkillEffectTrigger;

// A skill at work for one combatant. While it is active, each of its effects waits for its trigger:
//
//     SkillEffect(skill, Self(), &trigger).SetActive(true)
//
// An effect that this version doesn't know is logged and left out.
class SkillEffect {
public:
    // The invoker has the status. Without a hit trigger nothing is ever hit.
    SkillEffect(const Models::SkillData& skill, Entity& invoker, const HitTrigger* hits = nullptr);
    SkillEffect(SkillEffect&&) noexcept;
    SkillEffect& operator=(SkillEffect&&) noexcept;
    ~SkillEffect();  // what its conditions hold up stays

    void SetActive(bool active);  // each time anew: counts and chances begin again
    bool IsActive() const { return _isActive; }

private:
    std::vector<std::unique_ptr<SkillEffectTrigger>> _triggers;  // in the order of the effects
    bool _isActive = false;
};

}
