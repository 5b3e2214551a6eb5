#pragma once

#include <memory>
#include <vector>

#include "framework/app/behaviour.h"
#include "game/combat/hit_trigger.h"
#include "game/combat/skill_effect.h"
#include "game/sound/sfx_param.h"

namespace Orvane {

// Colliders through which an enemy's skills reach others: its own body, whatever it throws, and places on the ground.
// Whoever makes one arms it; the skills work while it is switched on, and end with it.
//
// Who is touched reports it: a party here its own leader, an enemy itself.
class SkillArea : public BrindleBehaviour {
public:
    // The invoker is the enemy. Its colliders are those that lie on this object and below it now.
    void Arm(const Models::SkillData& skill, Entity& invoker);
    void Disarm() { _weapons.clear(); }
    const Ref<Entity>& Invoker() const { return _invoker; }
    const std::string& SkillID() const { return _skill; }  // with which it was armed last

protected:
    void OnEnable() override { SetActive(true); }
    void OnDisable() override { SetActive(false); }

    // Whom a pause counts for: the whole party, so that nobody escapes by changing its leader.
    static Ref<Entity> Target(const Ref<Entity>& other);

    void Hit(const Ref<Collider>& collider, const Ref<Entity>& other);
    void Exit(const Ref<Collider>& collider);
    void ExitForced();

    class Pauses {  // who isn't hit again for a while
    public:
        bool Begin(const Ref<Entity>& target, float seconds);  // false: he rests still

    private:
        struct Pause {
            Ref<Entity> target;
            double end;
        };
        std::vector<Pause> _all;
    };

private:
    struct Weapon {
        HitTrigger hits;
        SkillEffect effect;
        Weapon(std::vector<Ref<Collider>> colliders, const Models::SkillData& skill, Entity& invoker)
            : hits(std::move(colliders)), effect(skill, invoker, &hits)
        {
        }
    };
    void SetActive(bool active);

    std::vector<std::unique_ptr<Weapon>> _weapons;
    std::string _skill;
    Ref<Entity> _invoker;
};

}
