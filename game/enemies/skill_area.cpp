/*
 * Lets an enemy's skills strike through colliders. Arm adds a weapon, a hit trigger with its
 * effect; contacts pass to every weapon, and enabling or disabling the area switches all effects.
 * Pauses remembers by game time who was hit.
 */
#include "game/enemies/skill_area.h"

#include <algorithm>

#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "game/combat/combatants.h"

namespace Orvane {

void SkillArea::Arm(const Models::SkillData& skill, Entity& invoker)
{
    _invoker = &invoker;
    _skill = skill.SkillID;
    _weapons.push_back(std::make_unique<Weapon>(Self().GetAllInChildren<Collider>(), skill, invoker));
    // An area that is already enabled gets no OnEnable for this weapon, so it takes the current
    // state here.
    _weapons.back()->effect.SetActive(IsActiveAndEnabled());
}

void SkillArea::SetActive(bool active)
{
    for (const auto& weapon : _weapons) weapon->effect.SetActive(active);
}

Ref<Entity> SkillArea::Target(const Ref<Entity>& other)
{
    const auto hero = other->Get<ICharacter>();
    const auto* party = hero ? dynamic_cast<const Component*>(&hero->GetParty()) : nullptr;
    return party ? Ref<Entity>(&party->Self()) : other;
}

// What is hit may end this area, or arm it anew.
void SkillArea::Hit(const Ref<Collider>& collider, const Ref<Entity>& other)
{
    const Ref<SkillArea> self(this);
    // Both conditions are read anew after each hit, and an index stays usable if the list grows.
    for (std::size_t i = 0; self && i < _weapons.size(); ++i) _weapons[i]->hits.OnHit(collider, other);
}

void SkillArea::Exit(const Ref<Collider>& collider)
{
    for (const auto& weapon : _weapons) weapon->hits.OnExit(collider);
}

void SkillArea::ExitForced()
{
    for (const auto& weapon : _weapons) weapon->hits.OnExitForced();
}

bool SkillArea::Pauses::Begin(const Ref<Entity>& target, float seconds)
{
    const double now = Time().game;
    std::erase_if(_all, [now](const Pause& pause) { return pause.end <= now; });
    if (std::ranges::find(_all, target, &Pause::target) != _all.end()) return false;
    // Without a length nothing is noted, and the target can be hit again at once.
    if (seconds > 0) _all.push_back({target, now + seconds});
    return true;
}

}
