/*
 * Decides whom an effect reaches and carries it to them. FindTargets turns the target kind into a
 * list of entities, taken from the battlefield at that moment or from whoever set off the trigger.
 * ApplyTo and DisapplyFrom then run the stored functions on such a list. The caller keeps the list
 * if the effect is to be undone, since a later search could find other people.
 */
#include "game/combat/skill_effect_behaviour.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "game/combat/battlefield.h"
#include "game/combat/status.h"
#include "game/combat/trigger_cutin_manager.h"

namespace Orvane {

namespace {

using Targets = SkillEffectBehaviour::Targets;

void AddAll(const IStatusesManager& group, Targets& targets)
{
    for (const auto& status : group.GetStatuses()) targets.push_back(&status->Self());
}

// Each party's main character, or all of its characters.
Targets OfParties(const Entity& invoker, bool isMainOnly, bool isOthersOnly)
{
    Targets targets;
    for (const auto& party : Own<Battlefield>().Parties) {
        if (!party) continue;
        const auto own =
            std::ranges::any_of(party->GetStatuses(), [&](const auto& status) { return &status->Self() == &invoker; });
        if (!isMainOnly) {
            // One's own party is skipped whole, so the invoker's companions are left out with him.
            if (!isOthersOnly || !own) AddAll(*party, targets);
            continue;
        }
        const auto main = party->CurrentStatus().Value();
        if (main && (!isOthersOnly || &main->Self() != &invoker)) targets.push_back(&main->Self());
    }
    return targets;
}

Targets OfMyParty(bool isMainOnly)
{
    Targets targets;
    // The battlefield's own party, whoever the invoker is.
    const auto& party = Own<Battlefield>().MyParty;
    if (!party) return targets;
    if (!isMainOnly) {
        AddAll(*party, targets);
    } else if (const auto main = party->CurrentStatus().Value()) {
        targets.push_back(&main->Self());
    }
    return targets;
}

// Who has fallen stays for a moment, and is no target any more.
Targets OfEnemies()
{
    Targets targets;
    for (const auto& enemy : Own<Battlefield>().Enemies) {
        if (enemy && enemy->GetHP().Value() > 0) targets.push_back(&enemy->Self());
    }
    return targets;
}

Targets WithCompanions(const Ref<Entity>& triggered)
{
    Targets targets;
    if (const auto group = triggered->GetInParent<IStatusesManager>()) AddAll(*group, targets);
    return targets;
}

}

Targets SkillEffectBehaviour::FindTargets(const Ref<Entity>& triggered) const
{
    if (!Owner) return {};
    const auto& invoker = Owner->Self();
    switch (TargetType) {
        case TargetType::Myself:
            return {&Owner->Self()};
        // Both kinds find the same targets. They differ in the range of a state: RangeOf gives
        // Member for the first and Party for the second.
        case TargetType::AllPlayerMain:
        case TargetType::AllParty:
            return OfParties(invoker, true, false);
        case TargetType::OtherPlayerMain:
        case TargetType::OtherParty:
            return OfParties(invoker, true, true);
        case TargetType::MyPartyMembers:
            return OfMyParty(false);
        case TargetType::OtherPartyMembers:
            return OfParties(invoker, false, true);
        case TargetType::AllPartyMembers:
            return OfParties(invoker, false, false);
        case TargetType::Enemy:
            return OfEnemies();
        case TargetType::MyParty:
            return OfMyParty(true);
        case TargetType::Triggered:
        case TargetType::TriggeredParty:
            return {triggered};
        case TargetType::TriggeredPartyMembers:
            // WithCompanions dereferences the entity, so null is caught here. The list from the
            // case above may hold null, which ApplyTo skips.
            return triggered ? WithCompanions(triggered) : Targets();
        default:
            return {};
    }
}

void SkillEffectBehaviour::ApplyTo(const Targets& targets, bool isPermanent) const
{
    if (!Owner) return;
    // Announced before the targets are looked at, so an empty list announces the skill too.
    if (ShowIconType == ShowIconType::OnTrigger) {
        const auto& party = Own<Battlefield>().MyParty;
        const auto manager = party ? party->GetTriggerCutinManager() : Ref<TriggerCutinManager>();
        if (manager) manager->Register({SkillID, SkillType, Owner->GetCharacterIndex(), ShowIconType});
    }
    for (const auto& target : targets) {
        // The owner is checked again each time, since applying to one target may leave him gone
        // before the next.
        if (target && Owner) Apply(*target, isPermanent);
    }
}

void SkillEffectBehaviour::DisapplyFrom(const Targets& targets) const
{
    // The owner isn't needed here, so an effect can be taken away after he is gone.
    for (const auto& target : targets) {
        if (target && Disapply) Disapply(*target);
    }
}

}
