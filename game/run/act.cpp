/*
 * Plays the acts of a run as coroutines, each a fixed sequence of waits, directions and events on
 * the shared RunCoordinator. An act ends by returning a section or null: the journey the boss's
 * section, a boss act the one after its own. Warps follow one pattern: wait for the section's
 * first block, send WarpEvent, then sync before anything is shown or started. Holds on control and
 * on the run are taken and released under RunHolder::Act.
 */
#include "game/run/act.h"

#include <algorithm>

#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "game/data/models/event.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/player_controller.h"
#include "game/run/patience.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "game/run/time_scaler.h"
#include "game/sound/sound_player.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

namespace {

RunCoordinator& Run() { return RunCoordinator::Instance(); }

// The condition is tested on subscription, and if it holds already nothing is polled. Otherwise it
// is polled until first true. It is kept by copy, but whatever it captures by reference must
// outlive the wait.
template<class F> Stream<Unit> WaitUntil(F isSo)
{
    return Defer(
        [isSo] { return isSo() ? ReturnUnit() : Poll(isSo).Filter([](bool is) { return is; }).First().ToUnit(); });
}

// Where a section begins, as soon as its first block is joined.
Stream<float> WaitForWarpPoint(const ISection& section)
{
    const auto isThere = [&section] {
        return !section.CreatedBlocks().empty() && section.CreatedBlocks().front()->IsConnected();
    };
    // The distance is read only after the extra frame, not when the wait is set up.
    return WaitUntil(isThere).DelayFrames(1).Map([&section](Unit) { return section.AbsoluteDistance(); });
}

bool AreAllReady()
{
    const auto& players = Run().Players();
    // An empty slot doesn't hold up the others, but an empty list isn't ready, though all_of alone
    // would say so.
    return !players.empty() && std::ranges::all_of(players, [](const auto& one) { return !one || one->IsReady(); });
}

// Null can also mean that the boss's section hasn't been created yet, so this is conclusive only
// once the stage is complete.
const ISection* FindBossSection()
{
    const auto& sections = Run().Stage().CreatedSections();
    const auto boss = std::ranges::find(sections, ClearType::DefeatBoss, &ISection::ClearConditionType);
    return boss == sections.end() ? nullptr : *boss;
}

}

// ---- The journey ----

Flow<ISection*> JourneyAct::Start()
{
    co_await WaitUntil([] {
        const auto mine = Run().MyPlayer();
        return mine && mine->IsReady();
    });
    // The player's own character is waited for without limit, the others only for a set time, so
    // one slow member can't keep the run from starting.
    co_await Race<Unit>({WaitUntil(AreAllReady), Timer(Patience::WithMember, Clock::Real).ToUnit()});
    co_await _director.PlayBeginJourneyActDirection().Last();
    Run().BossMission.Draw();
    // A stage without a boss has no gate: it ends with its last block.
    co_await Race<Unit>({Run().Events.OpenDoreEvent.ToUnit(), WaitUntil([] {
                             const auto mine = Run().MyPlayer();
                             return mine && !FindBossSection() && mine->LaneMovement().Progress.IsAllTraversed();
                         })});
    co_await _director.PlayEndJourneyActDirection().Last();
    // The gate may open before the boss's section exists. Waiting for either that section or the
    // whole stage makes a null result mean that there is no boss.
    co_await Patience::ForHost(WaitUntil([] { return FindBossSection() || Run().Stage().IsAllCreated(); }));
    co_return const_cast<ISection*>(FindBossSection());
}

// ---- A boss ----

Flow<ISection*> BossActBase::Start()
{
    // Each kind of boss act prepares in its own way here, before the warp point is waited for.
    co_await Approach();
    const float warpPoint = co_await Patience::ForHost(WaitForWarpPoint(_targetSection));
    Run().Events.WarpEvent.OnNext(warpPoint + Run().MoveLimitBackward());
    _actSyncManager.Sync();
    co_await _actSyncManager.OnCompleteSync();

    const auto findBoss = [] {
        const auto boss = EnemyManager::Instance().Target.Value();
        return boss && !boss->IsDead();
    };
    co_await Patience::ForHost(WaitUntil(findBoss));
    const auto boss = EnemyManager::Instance().Target.Value();
    co_await PlayBegin(*boss).Last();
    // The boss may vanish while his opening plays, so the handle is tested again before it is
    // used.
    if (!boss) co_await Empty<Unit>();  // his host has gone, and with him this run

    Run().OnBossBattle();
    Run().PlayerControlForbid(RunHolder::Act, false);
    // Control and time are given back before StartBattle, so the fight doesn't begin in a paused
    // run.
    Run().Resume(RunHolder::Act);
    boss->StartBattle();
    BeginBattle();
    // The event comes for ordinary enemies too, and only a boss ends the act.
    co_await Run().Events.DefeatEnemyEvent.Filter([](const EnemyController* enemy) { return enemy->IsBoss(); });

    Run().PlaySFX("se_character_common_action_boss_KO");
    co_await PlayEnd(*boss).Last();
    Run().Events.ForceFillBlockEvent.OnNext(&_targetSection);
    TimeScaler::SetInGameSpeed(1);
    Run().OffBossBattle();
    if (boss) boss->ForceDestroy();
    // The next section is asked for only when this one has all its blocks, which the fill event
    // above calls for.
    co_await Patience::ForHost(WaitUntil([this] { return _targetSection.IsAllCreated(); }));
    co_return _targetSection.GetNext();
}

void BossAct::BeginBattle() { Run().BossMission.SetBossBattleTime(); }

// Sound, control and pause change as soon as this is called, the warp is prepared a frame later.
// Start releases both holds when the battle begins.
Stream<Unit> ExtraBossAct::Approach()
{
    SoundPlayer::Instance().FadeOut(0.5f);
    Run().PlayerControlForbid(RunHolder::Act, true);
    Run().Pause(RunHolder::Act);
    return NextFrame().Do([this](Unit) { Run().Events.PrepareWarpEvent.OnNext(_targetSection.AbsoluteDistance()); });
}

// ---- The bonus stage ----

// It begins only for those who fulfilled the mission, and lasts as long as its clock.
Flow<ISection*> BonusAct::Start()
{
    auto& run = Run();
    if (!run.BossMission.Mission()) co_return nullptr;  // nobody could judge it
    run.PlayerControlForbid(RunHolder::Act, true);
    // Held by pointer so that it can be closed early, once the warp is synced. A return before
    // that closes it as well, when the coroutine's locals are destroyed.
    auto overlay = std::make_unique<Scoped>(OrvaneLoading::Show());
    OrvaneLoading::SetActiveBackground(false);
    const auto isJudged = [](BonusStageMissionResultType result) {
        return result != BonusStageMissionResultType::None;
    };
    // None stands for a mission not judged yet, so it is skipped rather than taken for a failure.
    const auto result = co_await Patience::ForHost(run.BossMission.Result().Filter(isJudged));
    if (result != BonusStageMissionResultType::Success) co_return nullptr;

    const auto mission = run.BossMission.Mission();
    run.Events.OnSetupBonusStage.OnNext(static_cast<float>(mission->BonusStageTime));
    // Listeners get a frame with the stage's time set up before the warp is prepared.
    co_await NextFrame();
    run.Events.PrepareWarpEvent.OnNext(_targetSection.AbsoluteDistance());
    const float warpPoint = co_await Patience::ForHost(WaitForWarpPoint(_targetSection));
    run.Pause(RunHolder::Act);
    run.Events.WarpEvent.OnNext(warpPoint + run.MoveLimitBackward());
    _actSyncManager.Sync();
    co_await _actSyncManager.OnCompleteSync();
    overlay.reset();
    co_await _director.PlayBeginBonusActDirection(*mission).Last();

    run.PlayerControlForbid(RunHolder::Act, false);
    run.StartBonusStage();
    run.Resume(RunHolder::Act);
    // The clock alone ends the stage; no enemy or block is asked about.
    co_await run.BonusTimer().TimeOverEvent();
    co_await _director.PlayEndBonusActDirection().Last();
    // The run is held again before the stage is closed, and is still held when the act returns.
    run.Pause(RunHolder::Act);
    run.EndBonusStage();
    co_return nullptr;
}

}
