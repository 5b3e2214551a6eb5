#pragma once

#include "game/enemies/actions/attack_action.h"
#include "game/enemies/attacks/line_attack_object.h"

namespace Orvane {

struct LineAttackParam : AttackTimes {  // times are those of each range
    std::vector<EnemyAttackRange> Ranges;
    float HitTime = 0;
};
void Write(net::Writer& writer, const LineAttackParam& param);
void Read(net::Reader& reader, LineAttackParam& param);

// Strikes cells of the field, at once or one after another. Without a setting of its own it aims at the parties. A
// setting with others below it grows: they come next, from one time to the next.
class LineAttackAction : public AttackAction {
public:
    ActionParam CreateParam(std::vector<EnemyAttackRange> ranges) const;
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override;
    const AttackTimes& Times() const { return Param; }  // of each range

protected:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    virtual void OnSent(LineAttackObject&, const EnemyAttackRange&) {}
    virtual Flow<Unit> PlayMotionOf(EnemyAttackRange range);

private:
    Flow<Unit> PlayMotions(std::vector<EnemyAttackRange> ranges);
    bool IsLeft(const EnemyAttackRange& range) const;

    std::vector<std::string> ActionNames;      // by the ranges' ActionIndex
    std::vector<std::string> LeftActionNames;  // instead, where he strikes the left half of the road
    std::string EndActionName;                 // if there is one, the others aren't waited for
    int EndPriority = -1;                      // of that; 1: no blow cuts it short
    Ref<Entity> HeavySign;                     // on himself, from the beginning on, if it will cost the party much
    LineAttackParam Param;
    bool _hasSwept = false;  // all lanes at once: who has only stepped aside until then is told early how to leap
};

struct LaserAttackParam : AttackTimes {
    std::vector<EnemyAttackRange> Ranges;
};
void Write(net::Writer& writer, const LaserAttackParam& param);
void Read(net::Reader& reader, LaserAttackParam& param);

// Goes over the field from one range to the next.
class LaserAttackAction : public AttackAction {
public:
    struct LaserActionName {
        std::string StartActionName, EndActionName;
    };
    ActionParam CreateParam(std::vector<EnemyAttackRange> ranges) const;
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override;

protected:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;

private:
    Flow<Unit> PlayStart(LaserActionName names);
    Flow<Unit> PlayEnd(LaserActionName names, Stream<Unit> gone);

    std::vector<LaserActionName> ActionNames;  // by the first range's ActionIndex
    LaserAttackParam Param;
};

}
