#pragma once

#include <optional>

#include "engine/physics/physics.h"
#include "framework/assets/template_factory.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/skill_area.h"

// What enemies send, drop and lay. Every member makes his own, and each hurts only his own party.
namespace Orvane {

Entity& RootOfAttacks();  // in this run

// The attacker is gone. Of a boss nothing stays once he has given in or all rush at him: one looks at him then.
Stream<Unit> EndOfAttacks(EnemyController& attacker);

// What will cost the own party much: for its hero who runs now.
bool IsHeavy(const Models::SkillData& skill, const EnemyController& attacker);
// Red ground shows it if this will cost the own party much.
void ShowWeight(const Entity& marks, const Models::SkillData& skill, const EnemyController& attacker);

// A copy of a template, armed with the attacker's skill, and gone when he is. It keeps its place before the party; what
// lies on the ground is then given to the stage, and passes by with it.
template<class T> T& SpawnAttack(const Ref<Entity>& original, const Models::SkillData& skill, EnemyController& attacker)
{
    T& made = *TemplateFactory::Clone<T>(*original, {.parent = &RootOfAttacks()});
    made.Arm(skill, attacker.Self());
    ShowWeight(made.Self(), skill, attacker);
    EndOfAttacks(attacker).Subscribe([&made](Unit) { made.Destroy(); }).AddTo(made.life);
    return made;
}

// What the collider would land on if it were let fall from above there; nothing over a gap.
std::optional<Physics::Hit> FindGround(const Collider& collider, const Vector3& at);
void FollowGround(Body& body, const Collider& collider);  // over a gap it stays as high as it is

// A physics step through the air, at a speed over the ground, which itself comes towards the party. True: it is there.
bool FlyTowards(Body& body, const Vector3& target, float speed);

}
