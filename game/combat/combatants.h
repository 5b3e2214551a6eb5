#pragma once

#include <vector>

#include "engine/rx/subject.h"
#include "game/combat/damage_event.h"
#include "game/combat/state_records.h"
#include "game/data/master_types.h"

namespace engine {
class Collider;
class Entity;
}

// Who fights, as the combat model sees them. Characters, parties and enemies are built on top of it and answer its
// questions here: `Character` is an ICharacter, `PlayerController` an IParty, `EnemyController` an IEnemy.
namespace Orvane {

class StateManager;
class TriggerCutinManager;

ENUM(CharacterMode, None = 0, Main = 1, Assist = 2)  // Character::Mode

ENUM(ActionType, None = 0, Dash = 1, Brake = 2, LaneChange = 3, Jump = 4, Knockback = 5, AutoAttack = 6,
     ActionSkill = 7)

ENUM(DirectionType, Right = 0, Left = 1)  // of a forced change of lane

// Who shares one state manager: a party, or an enemy alone.
class IStatusesManager {
public:
    virtual ~IStatusesManager() = default;
    virtual Orvane::StateManager& GetStateManager() const = 0;
    virtual const Property<Ref<Status>>& CurrentStatus() const = 0;   // the main character's, or the enemy's
    virtual const std::vector<Ref<Status>>& GetStatuses() const = 0;  // in the order of the party

    // What happens to one of them. Each tells all members; what they do then stands with the owner.
    virtual bool IsRemote() const = 0;           // another member decides
    virtual std::int32_t NetplayID() const = 0;  // the number of the shared object
    virtual void SyncDamage(const DamageEvent& event) = 0;
    virtual void AddState(const Status& status, const StateSerializeObject& record) = 0;
    virtual void RemoveState(const Status& status, const RemoveStateInfo& info) = 0;
    virtual void AdjustStateTime(const Status& status, const ChangeTimeInfo& info) = 0;
};

class IParty : public IStatusesManager {
public:
    virtual std::int32_t GetPlayerNum() const = 0;
    virtual bool IsInvincible() const = 0;
    virtual const Stream<ActionType>& OnAction() const = 0;
    virtual Ref<Orvane::TriggerCutinManager> GetTriggerCutinManager() const = 0;  // may be none

    virtual void AdjustActionSkillTime(float rate, int characterIndex) = 0;
    virtual void AdjustCharacterChangeTime(float rate, int characterIndex) = 0;
    virtual void ForceLaneMove(DirectionType direction) = 0;
    virtual void ForceChangeCharacter() = 0;
};

class ICharacter {
public:
    virtual ~ICharacter() = default;
    virtual IParty& GetParty() const = 0;
    virtual int GetIndex() const = 0;  // in the party
    virtual const Property<CharacterMode>& CurrentMode() const = 0;
    virtual std::int32_t GetATK() const = 0;
    virtual std::int32_t GetDEF() const = 0;
    virtual std::int32_t GetCharacterHP() const = 0;                    // its share of the party's
    virtual void HitSkill(const Ref<Collider>&, const Ref<Entity>&) {}  // one of its attacks has hit somebody
};

class IEnemy : public IStatusesManager {
public:
    virtual const Property<std::int32_t>& OnHpChanged() const = 0;
    virtual std::int32_t GetMaxHP() const = 0;
    virtual Models::Attributes GetAttribute() const = 0;
    virtual DamageSourceType GetDamageSourceType() const = 0;
    virtual bool IsHarmfulGimmick() const = 0;
    virtual bool IsUntouchable() const = 0;  // invincible, thrown back or dead
};

// A shield before a boss, on its object or below it.
class IWeaknessPoint {
public:
    virtual ~IWeaknessPoint() = default;
    virtual void ForceAddValue(float value) = 0;
};

}
