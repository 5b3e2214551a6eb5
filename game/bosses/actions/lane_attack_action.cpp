/*
 * Turns a list of lanes into timed warnings and blows. The lanes are chosen when the parameter is
 * created and travel in its bytes; SkillAction reads them back, settles the times and starts the
 * motions, the effects and one WarnAndStrike for each lane that the course has. These run side by
 * side and are joined into one stream. What finally comes along a lane is left to Strike in the
 * derived classes, which either send something through or let a beam stay.
 */
#include "game/bosses/actions/lane_attack_action.h"

#include <algorithm>

#include "engine/object/template.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/data/models/enemy.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/attacks/marked_attack.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(LaneAttackParam, OffsetAndDelays, LaneWidth, Speed, StartAoETime, StartActionTime, PreActionTime)
FIELDS(LaneAttackAction, BASE(AttackAction), ActionAfterWaitTime, KnownHaste, EndActionName, SpawnPosition,
       TargetOffset, Sign, Param)
FIELDS(SimpleLaneAttackAction, BASE(LaneAttackAction))
FIELDS(LaserImpactAttackAction, BASE(SimpleLaneAttackAction))
FIELDS(StayLaneAttackAction, BASE(LaneAttackAction), LaunchTime, LifeTime)
FIELDS(RandomLaserAttackAction, BASE(StayLaneAttackAction), DummySpawnObject)

void Write(net::Writer& writer, const LaneAttackParam& param)
{
    WriteAll(writer, param.OffsetAndDelays);
    writer.Int16(param.LaneWidth);
    // Read takes these back in the same order, and nothing in the bytes names them. Whoever adds
    // or moves one here must do so there too.
    for (const float number : {param.Speed, param.StartAoETime, param.StartActionTime, param.PreActionTime}) {
        writer.Float(number);
    }
}

void Read(net::Reader& reader, LaneAttackParam& param)
{
    ReadAll(reader, param.OffsetAndDelays);
    param.LaneWidth = reader.Int16();
    for (auto* number : {&param.Speed, &param.StartAoETime, &param.StartActionTime, &param.PreActionTime}) {
        *number = net::ReadSound(reader);
    }
}

ActionParam LaneAttackAction::CreateParam(std::vector<OffsetAndDelay> lanes) const
{
    // A copy, so that the lanes of one attack don't stay behind in the settings.
    auto param = Param;
    param.OffsetAndDelays = std::move(lanes);
    return ActionParam::Of(param);
}

ParamCreator LaneAttackAction::CreateParamCreator(const Models::EnemySkillData* skill)
{
    // The setting is looked up once, but asked for lanes anew at each use. Without one there is a
    // single default lane.
    return [this, setting = FindSetting<LaneAttackRangeSettingProvider>(skill)] {
        return CreateParam(setting ? setting->Create(LaneMovement()) : std::vector<OffsetAndDelay>{{}});
    };
}

// Beside the course nobody stands.
Stream<bool> LaneAttackAction::StrikeLanes(const std::vector<int>& lanes, float longer)
{
    auto param = Param;
    for (const int lane : lanes) {
        if (const auto offset = LaneOffsetTo(lane, LaneMovement()))
            param.OffsetAndDelays.push_back({.LaneOffset = *offset});
    }
    // This puts off the blow, while the motion still begins at StartActionTime.
    param.PreActionTime += longer;
    return Perform(*this, ActionParam::Of(param));
}

Stream<bool> LaneAttackAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    auto param = bytes.Read<LaneAttackParam>();
    // Capped, so that the time before the blow can't fall below zero: with a KnownHaste of 1 and
    // 0.6 seconds to go he saves 0.6.
    const float haste = IsKnown() ? std::min(KnownHaste, param.PreActionTime) : 0;
    param.PreActionTime -= haste;
    // A negative time is left as it is, because WarnAndStrike takes it to mean no warning. The
    // haste has to be off already, since the mark is fitted into the time up to the blow.
    if (param.StartAoETime >= 0) {
        param.StartAoETime = MarkAfter(param.StartAoETime, param.StartActionTime + param.PreActionTime);
    }
    PlayAttackSFX(ActionSFXParam);
    std::vector<Stream<Unit>> parts{PlayMotions(param.StartActionTime, ActionAfterWaitTime - haste)};
    for (std::size_t i = 0; i < param.OffsetAndDelays.size(); ++i) {
        const auto lane = param.OffsetAndDelays[i];
        parts.push_back(After(StartEffectTime + lane.LaneDelay, [=, this] { ShowEffectOf(i, lane.LaneOffset); }));
        // A lane without a strip is neither marked nor struck, but its effect above is still
        // shown.
        if (const auto strip = FindStrip(lane, param.LaneWidth)) parts.push_back(WarnAndStrike(*strip, param, skill));
    }
    return Together(std::move(parts));
}

// None where the course has no such lanes.
std::optional<LaneAttackAction::Strip> LaneAttackAction::FindStrip(const OffsetAndDelay& lane, int width) const
{
    const auto& run = RunCoordinator::Instance();
    const auto& own = LaneMovement();
    const int first = LaneIndex(own) + lane.LaneOffset;
    // Both ends are needed: the front goes by the enemy's position, the rear by how far back the
    // party can get.
    const auto front = MiddleOf(own.Position() + SpawnPosition, first, width);
    const auto rear = MiddleOf(run.BasePosition() - run.MoveLimitBackward() + TargetOffset, first, width);
    return front && rear ? std::optional(Strip{lane, *front, *rear}) : std::nullopt;
}

Flow<Unit> LaneAttackAction::WarnAndStrike(Strip strip, LaneAttackParam param, Models::SkillData skill)
{
    Ref<WarningArea> mark;
    const auto end = MakeMark(strip, param.LaneWidth, mark);
    if (mark) ShowWeight(mark->Self(), skill, Enemy());
    // A lane that doesn't hit gets no red ground, yet it waits just as long and something still
    // comes along, with empty skill data.
    const bool warns = param.StartAoETime >= 0 && !strip.lane.DisableHit;
    const float warn = warns ? param.StartAoETime : 0;
    co_await Timer(warn + strip.lane.LaneDelay);
    // What is left after the warning's start. With a warning at 1, a motion at 0.5, 2 seconds from
    // there to the blow and a lane delay of 0.3, the mark shows at 1.3 and the blow falls at 2.8.
    const float left = param.StartActionTime + param.PreActionTime - warn,
                late = warns ? KeepsBack(strip.lane, left) : 0;
    if (late > 0) co_await Timer(late);
    if (mark && warns) mark->Self().SetActive(true);
    // What the mark was kept back is taken off here, so a late mark shortens the warning and
    // doesn't move the blow.
    co_await Timer(left - late);
    Strike(strip, param, strip.lane.DisableHit ? Models::SkillData() : skill);
}

// The mark ends with the blow, and also if it doesn't come to that.
Scoped LaneAttackAction::MakeMark(const Strip& strip, int width, Ref<WarningArea>& mark) const
{
    auto& made = Instantiate("Templates/InGame/Boss/AoE", &RunCoordinator::Instance().ObjectRoot());
    mark = made.Get<WarningArea>();
    // Centred between both ends: from 20 in front to -10 in the rear it lies at 5 and is 30 deep.
    Mark(*mark, {(strip.front + strip.rear) / 2, LaneWidth * static_cast<float>(width), strip.front.z - strip.rear.z});
    const auto sign = made.Find("Sign");
    if (sign && !Sign.empty()) {
        sign->Get<WorldSprite>()->Picture = Sign;
        sign->SetActive(true);
    }
    return Scoped(Subscription::Of([object = Ref<Entity>(&made)] {
        // The object may be gone before its mark is given up.
        if (object) object->Destroy();
    }));
}

Flow<Unit> LaneAttackAction::PlayMotions(float after, float rest)
{
    co_await Timer(after);
    const auto motion = PlayAndWait(ActionName, 1);
    // Without an end motion the rest counts from the end of the first one, otherwise from its
    // start.
    if (EndActionName.empty()) co_await motion;
    co_await Timer(rest);
    co_await PlayAndWait(EndActionName, -1);
}

void LaneAttackAction::ShowEffectOf(std::size_t place, int) const
{
    // The first lane shows all effects for the whole attack, so more lanes don't repeat them.
    for (std::size_t i = 0; place == 0 && i < Effects.size(); ++i) ShowEffect(i);
}

void LaserImpactAttackAction::ShowEffectOf(std::size_t, int laneOffset) const
{
    if (laneOffset == 0 || std::abs(laneOffset) > 2) return;
    // Offsets -2, -1, 1 and 2 take effects 0, 1, 2 and 3. The middle lane and those farther out
    // have none.
    ShowEffect(static_cast<std::size_t>(laneOffset < 0 ? laneOffset + 2 : laneOffset + 1));
}

void SimpleLaneAttackAction::Strike(const Strip& strip, const LaneAttackParam& param, const Models::SkillData& skill)
{
    SpawnAttack<SimpleLaneAttackObject>(SpawnObject, skill, Enemy()).Initialize(strip.rear, strip.front, param.Speed);
}

void StayLaneAttackAction::Strike(const Strip& strip, const LaneAttackParam& param, const Models::SkillData& skill)
{
    const float longer = StaysLonger(strip.lane);
    auto& beam = SpawnAttack<StayLaneAttackObject>(ObjectOn(strip.lane), skill, Enemy());
    beam.Initialize(strip.front, LaneWidth * static_cast<float>(param.LaneWidth), param.Speed, LaunchTime,
                    LifeTime + longer);
    // Only a beam that outlasts the usual LifeTime becomes a refuge. Unless a derived class
    // overrides StaysLonger, none does.
    if (longer > 0) beam.BeRefuge();
}

}
