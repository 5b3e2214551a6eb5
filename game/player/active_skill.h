#pragma once

#include <optional>

#include "framework/app/behaviour.h"
#include "game/combat/skill_effect.h"

namespace engine {
class Timeline;
}

namespace Orvane {

class Character;
class ProjectileAttack;

// How a character's action skill is staged: a timeline on its object, and a collider that hits with the skill's own
// effects.
class ActiveSkillBase : public BrindleBehaviour {
public:
    void Initialize(Character& owner, Models::SkillDataPtr master);
    Flow<Unit> Play();  // until the timeline has stopped; who lets go of it stops the timeline
    const Ref<engine::Timeline>& Timeline() const { return _timeline; }
    bool ReachesSomebody() const;  // if it began now

protected:
    virtual void SetUp();  // before each play
    virtual const Ref<Entity>& SkillCollider() const = 0;
    Character& Owner() const;
    bool IsOwn() const;                     // copies show the skill, and hit nobody
    float Aside() const { return _aside; }  // of the party, where it strikes

private:
    bool HasOneLane() const;
    float FindLane() const;

    Ref<engine::Timeline> _timeline;
    Ref<Character> _owner;
    Models::SkillDataPtr _master;
    std::optional<HitTrigger> _trigger;
    std::optional<SkillEffect> _skillEffect;
    float _aside = 0;
};

// The timeline opens the collider around the character.
class ExplosionSkill : public ActiveSkillBase {
protected:
    void SetUp() override;
    const Ref<Entity>& SkillCollider() const override { return ColliderObject; }

private:
    Ref<Entity> ColliderObject;
    float _length = 0;  // of its space before a boss
};

// The timeline lets a projectile fly along the lane.
class ShootSkill : public ActiveSkillBase {
public:
    void Shoot();  // called by the timeline

protected:
    void SetUp() override;
    const Ref<Entity>& SkillCollider() const override;

private:
    Ref<ProjectileAttack> Attack;
    float Offset = 1;  // ahead of the party, where it appears
};

}
