#pragma once

#include "game/enemies/actions/attack_action.h"
#include "game/enemies/ranges/range_settings.h"

namespace Orvane {

class WarningArea;

struct LaneAttackParam {
    std::vector<OffsetAndDelay> OffsetAndDelays;  // the lanes
    std::int16_t LaneWidth = 1;                   // how many each of them strikes
    float Speed = 0;                              // of what comes along them
    float StartAoETime = 0;                       // below 0 nobody is warned
    float StartActionTime = 0;
    float PreActionTime = 0;  // from the motion to the blow
};
void Write(net::Writer& writer, const LaneAttackParam& param);
void Read(net::Reader& reader, LaneAttackParam& param);

// Strikes whole lanes, from ahead of the enemy to behind the party: first they turn red, then something comes along.
class LaneAttackAction : public AttackAction {
public:
    ActionParam CreateParam(std::vector<OffsetAndDelay> lanes) const;
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override;
    // For an action that has a blow in it: strikes these of players' lanes, with the enemy's skill that names this one.
    // They are red for so many seconds longer.
    Stream<bool> StrikeLanes(const std::vector<int>& lanes, float longer = 0);

protected:
    struct Strip {
        OffsetAndDelay lane;
        Vector3 front, rear;
    };
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    virtual void Strike(const Strip& strip, const LaneAttackParam& param, const Models::SkillData& skill) = 0;
    virtual void ShowEffectOf(std::size_t place, int laneOffset) const;
    // So long the ground still keeps a lane to itself when it could tell.
    virtual float KeepsBack(const OffsetAndDelay&, float) const { return 0; }

private:
    std::optional<Strip> FindStrip(const OffsetAndDelay& lane, int width) const;
    Scoped MakeMark(const Strip& strip, int width, Ref<WarningArea>& mark) const;
    Flow<Unit> WarnAndStrike(Strip strip, LaneAttackParam param, Models::SkillData skill);
    Flow<Unit> PlayMotions(float after, float rest);

    float ActionAfterWaitTime = 0;
    float KnownHaste = 0;       // seconds that he saves before the blow when everybody can read him
    std::string EndActionName;  // if there is one, the first isn't waited for
    float SpawnPosition = 0;    // where the lanes begin, ahead of the enemy
    float TargetOffset = -5;    // where they end, from the last place that the party can reach
    std::string Sign;           // a picture on the red ground: what it does besides hurting
    LaneAttackParam Param;
};

// Something flies along.
class SimpleLaneAttackAction : public LaneAttackAction {
protected:
    void Strike(const Strip& strip, const LaneAttackParam& param, const Models::SkillData& skill) override;
};

// Each lane has an effect of its own: those two and one to the left, then to the right.
class LaserImpactAttackAction final : public SimpleLaneAttackAction {
private:
    void ShowEffectOf(std::size_t place, int laneOffset) const override;
};

// Something grows along the lane and stays.
class StayLaneAttackAction : public LaneAttackAction {
protected:
    void Strike(const Strip& strip, const LaneAttackParam& param, const Models::SkillData& skill) override;
    virtual float StaysLonger(const OffsetAndDelay&) const { return 0; }  // seconds
    virtual const Ref<Entity>& ObjectOn(const OffsetAndDelay&) const { return SpawnObject; }

private:
    float LaunchTime = 0;  // in which it grows
    float LifeTime = 0;
};

// Some of them go wrong: what comes along there looks it, too.
class RandomLaserAttackAction final : public StayLaneAttackAction {
private:
    const Ref<Entity>& ObjectOn(const OffsetAndDelay& lane) const override
    {
        return lane.DisableHit ? DummySpawnObject : SpawnObject;
    }

    Ref<Entity> DummySpawnObject;
};

}
