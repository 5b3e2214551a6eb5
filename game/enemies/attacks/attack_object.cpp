/*
 * Gives the attacks of enemies what they share: where they hang in the run, when they must vanish,
 * how heavy they are for the own party, and how they find the ground or fly. The weight is worked
 * out as one bit for each hero, which IsHeavy reads for the current hero and ShowWeight hands to
 * the warning areas.
 */
#include "game/enemies/attacks/attack_object.h"

#include <algorithm>

#include "engine/physics/body.h"
#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "game/combat/skill_effect_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/layer.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

namespace {

constexpr float Above = 10;    // from where ground is looked for,
constexpr float Below = 10;    // and how far down
constexpr float Foot = 0.01f;  // above the ground it rests
constexpr float Arrival = 0.1f;

// Bit i belongs to the hero at place i of AllCharacter: 5 means the first and the third. Without a
// party or a status of the attacker nothing is heavy.
std::uint32_t FindHeavyFor(const Models::SkillData& skill, const EnemyController& attacker)
{
    constexpr float much = 0.25f, most = 1.05f;  // of all life; of what is expected, since blows vary
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party || attacker.GetStatuses().empty()) return 0;
    const auto& run = RunCoordinator::Instance();
    const float left = static_cast<float>(run.Hp.Value()) / static_cast<float>(std::max(run.MaxHp.Value(), 1));
    std::uint32_t heavyFor = 0;
    for (std::uint32_t i = 0; const auto& hero : party->AllCharacter()) {
        const float cost = SkillEffectFactory::ExpectCost(skill, *attacker.GetStatuses().front(), hero->Status());
        // The limit is a quarter of all life, or what is left if that is less. With full life a
        // cost of 0.24 is heavy, as 0.252 exceeds 0.25; with a tenth left, 0.1 is.
        heavyFor |= (cost * most > std::min(much, left) ? 1u : 0u) << i++;
    }
    return heavyFor;
}

}

Entity& RootOfAttacks() { return RunCoordinator::Instance().ObjectRoot(); }

Stream<Unit> EndOfAttacks(EnemyController& attacker)
{
    const auto gone = attacker.Self().Destroyed();
    // For an ordinary enemy only the end of its object counts, not its defeat.
    if (!attacker.IsBoss()) return gone;
    const auto& events = RunCoordinator::Instance().Events;
    const auto felled =
        events.DefeatEnemyEvent.Filter([&attacker](const EnemyController* one) { return one == &attacker; });
    return Merge(gone, felled.ToUnit(), events.StartRushAttack.ToUnit());
}

bool IsHeavy(const Models::SkillData& skill, const EnemyController& attacker)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    // A negative index is taken as the first hero.
    return party && (FindHeavyFor(skill, attacker) >> std::max(party->CurrentCharacterIndex().Value(), 0) & 1) != 0;
}

void ShowWeight(const Entity& marks, const Models::SkillData& skill, const EnemyController& attacker)
{
    const auto heavyFor = FindHeavyFor(skill, attacker);
    for (const auto& mark : marks.GetAllInChildren<WarningArea>()) mark->HeavyFor = heavyFor;
}

std::optional<Physics::Hit> FindGround(const Collider& collider, const Vector3& at)
{
    // The cast begins 10 above the place, so a distance of 10 means ground at that very height.
    const auto hits = Physics::Instance().Cast(collider.PoseAt(at + Vector3::Up * Above), -Vector3::Up, Above + Below,
                                               LayerBit(Layer::Ground));
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

void FollowGround(Body& body, const Collider& collider)
{
    const Vector3 at = body.Place().WorldPosition();
    if (const auto ground = FindGround(collider, at)) {
        // A hit at 10.5 lies 0.5 below, so the body moves by 10 - 10.5 + 0.01 = -0.49.
        body.MoveTo(at + Vector3::Up * (Above - ground->distance + Foot));
    }
}

bool FlyTowards(Body& body, const Vector3& target, float speed)
{
    // The target keeps its place before the party, so the ground's own movement comes on top: at
    // speed 10, a step of 0.02 and a z of -0.1, the way is 0.3.
    const float way = speed * Time().delta - RunCoordinator::Instance().PaceMakerManager().Movement().z;
    body.MoveTo(MoveTowards(body.Place().WorldPosition(), target, way));
    return Distance(body.Place().WorldPosition(), target) < Arrival;
}

}
