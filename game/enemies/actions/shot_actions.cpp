#include "game/enemies/actions/shot_actions.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/ranges/range_settings.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(ShotAttackParam, Speed, StartActionTime, PreActionTime)
FIELDS(ShotActionBase, BASE(AttackAction), SpawnPoint, Param)
FIELDS(ShotAttackAction, BASE(ShotActionBase), TargetPoint)
FIELDS(ParabolaShotAttackAction, BASE(ShotActionBase))
FIELDS(ReloadAttackAction, BASE(AttackAction), ReloadTime, HopTime, SpawnPosition, TargetOffset, HeightUnit)
FIELDS(LaunchAttackAction, BASE(AttackAction), LaunchTime, ReloadAttackAction)

void Write(net::Writer& writer, const ShotAttackParam& param)
{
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
    const auto shoot = [=, this] { Shoot(SpawnPoint->place.WorldPosition(), param.Speed, skill); };
    const auto motion =
        After(param.StartActionTime, [] {}).FlatMap([this](Unit) { return PlayAndWait(ActionName, 1); });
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

ParamCreator ReloadAttackAction::CreateParamCreator(const Models::EnemySkillData* skill)
{
    return [this, setting = FindSetting<SummonAttackParamProvider>(skill)] {
        const auto drawn = setting ? setting->Create(LaneMovement()) : SummonAttackParam();
        return ActionParam::Of(AttackActionParam{drawn.AttackRanges, drawn.Speed});
    };
}

Stream<bool> ReloadAttackAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<AttackActionParam>();
    PlayAttackSFX(ActionSFXParam);
    const auto load = After(ReloadTime, [=, this] { Load(param, skill); });
    const bool isRow = param.Ranges.size() > 1 && param.Ranges.front().Time < param.Ranges.back().Time;
    if (HopTime <= 0 || !(isRow || TimesDone() % 2 == 0)) return Together({PlayMotion(0), load});
    const auto hop = After(ReloadTime + HopTime, [=, this] { isRow ? ShowFirst() : CloseGap(param); });
    return Together({PlayMotion(0), load, hop});
}

void ReloadAttackAction::Load(const AttackActionParam& param, const Models::SkillData& skill)
{
    const auto& run = RunCoordinator::Instance();
    const float from = LaneMovement().Position() + SpawnPosition;
    const float to = run.BasePosition() - run.MoveLimitBackward() + TargetOffset;
    auto& volley = _loadedObjects.emplace_back();
    for (const auto& range : param.Ranges) {
        const int lane = LaneIndex(LaneMovement()) + range.LaneOffset;
        const auto origin = MiddleOf(from, lane, 1), target = MiddleOf(to, lane, 1);
        if (!origin || !target) continue;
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
    if (const auto& first = _loadedObjects.back().front()) first->Hop(0);
}

// Whoever stands there has to look once more: the gap is now where that one sat.
void ReloadAttackAction::CloseGap(const AttackActionParam& param)
{
    const int lanes = PlayerLaneCount(LaneMovement());
    if (_loadedObjects.empty() || static_cast<int>(param.Ranges.size()) != lanes - 1) return;
    const auto sitsOn = [&](int lane) {
        const auto offset = LaneOffsetTo(lane, LaneMovement());
        return std::ranges::find(param.Ranges, offset.value_or(lanes), &EnemyAttackRange::LaneOffset);
    };
    for (int gap = 0; gap < lanes; ++gap) {
        if (sitsOn(gap) != param.Ranges.end()) continue;
        const auto from = sitsOn(gap > 0 ? gap - 1 : gap + 1);
        const auto which = static_cast<std::size_t>(from - param.Ranges.begin());
        const auto& volley = _loadedObjects.back();
        if (which < volley.size() && volley[which])
            volley[which]->Hop(LaneWidth * static_cast<float>(gap > 0 ? 1 : -1));
        return;
    }
}

Stream<Unit> ReloadAttackAction::Launch()
{
    if (_loadedObjects.empty()) return ReturnUnit();
    std::vector<Stream<Unit>> leaving;
    for (const auto& one : _loadedObjects.front()) {
        if (one) leaving.push_back(one->Go());
    }
    _loadedObjects.pop_front();
    return WaitAll(leaving);
}

void ReloadAttackAction::Reset()
{
    for (const auto& volley : std::exchange(_loadedObjects, {})) {
        for (const auto& one : volley) {
            if (one) one->Destroy();
        }
    }
}

Stream<bool> LaunchAttackAction::SkillAction(const ActionParam&, const Models::SkillData&)
{
    PlayAttackSFX(ActionSFXParam);
    const auto launch = After(LaunchTime, [] {}).FlatMap([this](Unit) { return ReloadAttackAction->Launch(); });
    return Together({PlayMotion(0), launch});
}

}
