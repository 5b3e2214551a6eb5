/*
 * Sends flying objects at the party, in single shots or in volleys. A single shot winds up and
 * then calls Shoot, which each kind of shot fills in. Volleys take two actions: ReloadAttackAction
 * spawns waiting objects and queues them in _loadedObjects, and LaunchAttackAction later tilts the
 * oldest volley and sends it off. Loading therefore has to come first; a launch with an empty
 * queue just ends. Between the two, a hop may warn of a row or move the gap in a wall.
 */
#include "game/enemies/actions/shot_actions.h"

#include <algorithm>
#include <cmath>

#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/ranges/range_settings.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(ShotAttackParam, Speed, StartActionTime, PreActionTime)
FIELDS(ShotActionBase, BASE(AttackAction), SpawnPoint, Param)
FIELDS(ShotAttackAction, BASE(ShotActionBase), TargetPoint)
FIELDS(ParabolaShotAttackAction, BASE(ShotActionBase))
FIELDS(ReloadAttackAction, BASE(AttackAction), ReloadTime, HopTime, FindsParty, IsEitherWay, SpawnPosition,
       TargetOffset, HeightUnit)
FIELDS(LaunchAttackAction, BASE(AttackAction), LaunchTime, LeftActionName, RightActionName, ReloadAttackAction)

void Write(net::Writer& writer, const ShotAttackParam& param)
{
    // The last float is a filler that Read skips with Int32. Dropping it on one side alone would
    // shift whatever is read after it.
    for (const float number : {param.Speed, param.StartActionTime, param.PreActionTime, 0.0f}) writer.Float(number);
}

void Read(net::Reader& reader, ShotAttackParam& param)
{
    for (auto* number : {&param.Speed, &param.StartActionTime, &param.PreActionTime}) *number = net::ReadSound(reader);
    reader.Int32();
}

void Write(net::Writer& writer, const ReloadAttackAction::AttackActionParam& param)
{
    WriteAll(writer, param.Ranges);
    writer.Float(param.Speed);
}

void Read(net::Reader& reader, ReloadAttackAction::AttackActionParam& param)
{
    ReadAll(reader, param.Ranges);
    param.Speed = net::ReadSound(reader);
}

// ---- One shot ----

Stream<bool> ShotActionBase::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<ShotAttackParam>();
    PlayAttackSFX(ActionSFXParam);
    // SpawnPoint is read when the shot leaves, not now, so the shot starts from where the motion
    // has brought it.
    const auto shoot = [=, this] { Shoot(SpawnPoint->place.WorldPosition(), param.Speed, skill); };
    const auto motion =
        After(param.StartActionTime, [] {}).FlatMap([this](Unit) { return PlayAndWait(ActionName, 1); });
    // With StartActionTime 0.5 and PreActionTime 0.3 the motion begins at 0.5 and the shot leaves
    // at 0.8. Both times come from the param that was read, not from the fields.
    return Together({motion, After(param.StartActionTime + param.PreActionTime, shoot)});
}

void ShotAttackAction::Shoot(const Vector3& from, float speed, const Models::SkillData& skill)
{
    SpawnAttack<ShotAttackObject>(SpawnObject, skill, Enemy())
        .Initialize(TargetPoint->place.WorldPosition(), from, speed);
}

void ParabolaShotAttackAction::Shoot(const Vector3& from, float speed, const Models::SkillData& skill)
{
    SpawnAttack<ParabolaShotAttackObject>(SpawnObject, skill, Enemy()).Initialize(Enemy(), skill, from, speed);
}

// ---- Volleys ----

namespace {

bool IsRow(const std::vector<EnemyAttackRange>& ranges)
{
    // Only the first and last times are compared, so the ranges have to be in order of time. Times
    // 0, 0.2, 0.4 make a row; all at 0 make a wall.
    return ranges.size() > 1 && ranges.front().Time < ranges.back().Time;
}

bool HasOneGap(const std::vector<EnemyAttackRange>& ranges, const LaneMovement& attacker)
{
    // Only the number is compared: with 3 lanes, 2 ranges leave one gap as long as they are on
    // different players' lanes.
    return static_cast<int>(ranges.size()) == PlayerLaneCount(attacker) - 1;
}

// The neighbour that hops into the gap leaves its own lane open: gap 2 becomes 1, gap 0 becomes 1.
int GapAfterHop(int gap) { return gap > 0 ? gap - 1 : gap + 1; }

}

ParamCreator ReloadAttackAction::CreateParamCreator(const Models::EnemySkillData* skill)
{
    return [this, setting = FindSetting<SummonAttackParamProvider>(skill)] {
        auto drawn = setting ? setting->Create(LaneMovement()) : SummonAttackParam();
        if (FindsParty) FindParty(drawn.AttackRanges);
        // Drawn on the first call and then kept, so that later rows begin on the same side.
        if (IsEitherWay && !_isOtherWay) _isOtherWay = SharedRandom().Range(0, 2) == 0;
        if (IsEitherWay && *_isOtherWay && IsRow(drawn.AttackRanges)) Mirror(drawn.AttackRanges);
        return ActionParam::Of(AttackActionParam{drawn.AttackRanges, drawn.Speed});
    };
}

Stream<bool> ReloadAttackAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<AttackActionParam>();
    PlayAttackSFX(ActionSFXParam);
    const auto load = After(ReloadTime, [=, this] { Load(param, skill); });
    if (!HasHop(param.Ranges, TimesDone())) return Together({PlayMotion(0), load});
    // Counted from the start like the load, so the volley is there by then: with ReloadTime 1 and
    // HopTime 0.5 it loads at 1 and hops at 1.5.
    const auto hop = After(ReloadTime + HopTime, [=, this] { IsRow(param.Ranges) ? ShowFirst() : CloseGap(param); });
    return Together({PlayMotion(0), load, hop});
}

void ReloadAttackAction::Load(const AttackActionParam& param, const Models::SkillData& skill)
{
    const auto& run = RunCoordinator::Instance();
    const float from = LaneMovement().Position() + SpawnPosition;
    const float to = run.BasePosition() - run.MoveLimitBackward() + TargetOffset;
    // One entry for each load, even if no object finds a place, so that each launch takes the
    // volley of one load.
    auto& volley = _loadedObjects.emplace_back();
    for (const auto& range : param.Ranges) {
        const int lane = LaneIndex(LaneMovement()) + range.LaneOffset;
        const auto origin = MiddleOf(from, lane, 1), target = MiddleOf(to, lane, 1);
        // A skipped range makes the volley shorter than the ranges. CloseGap uses an index into
        // the ranges for the volley, so it relies on none being skipped before that one.
        if (!origin || !target) continue;
        // Added to both ends, so the object keeps its extra height on the way: HeightUnit 1.2 and
        // LineOffset 2 raise it by 2.4.
        const Vector3 raised(0, HeightUnit * range.LineOffset, 0);
        auto& made = SpawnAttack<StayAndGoAttackObject>(SpawnObject, skill, Enemy());
        made.Initialize(*origin + raised, *target + raised, param.Speed, range.Time);
        volley.push_back(&made);
    }
}

// Where a row begins one sees before it does: that one can't wait.
void ReloadAttackAction::ShowFirst() const
{
    if (_loadedObjects.empty() || _loadedObjects.back().empty()) return;
    // The latest volley is the one just loaded. A distance of 0 makes its first object hop in
    // place.
    if (const auto& first = _loadedObjects.back().front()) first->Hop(0);
}

// Whoever stands there has to look once more: the gap is now where that one sat.
void ReloadAttackAction::CloseGap(const AttackActionParam& param)
{
    const auto gap = Gap(param.Ranges);
    if (_loadedObjects.empty() || !gap || !HasOneGap(param.Ranges, LaneMovement())) return;
    const auto from =
        std::ranges::find(param.Ranges, LaneOffsetTo(GapAfterHop(*gap), LaneMovement()), &EnemyAttackRange::LaneOffset);
    // If no range is on that lane this equals the number of ranges, which the check against the
    // volley's size turns away.
    const auto which = static_cast<std::size_t>(from - param.Ranges.begin());
    const auto& volley = _loadedObjects.back();
    // One lane towards the gap: for gap 2 the object on lane 1 goes by +LaneWidth, for gap 0 by
    // -LaneWidth.
    if (which < volley.size() && volley[which])
        volley[which]->Hop(LaneWidth * static_cast<float>(*gap - GapAfterHop(*gap)));
}

bool ReloadAttackAction::HasHop(const std::vector<EnemyAttackRange>& ranges, int time) const
{
    // Rows hop each time, walls only at even counts, so a gap that moves alternates with one that
    // stays.
    return HopTime > 0 && (IsRow(ranges) || time % 2 == 0);
}

// Of players' lanes, the first on which none waits.
std::optional<int> ReloadAttackAction::Gap(const std::vector<EnemyAttackRange>& ranges) const
{
    for (int lane = 0; lane < PlayerLaneCount(LaneMovement()); ++lane) {
        const auto offset = LaneOffsetTo(lane, LaneMovement());
        if (offset && std::ranges::find(ranges, *offset, &EnemyAttackRange::LaneOffset) == ranges.end()) return lane;
    }
    return {};
}

// Nobody gets past them by standing still: where the last gap would be his, all of them wait the other way round.
void ReloadAttackAction::FindParty(std::vector<EnemyAttackRange>& ranges) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    auto gap = Gap(ranges);
    if (!party || !gap) return;
    // A hop would move the gap before the volley leaves, so it is asked about for the next count,
    // and the gap it leaves is what gets compared with the party's lane.
    const bool moves = !IsRow(ranges) && HasOneGap(ranges, LaneMovement()) && HasHop(ranges, TimesDone() + 1);
    if (moves) gap = GapAfterHop(*gap);
    // Of 3 lanes, with the gap and the party on lane 2 and no hop, mirroring puts the gap on lane
    // 0.
    if (*gap == party->CurrentLaneIndex()) Mirror(ranges);
}

void ReloadAttackAction::Mirror(std::vector<EnemyAttackRange>& ranges) const
{
    // The offsets of the outer lanes add up to the same as those of any mirrored pair. For an
    // attacker on lane 0 of 3 that is 0 + 2, so 0 becomes 2 and 1 stays. Times keep their place,
    // which is why a row then runs the other way. Both outer lanes must have an offset.
    const int ends =
        *LaneOffsetTo(0, LaneMovement()) + *LaneOffsetTo(PlayerLaneCount(LaneMovement()) - 1, LaneMovement());
    for (auto& range : ranges) range.LaneOffset = static_cast<std::int16_t>(ends - range.LaneOffset);
}

int ReloadAttackAction::Lean() const
{
    if (_loadedObjects.empty() || _loadedObjects.front().empty()) return 0;
    const auto &first = _loadedObjects.front().front(), &last = _loadedObjects.front().back();
    // Only a row leans; in a wall, or with a single object, the delays are equal. Either end may
    // also be gone by now.
    if (!first || !last || first->Delay() >= last->Delay()) return 0;
    const float way = last->Place().WorldPosition().x - first->Place().WorldPosition().x;
    if (std::abs(way) < LaneWidth / 2) return 0;
    constexpr float slope = 0.12f;
    const float middle = first->Place().WorldPosition().x + way / 2;
    // The side on which the row begins: if the last object is further right, the first is on the
    // left, giving -1.
    const int side = way > 0 ? -1 : 1;
    for (const auto& one : _loadedObjects.front()) {
        // With x from -2 to 2 and the first at -2, the first sinks by 0.24, the middle one by 0
        // and the last by -0.24.
        if (one) one->Sink(slope * static_cast<float>(side) * (one->Place().WorldPosition().x - middle));
    }
    return side;
}

Stream<Unit> ReloadAttackAction::Launch()
{
    if (_loadedObjects.empty()) return ReturnUnit();
    std::vector<Stream<Unit>> leaving;
    for (const auto& one : _loadedObjects.front()) {
        // Objects destroyed while they waited are passed over.
        if (one) leaving.push_back(one->Go());
    }
    // From here on the volley is no longer in the queue, so Reset won't destroy what is already
    // flying.
    _loadedObjects.pop_front();
    return WaitAll(leaving);
}

void ReloadAttackAction::Reset()
{
    // The queue is emptied before the first object is destroyed, so nothing that follows from that
    // finds a half cleared volley in it.
    for (const auto& volley : std::exchange(_loadedObjects, {})) {
        for (const auto& one : volley) {
            if (one) one->Destroy();
        }
    }
}

Stream<bool> LaunchAttackAction::SkillAction(const ActionParam&, const Models::SkillData&)
{
    PlayAttackSFX(ActionSFXParam);
    // Launch is called only once LaunchTime has passed, so it takes the volley that is at the
    // front then.
    const auto launch = After(LaunchTime, [] {}).FlatMap([this](Unit) { return ReloadAttackAction->Launch(); });
    // Done at once and not at LaunchTime, so the tilt and the motion chosen by it show the side
    // before the volley leaves.
    const int side = ReloadAttackAction->Lean();
    const auto& tells = side < 0 ? LeftActionName : RightActionName;
    // Without a side, or without a motion for it, the usual one plays with its own waits; the
    // motion for a side starts immediately.
    if (side == 0 || tells.empty()) return Together({PlayMotion(0), launch});
    return Together({PlayAndWait(tells, 0), launch});
}

}
