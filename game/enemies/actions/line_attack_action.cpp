/*
 * Strikes lanes either with one object per range or with a single laser that is given all ranges.
 * For both, a param creator picks the ranges when it is called and packs them with the times into
 * an ActionParam; SkillAction later unpacks that, spawns the objects and joins them with the
 * motions. The ranges drawn are thus fixed before the attack begins, and Write and Read have to
 * agree on their layout.
 */
#include "game/enemies/actions/line_attack_action.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/rx/time.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/ranges/range_settings.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

FIELDS(LineAttackParam, BASE(AttackTimes), Ranges, HitTime)
FIELDS(LineAttackAction, BASE(AttackAction), ActionNames, LeftActionNames, EndActionName, EndPriority, HeavySign, Param)
FIELDS(LaserAttackParam, BASE(AttackTimes), Ranges)
FIELDS(LaserAttackAction, BASE(AttackAction), ActionNames, Param)
FIELDS(LaserAttackAction::LaserActionName, StartActionName, EndActionName)

void Write(net::Writer& writer, const LineAttackParam& param)
{
    // Ranges, then times, then HitTime: Read takes them in this same order, so a change here needs
    // the same change there.
    WriteAll(writer, param.Ranges);
    net::Write(writer, static_cast<const AttackTimes&>(param));
    writer.Float(param.HitTime);
}

void Read(net::Reader& reader, LineAttackParam& param)
{
    ReadAll(reader, param.Ranges);
    net::Read(reader, static_cast<AttackTimes&>(param));
    param.HitTime = net::ReadSound(reader);
}

void Write(net::Writer& writer, const LaserAttackParam& param)
{
    WriteAll(writer, param.Ranges);
    net::Write(writer, static_cast<const AttackTimes&>(param));
}

void Read(net::Reader& reader, LaserAttackParam& param)
{
    ReadAll(reader, param.Ranges);
    net::Read(reader, static_cast<AttackTimes&>(param));
}

namespace {

std::vector<EnemyAttackRange> Aim(const Ref<LineAttackRangeSettingProvider>& setting, const LaneMovement& attacker)
{
    // Without a setting the players are the target, so an attack with nothing configured still
    // gets its ranges.
    return setting ? setting->Create(attacker) : PlayerTargeter(1, 1).GetAttackRanges(attacker);
}

// Seconds until the same ground is struck again, if it is.
std::optional<float> NextBlow(const EnemyAttackRange& range, const std::vector<EnemyAttackRange>& all)
{
    std::optional<float> next;
    for (const auto& other : all) {
        // Blows on one lane at 0, 1.5 and 2 give 1.5 for the first, 0.5 for the second and none
        // for the last. Demanding more than 0 keeps a range from finding itself or one that
        // strikes at the same moment.
        const float after = other.Time - range.Time;
        if (other.LaneOffset == range.LaneOffset && after > 0) next = std::min(next.value_or(after), after);
    }
    return next;
}

template<class T> const T* At(const std::vector<T>& all, int index)  // or none
{
    return index >= 0 && index < static_cast<int>(all.size()) ? &all[static_cast<std::size_t>(index)] : nullptr;
}

}

// ---- Lines ----

ActionParam LineAttackAction::CreateParam(std::vector<EnemyAttackRange> ranges) const
{
    auto param = Param;
    param.Ranges = std::move(ranges);
    return ActionParam::Of(param);
}

ParamCreator LineAttackAction::CreateParamCreator(const Models::EnemySkillData* skill)
{
    // The setting is looked up once, but the way is chosen anew on each call, because NextWay
    // depends on how often the attack was done. The creator holds this, so it must not outlive the
    // action.
    return [this, setting = FindSetting<LineAttackRangeSettingProvider>(skill)] {
        if (!setting) return CreateParam(Aim(setting, LaneMovement()));
        const auto ways = setting->Self().GetAllInChildren<LineAttackRangeSettingProvider>();
        const int all = static_cast<int>(ways.size());
        return CreateParam(Aim(ways[all > 1 ? static_cast<std::size_t>(NextWay(all)) : 0], LaneMovement()));
    };
}

Stream<bool> LineAttackAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<LineAttackParam>();
    for (const auto& range : param.Ranges) {
        const auto area = AreaOf(range, LaneMovement());
        // A range without an area on the field spawns nothing; the others go on.
        if (!area) continue;
        // A copy for each range, so that a later mark for one doesn't shift the next.
        auto times = param;
        const bool sweeps = range.Width > 1 && range.Width >= PlayerLaneCount(LaneMovement());
        // The first range that covers all players' lanes keeps its early mark, and the exchange
        // notes that it was shown. The order of the test matters: a narrower range never reaches
        // the exchange and so doesn't use up that first time.
        if (!sweeps || std::exchange(_hasSwept, true)) {
            times.StartAoETime = MarkAfter(times.StartAoETime, times.StartHitTime);
        }
        auto& attack = SpawnAttack<LineAttackObject>(SpawnObject, skill, Enemy());
        attack.Initialize(*area, range, times, param.HitTime);
        // Later than configured only if MarkAfter has moved it, so an attack with its usual mark
        // isn't told.
        if (times.StartAoETime > param.StartAoETime) attack.BeKnown();
        if (const auto blow = NextBlow(range, param.Ranges)) attack.StayUntil(*blow);
        EndWithFight(attack);
        OnSent(attack, range);
    }
    if (HeavySign) HeavySign->SetActive(IsHeavy(skill, Enemy()));
    // The sign is captured by itself, so switching it off doesn't need the action to be there
    // still.
    return Together({PlayMotions(param.Ranges), PlayEffects()}).Finally([sign = HeavySign] {
        if (sign) sign->SetActive(false);
    });
}

Flow<Unit> LineAttackAction::PlayMotions(std::vector<EnemyAttackRange> ranges)
{
    std::vector<Stream<Unit>> motions;
    // All are started together and each waits for its own time: with StartActionTime 0.5, ranges
    // at 0 and 1 move at 0.5 and 1.5. AfterActionTime counts from when the last of them is
    // through.
    for (const auto& range : ranges) motions.push_back(PlayMotionOf(range));
    co_await WaitAll(motions);
    co_await Timer(AfterActionTime);
    co_await PlayAndWait(EndActionName, EndPriority);
}

bool LineAttackAction::IsLeft(const EnemyAttackRange& range) const
{
    // Of 3 lanes the middle is lane 1, so only lane 0 is left of it; of 4 it is lane 2, and lanes
    // 0 and 1 are left. The middle itself counts as not left.
    const auto middle = LaneOffsetTo(PlayerLaneCount(LaneMovement()) / 2, LaneMovement());
    return middle && range.LaneOffset < *middle;
}

// The range comes by value because the coroutine still reads it after its first wait, when the
// caller's loop has moved on.
Flow<Unit> LineAttackAction::PlayMotionOf(EnemyAttackRange range)
{
    co_await Timer(StartActionTime + range.Time);
    const bool isMirrored = !LeftActionNames.empty() && IsLeft(range);
    const auto* name = At(isMirrored ? LeftActionNames : ActionNames, range.ActionIndex);
    // An ActionIndex outside the list means no motion and no sound for this range; its blow comes
    // all the same.
    if (!name) co_return;
    PlayAttackSFX(ActionSFXParam);
    const auto motion = PlayAndWait(*name, 1);
    // With an end motion this one returns at once, so that the end can follow without waiting for
    // it to finish.
    if (EndActionName.empty()) co_await motion;
}

// ---- Lasers ----

ActionParam LaserAttackAction::CreateParam(std::vector<EnemyAttackRange> ranges) const
{
    auto param = Param;
    param.Ranges = std::move(ranges);
    return ActionParam::Of(param);
}

ParamCreator LaserAttackAction::CreateParamCreator(const Models::EnemySkillData* skill)
{
    return [this, setting = FindSetting<LaserAttackRangeSettingProvider>(skill)] {
        return CreateParam(Aim(setting, LaneMovement()));
    };
}

Stream<bool> LaserAttackAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    auto param = bytes.Read<LaserAttackParam>();
    param.StartAoETime = MarkAfter(param.StartAoETime, param.StartHitTime);
    // Nothing to go over, so it is done at once; below, front() needs at least one range.
    if (param.Ranges.empty()) return Return(true);
    auto& attack = SpawnAttack<HorizontalMoveAttackObject>(SpawnObject, skill, Enemy());
    attack.Initialize(LaneMovement(), param, param.Ranges);
    EndWithFight(attack);
    const auto* names = At(ActionNames, param.Ranges.front().ActionIndex);
    // The action lasts until the laser object is destroyed, whether by itself or by a reset, and
    // not for a fixed time.
    const auto gone = attack.Self().Destroyed();
    // Without names there is no motion or sound, but the same two waits are kept.
    if (!names) return Together({Timer(StartActionTime + AfterActionTime).ToUnit(), PlayEffects(), gone});
    return Together({PlayStart(*names), PlayEffects(), PlayEnd(*names, gone)});
}

Flow<Unit> LaserAttackAction::PlayStart(LaserActionName names)
{
    co_await Timer(StartActionTime);
    PlayAttackSFX(ActionSFXParam);
    if (View()) View()->PlayAction(names.StartActionName, 1);
    // Counts from the start of the motion, which isn't waited for here, unlike in PlayMotion.
    co_await Timer(AfterActionTime);
}

Flow<Unit> LaserAttackAction::PlayEnd(LaserActionName names, Stream<Unit> gone)
{
    // The end motion is held back until the laser is gone, however long that takes.
    co_await gone;
    co_await PlayAndWait(names.EndActionName, -1);
}

}
