/*
 * Carries out the enemy actions that leave something behind: attack objects, traps, a mist, mere
 * effects and a strengthening area. A ParamCreator packs settings, draws and positions beforehand;
 * SkillAction unpacks them and returns one stream that joins the motion, the effects and, for
 * most, a delayed spawn. Traps go another way: SkillAction only queues a round, and the physics
 * steps lay it as the enemy moves forward. What is spawned may outlast the stream.
 */
#include "game/enemies/actions/spawn_actions.h"

#include <algorithm>

#include "engine/animation/particle_system.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/data/models/enemy.h"
#include "game/enemies/attacks/installation_attack_trap.h"
#include "game/enemies/enemy_buffable.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// These lists name settings and packed values. What belongs to a running use, such as _rounds and
// _buffObject, is kept out of them.
FIELDS(SpawnAttackAction, BASE(AttackAction), StartSpawnTime, Param)
FIELDS(MountingAttackAction, BASE(AttackAction), HitTime, OffsetPosition, Intervals, ParamProviders)
FIELDS(MountingAttackAction::SyncParam, StartPosition, ParamIndex)
FIELDS(SpawnBlackMistAction, BASE(AttackAction), SpawnPoint, Param)
FIELDS(SpawnBlackMistAction::TrackingEffectParam, BASE(TrackingDebuffObject::Times), RandomLineIndex, RandomLaneIndex,
       TrackingPlayerIndex)
FIELDS(SpawnEffectAction, BASE(AttackAction), StartSpawnTime, Param)
FIELDS(SpawnEffectAction::SpawnEffectParam, ObjectTime, SpawnOffset)
FIELDS(SpawnBlizzardEffectAction, BASE(SpawnEffectAction), SnowLevelUpTime, SnowLevelUpAmount)
FIELDS(BuffAction, BASE(AttackAction), EffectTime, BuffActiveTime, Param)
FIELDS(BuffAction::BuffParam, StartActionTime)

// ---- Something that hurts ----

Stream<bool> SpawnAttackAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<SpawnAttackObject::SpawnAttackParam>();
    PlayAttackSFX(ActionSFXParam);
    // This runs after SkillAction has returned, so it holds copies of param and skill rather than
    // references to its arguments.
    const auto spawn = [=, this] {
        auto& made = SpawnAttack<SpawnAttackObject>(SpawnObject, skill, Enemy());
        // The position is read at the spawn, not at the start, so the object appears where the
        // motion has carried SpawnObject by then.
        made.Place().SetWorldPosition(SpawnObject->place.WorldPosition());
        made.Initialize(param);
    };
    return Together({PlayMotion(), PlayEffects(), After(StartSpawnTime, spawn)});
}

// ---- Traps ----

ParamCreator MountingAttackAction::CreateParamCreator(const Models::EnemySkillData* skill)
{
    const auto name = skill ? skill->AttackParamName : std::string();
    // A name that no provider bears gives -1, which later selects the action's own Intervals.
    const auto found =
        std::ranges::find(ParamProviders, name, [](const auto& provider) { return provider->Self().Name(); });
    const auto index = found == ParamProviders.end() ? -1 : static_cast<int>(found - ParamProviders.begin());
    // The search is done once, but the draw and the start position are made anew at each call.
    // Only a call without a skill draws among the providers; with none to draw from it keeps -1.
    return [this, index, isAny = !skill && !ParamProviders.empty()] {
        const int drawn = isAny ? SharedRandom().Range(0, static_cast<int>(ParamProviders.size())) : index;
        return ActionParam::Of(SyncParam{LaneMovement().Position(), static_cast<std::int16_t>(drawn)});
    };
}

Stream<bool> MountingAttackAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<SyncParam>();
    // The index comes out of the packet, so it is checked against the list before use. With two
    // providers 0 and 1 pass, while -1 or 2 lead to Intervals.
    const bool isKnown = param.ParamIndex >= 0 && param.ParamIndex < static_cast<int>(ParamProviders.size());
    const auto& points = isKnown ? ParamProviders[static_cast<std::size_t>(param.ParamIndex)]->Create() : Intervals;
    PlayAttackSFX(ActionSFXParam);
    // The round gets its own copies of the distances, because Lay erases them as it goes and the
    // settings must stay whole for the next use. A use that begins before the last is laid out
    // simply adds another round.
    _rounds.push_back(
        {param.StartPosition,
         {points.OneLaneIntervals, points.TwoLaneIntervals, points.ThreeLaneIntervals, points.FourLaneIntervals},
         skill});
    return Together({PlayMotion(), PlayEffects()});
}

void MountingAttackAction::OnPhysicsStep()
{
    for (auto& round : _rounds) Lay(round);
    // A round is dropped only when all four lanes are empty; until then its remaining distances
    // are tested in each step.
    std::erase_if(_rounds, [](const Round& round) {
        return std::ranges::all_of(round.lanes, [](const auto& lane) { return lane.empty(); });
    });
}

void MountingAttackAction::Lay(Round& round)
{
    // How far the laying point has come since the round began. With a start of 100, the enemy at
    // 112 and an offset of 3 it is 15: distances 5 and 15 are due, 20 waits.
    const float reached = LaneMovement().Position() + OffsetPosition - round.start;
    const auto& stage = RunCoordinator::Instance().Stage();
    for (int i = 0; i < 4; ++i) {
        // The predicate lays the trap itself; returning true then takes the distance off the list,
        // so that it is not laid again in the next step.
        std::erase_if(round.lanes[i], [&](float interval) {
            if (interval > reached) return false;
            const auto* lane = stage.GetLane(round.start + interval, Lane::FilterType::Player, i);
            // Dropped as well, since otherwise the round could never become empty.
            if (!lane) return true;  // the course has none there
            // The trap goes to start plus distance, not to where the enemy is now, so a long step
            // does not shift it.
            SpawnAttack<InstallationAttackTrap>(SpawnObject, round.skill, Enemy())
                .Spawn(lane->GetCoordFromPosition(round.start + interval), HitTime);
            return true;
        });
    }
}

// ---- Mist ----

ParamCreator SpawnBlackMistAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] {
        // A copy takes the draws, so the action's own settings stay as they are.
        auto param = Param;
        const auto players = static_cast<std::int32_t>(RunCoordinator::Instance().Players().size());
        param.RandomLaneIndex = static_cast<std::int16_t>(SharedRandom().Range(0, 3));
        param.RandomLineIndex = static_cast<std::int16_t>(SharedRandom().Range(-1, 1));
        param.TrackingPlayerIndex = SharedRandom().Range(0, players);
        return ActionParam::Of(param);
    };
}

Stream<bool> SpawnBlackMistAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<TrackingEffectParam>();
    PlayAttackSFX(ActionSFXParam);
    const auto spawn = [=, this] {
        auto& mist = SpawnAttack<TrackingDebuffObject>(SpawnObject, skill, Enemy());
        mist.Initialize(param, {param.RandomLaneIndex, param.RandomLineIndex}, param.TrackingPlayerIndex);
        if (SpawnPoint) mist.RiseFrom(SpawnPoint->place.WorldPosition());
        EndWithFight(mist);
    };
    // The mist has no spawn time of its own but comes together with StartEffectTime.
    return Together({PlayMotion(), PlayEffects(), After(StartEffectTime, spawn)});
}

// ---- Effects ----

namespace {

// Sends nothing out after its time, and is gone when the last of it has faded.
Flow<Unit> PlayFor(Ref<Entity> effect, float seconds)
{
    co_await Timer(seconds);
    // The effect may have gone while the timer ran; then the list is empty and nothing is left to
    // do.
    const auto particles = effect ? effect->GetAllInChildren<ParticleSystem>() : std::vector<Ref<ParticleSystem>>();
    for (const auto& each : particles) each->Stop(false);
    // All have been stopped before the first wait, so waiting for them in turn takes only as long
    // as the longest: with 1, 3 and 2 seconds left, 3 seconds.
    for (const auto& each : particles) {
        while (each && each->IsAlive(false)) co_await NextFrame();
    }
    if (effect) effect->Destroy();
}

}

Stream<bool> SpawnEffectAction::SkillAction(const ActionParam& bytes, const Models::SkillData&)
{
    const auto param = bytes.Read<SpawnEffectParam>();
    auto& run = RunCoordinator::Instance();
    // Fixed when the action starts, so the party's way until StartSpawnTime does not move it. A
    // base of 200, a forward limit of 10 and an offset of 5 give 215.
    const float distance = run.BasePosition() + run.MoveLimitForward() + param.SpawnOffset;
    const auto at = run.Stage().GetCoord(distance, Lane::FilterType::Nothing, LaneIndex(LaneMovement()));
    PlayAttackSFX(ActionSFXParam);
    // The coordinator is captured by reference, as the default capture would copy it.
    const auto spawn = [=, this, &run] {
        auto& effect = TemplateFactory::Clone(*SpawnObject, {.parent = &run.ObjectRoot()});
        effect.place.SetWorldPosition(at);
        // The fading hangs on the effect's life and not on the returned stream, which therefore
        // does not wait for it.
        PlayFor(&effect, param.ObjectTime).Subscribe().AddTo(effect.life);
    };
    return Together(
        {PlayMotion(), PlayEffects(), After(StartEffectTime, [this] { OnEffect(); }), After(StartSpawnTime, spawn)});
}

void SpawnBlizzardEffectAction::OnEffect()
{
    // The hook is handed no packet, so the time is taken from Param. Without an own player nothing
    // happens.
    const auto player = RunCoordinator::Instance().MyPlayer();
    if (player) player->SetBlizzard(Param.ObjectTime, SnowLevelUpTime, SnowLevelUpAmount, player->MemberIndex());
}

// ---- Help ----

Stream<bool> BuffAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<BuffParam>();
    // Only the motion waits for StartActionTime; the other times count from the start of the
    // action. With StartActionTime 1, BuffActiveTime 1.5, StartEffectTime 2 and EffectTime 3 the
    // motion begins at 1, the area comes at 1.5, and the empty step holds the stream until 5.
    const auto motion =
        After(param.StartActionTime, [] {}).FlatMap([this](Unit) { return PlayAndWait(ActionName, 0); });
    const auto spawn = [=, this] {
        // Takes away the area of an earlier use first, because _buffObject can hold only one.
        PostAction();
        auto& area = SpawnAttack<EnemyBuffable>(SpawnObject, skill, Enemy());
        area.Place().SetWorldPosition(Enemy().Place().WorldPosition());
        area.Self().SetParent(&RunCoordinator::Instance().StageRoot());
        _buffObject = &area;
    };
    return Together({motion, PlayEffects(), After(StartEffectTime + EffectTime, [] {}), After(BuffActiveTime, spawn)});
}

void BuffAction::PostAction()
{
    // There may be no area yet, as this can be called before BuffActiveTime.
    if (_buffObject) _buffObject->Destroy();
}

}
