/*
 * Turns a skill's table rows into triggers and starts or stops them together. The constructor
 * pairs each effect with the trigger at the same index, and SetActive then drives the whole list.
 */
#include "game/combat/skill_effect.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/combat/skill_effect_trigger.h"

namespace Orvane {

SkillEffect::SkillEffect(const Models::SkillData& skill, Entity& invoker, const HitTrigger* hits)
{
    for (std::size_t i = 0; i < skill.SkillEffects.size(); ++i) {
        try {
            // Thrown inside the try, so just this effect is lost.
            if (i >= skill.Trigger.size()) throw FormatException("it has no trigger");
            _triggers.push_back(std::make_unique<SkillEffectTrigger>(
                SkillEffectFactory::CreateBehaviour(skill, i, invoker), skill.Trigger[i], hits));
        } catch (const Exception& error) {
            LogOnce(LogLevel::Warning, Format("Effect {0} of skill {1} is left out: {2}", i + 1, skill.SkillID,
                                              std::string_view(error.what())));
        }
    }
}

SkillEffect::SkillEffect(SkillEffect&&) noexcept = default;
SkillEffect& SkillEffect::operator=(SkillEffect&&) noexcept = default;
SkillEffect::~SkillEffect() = default;

void SkillEffect::SetActive(bool active)
{
    // A repeated call with the same value must not start the triggers twice.
    if (std::exchange(_isActive, active) == active) return;
    for (const auto& trigger : _triggers) active ? trigger->Start() : trigger->Stop();
}

}
