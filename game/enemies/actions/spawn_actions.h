#pragma once

#include "game/enemies/actions/attack_action.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/attacks/tracking_debuff_object.h"
#include "game/enemies/ranges/range_settings.h"

// Attacks that leave something on the ground or in the air.
namespace Orvane {

class EnemyBuffable;
class InstallationAttackTrap;

// Hurts for a while where its SpawnObject lies, which is a part of the enemy.
class SpawnAttackAction final : public AttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override
    {
        return [this] { return ActionParam::Of(Param); };
    }

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;

    float StartSpawnTime = 0;
    SpawnAttackObject::SpawnAttackParam Param;
};

// Lays traps on the lanes while the enemy walks on: one at each of the distances from where it began. Its settings are
// named by skills; who uses none of those lays them as any of them says.
class MountingAttackAction final : public AttackAction {
public:
    struct SyncParam {
        float StartPosition = 0;
        std::int16_t ParamIndex = -1;  // of the setting; -1: the action's own distances
    };
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override;

private:
    struct Round {  // what is left to be laid of one use
        float start = 0;
        std::vector<float> lanes[4];
        Models::SkillData skill;
    };
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    void OnPhysicsStep() override;
    void Lay(Round& round);

    float HitTime = 0;         // seconds for which a trap lies there
    float OffsetPosition = 0;  // it is laid that far before the enemy
    MountingAttackPointParam Intervals;
    std::vector<Ref<MountingAttackPointParamProvider>> ParamProviders;

    std::vector<Round> _rounds;
};

// Releases a mist that follows one of the parties.
class SpawnBlackMistAction final : public AttackAction {
public:
    struct TrackingEffectParam : TrackingDebuffObject::Times {
        std::int16_t RandomLineIndex = 1;
        std::int16_t RandomLaneIndex = 0;
        std::int32_t TrackingPlayerIndex = 0;
    };
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;

    Ref<Entity> SpawnPoint;  // from where the mist drifts over; else it comes out of the ground
    TrackingEffectParam Param;
};

// Shows something before the party. It hurts nobody.
class SpawnEffectAction : public AttackAction {
public:
    struct SpawnEffectParam {
        float ObjectTime = 0;   // seconds for which it goes on
        float SpawnOffset = 0;  // ahead of the first place that the party can reach
    };
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override
    {
        return [this] { return ActionParam::Of(Param); };
    }

protected:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    virtual void OnEffect() {}  // as its own effects begin

    SpawnEffectParam Param;

private:
    float StartSpawnTime = 0;
};

// And lets it snow on the own party meanwhile.
class SpawnBlizzardEffectAction final : public SpawnEffectAction {
private:
    void OnEffect() override;

    float SnowLevelUpTime = 0;
    int SnowLevelUpAmount = 0;
};

// Strengthens the enemies around this one as long as it lasts.
class BuffAction final : public AttackAction {
public:
    struct BuffParam {
        float StartActionTime = 0;
    };
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override
    {
        return [this] { return ActionParam::Of(Param); };
    }
    void PostAction() override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;

    float EffectTime = 0;      // from the effects to the earliest end
    float BuffActiveTime = 0;  // when the area appears
    BuffParam Param;
    Ref<EnemyBuffable> _buffObject;
};

}
