#pragma once

#include <deque>
#include <optional>

#include "game/enemies/actions/attack_action.h"
#include "game/enemies/ranges/enemy_attack_range.h"

// Attacks with something that flies.
namespace Orvane {

class StayAndGoAttackObject;

struct ShotAttackParam {
    float Speed = 0;  // units a second; of an arc, the seconds that it takes
    float StartActionTime = 0;
    float PreActionTime = 0;  // from the motion to the shot
};
void Write(net::Writer& writer, const ShotAttackParam& param);
void Read(net::Reader& reader, ShotAttackParam& param);

// One shot from the enemy's SpawnPoint.
class ShotActionBase : public AttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override
    {
        return [this] { return ActionParam::Of(Param); };
    }

protected:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) final;
    virtual void Shoot(const Vector3& from, float speed, const Models::SkillData& skill) = 0;

private:
    Ref<Entity> SpawnPoint;
    ShotAttackParam Param;
};

// Straight to its TargetPoint.
class ShotAttackAction final : public ShotActionBase {
private:
    void Shoot(const Vector3& from, float speed, const Models::SkillData& skill) override;
    Ref<Entity> TargetPoint;
};

// In an arc to the ground before it.
class ParabolaShotAttackAction final : public ShotActionBase {
private:
    void Shoot(const Vector3& from, float speed, const Models::SkillData& skill) override;
};

// Makes a volley that waits before the enemy until a LaunchAttackAction sends it off. A range's line says how high each
// of them flies.
class ReloadAttackAction final : public AttackAction {
public:
    struct AttackActionParam {
        std::vector<EnemyAttackRange> Ranges;
        float Speed = 0;
    };
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override;

    Stream<Unit> Launch();  // the oldest volley; a unit when the last of it has left, or at once if there is none
    void Reset();           // takes back all that waits
    int Lean() const;       // it does if that is a row, to where it begins: -1 to the left, 1 to the right

protected:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    void OnDestroy() override { Reset(); }

private:
    void Load(const AttackActionParam& param, const Models::SkillData& skill);
    void ShowFirst() const;
    void CloseGap(const AttackActionParam& param);
    bool HasHop(const std::vector<EnemyAttackRange>& ranges, int time) const;
    std::optional<int> Gap(const std::vector<EnemyAttackRange>& ranges) const;
    void FindParty(std::vector<EnemyAttackRange>& ranges) const;
    void Mirror(std::vector<EnemyAttackRange>& ranges) const;

    float ReloadTime = 0;
    float HopTime = 0;        // until the first of a row hops, or one into the only gap, every other time; 0: none does
    bool FindsParty = false;  // a gap is never where the party stands already
    bool IsEitherWay = false;  // in some fights a row that is meant to begin on the left does so on the right
    float SpawnPosition = 0;   // where they wait, ahead of the enemy
    float TargetOffset = -5;   // where they fly, from the last place that the party can reach
    float HeightUnit = 2.5f;

    std::deque<std::vector<Ref<StayAndGoAttackObject>>> _loadedObjects;
    std::optional<bool> _isOtherWay;  // once it is drawn
};
void Write(net::Writer& writer, const ReloadAttackAction::AttackActionParam& param);
void Read(net::Reader& reader, ReloadAttackAction::AttackActionParam& param);

class LaunchAttackAction final : public AttackAction {
protected:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;

private:
    float LaunchTime = 0;
    std::string LeftActionName, RightActionName;  // if a row begins there; else ActionName
    Ref<Orvane::ReloadAttackAction> ReloadAttackAction;
};

}
