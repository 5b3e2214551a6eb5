/*
 * Subscribes to the debug menu at start and turns its events into calls on the current run, its
 * enemies and its player. One-off commands go through Follow, which drops them while no run is
 * open. Switches that must last are also kept in fields, and OnUpdate enforces them frame by
 * frame. When another run has begun, Begin brings it in line with the speeds and the clock switch
 * set earlier.
 */
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/combat/status.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "game/run/time_scaler.h"
#include "tools/debugger/debugger_manager.h"

namespace Orvane {

// Does in a run what the debug menu says. Neither of them knows the other.
class DebuggerRun : public BrindleBehaviour {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    template<class T, class F> void Follow(const Stream<T>& stream, F does);
    void Begin(RunCoordinator& run);
    void EachFrame(PlayerController& player);
    static void LetEnemiesMove(bool may);
    static void Strike(EnemyController& enemy, float share);
    static void AddState(const IStatusesManager& group, const StateSerializeObject& state);

    // These start as if no switch were on, and are kept even without a run, unlike what goes
    // through Follow.
    bool _hasSkillRest = true, _hasSkills = true, _hasChangeRest = true;
    bool _countsTime = true, _enemiesMove = true;
    // What the player was last told about invincibility, so that EachFrame speaks up just on a
    // change.
    bool _wasSafe = false;
    Ref<RunCoordinator> _run;  // that knows of all this
};

FIELDS(DebuggerRun)

namespace {

// Empty when there is no manager or no target, so callers must check it.
Ref<EnemyController> Boss()
{
    const auto enemies = EnemyManager::TryInstance();
    return enemies ? enemies->Target.Value() : Ref<EnemyController>();
}

std::vector<Ref<EnemyController>> Others()
{
    // This is a copy: erasing bosses leaves the manager's list as it is, and callers can strike
    // enemies in a loop even if a death changes that list.
    auto all = EnemyManager::TryInstance() ? EnemyManager::Instance().EnemyList() : std::vector<Ref<EnemyController>>();
    std::erase_if(all, [](const Ref<EnemyController>& enemy) { return enemy->IsBoss(); });
    return all;
}

}

// Only while there is a run.
template<class T, class F> void DebuggerRun::Follow(const Stream<T>& stream, F does)
{
    stream
        .Subscribe([does](const T& value) {
            // The run is looked up at each event, not at subscription, so one subscription serves
            // one run after another.
            if (const auto run = RunCoordinator::TryInstance(); run && run->IsOpen()) does(*run, value);
        })
        .AddTo(this);
}

void DebuggerRun::OnStart()
{
    const auto& menu = DebuggerManager::Instance();
    menu.IsEnableSkillCoolTime().Subscribe([this](bool is) { _hasSkillRest = is; }).AddTo(this);
    menu.IsEnableSkillEnable().Subscribe([this](bool is) { _hasSkills = is; }).AddTo(this);
    menu.IsEnableChangeCoolTime().Subscribe([this](bool is) { _hasChangeRest = is; }).AddTo(this);
    menu.IsEnableTimeCount().Subscribe([this](bool counts) { _countsTime = counts; }).AddTo(this);
    menu.IsEnableEnemyStop().Subscribe([this](bool move) { _enemiesMove = move; }).AddTo(this);
    Follow(menu.OnRunSpeedChangedAsObservable(), [](auto&, float speed) { TimeScaler::SetRunSpeed(speed); });
    Follow(menu.OnGameSpeedChangedAsObservable(), [](auto&, float speed) { TimeScaler::SetInGameSpeed(speed); });
    Follow(menu.IsEnableTimeCount(), [](auto& run, bool counts) {
        // A clock that is not running yet is left alone here. Begin pauses it later, going by
        // _countsTime.
        if (run.WasRunning.Value()) counts ? run.StageTimer().Resume() : run.StageTimer().Pause();
    });
    Follow(menu.TimeCount(), [](auto& run, float seconds) { run.StageTimer().AddTime(seconds); });

    Follow(menu.AllEnemyDeathButtonEvent(), [](auto&, Unit) {
        for (const auto& enemy : Others()) Strike(*enemy, 1);
    });
    Follow(menu.BossDeathButtonEvent(), [](auto&, Unit) {
        if (const auto boss = Boss()) Strike(*boss, 1);
    });
    Follow(menu.BossRatioDamageButtonEvent(), [](auto&, Unit) {
        // A tenth of the full HP, not of what is left, so repeated clicks take equal amounts.
        if (const auto boss = Boss()) Strike(*boss, 0.1f);
    });
    Follow(menu.BossStunButtonEvent(), [](auto&, Unit) {
        const auto boss = Boss();
        const auto behaviour = boss ? boss->Get<BossCustomizableBehaviour>() : Ref<BossCustomizableBehaviour>();
        // Shields are numbered from 0 without gaps: the first number that has no weakness point
        // ends the loop. Without a boss or this behaviour it does not start.
        for (int shield = 0; behaviour && behaviour->GetWeaknessPoint(shield); ++shield) {
            behaviour->RequestReduceShield(shield, 1e6f);
        }
    });
    // Letting them move again happens here, as OnUpdate just stops them.
    Follow(menu.IsEnableEnemyStop(), [](auto&, bool move) { LetEnemiesMove(move); });

    Follow(menu.OnApplyPlayer(), [](auto& run, const StateSerializeObject& state) {
        if (run.MyPlayer()) AddState(*run.MyPlayer(), state);
    });
    Follow(menu.OnApplyAllEnemy(), [](auto&, const StateSerializeObject& state) {
        for (const auto& enemy : Others()) AddState(*enemy, state);
    });
    Follow(menu.OnApplyAllBoss(), [](auto&, const StateSerializeObject& state) {
        if (const auto boss = Boss()) AddState(*boss, state);
    });
}

void DebuggerRun::LetEnemiesMove(bool may)
{
    if (!EnemyManager::TryInstance()) return;
    // The whole list, bosses included, unlike Others.
    for (const auto& enemy : EnemyManager::Instance().EnemyList()) {
        if (const auto behaviour = enemy->Behaviour()) behaviour->SetEnabled(may);
    }
}

// The switches stay as they are from one run to the next, so what they say must hold there, too.
void DebuggerRun::Begin(RunCoordinator& run)
{
    const auto& menu = DebuggerManager::Instance();
    const float runSpeed = menu.OnRunSpeedChangedAsObservable().Value();
    const float gameSpeed = menu.OnGameSpeedChangedAsObservable().Value();
    // At 1 the scaler is left untouched.
    if (runSpeed != 1) TimeScaler::SetRunSpeed(runSpeed);
    if (gameSpeed != 1) TimeScaler::SetInGameSpeed(gameSpeed);
    if (!_countsTime) run.StageTimer().Pause();
    // Makes EachFrame tell the new run's player about invincibility if the switch is still on.
    _wasSafe = false;
}

void DebuggerRun::Strike(EnemyController& enemy, float share)
{
    // The dead are left out. The fraction is cut off: a share of 0.1 of 1234 HP gives 123.
    if (!enemy.IsDead()) enemy.ForceDamage(static_cast<std::int32_t>(static_cast<float>(enemy.GetMaxHP()) * share));
}

void DebuggerRun::AddState(const IStatusesManager& group, const StateSerializeObject& state)
{
    // A group without a current character status gets nothing.
    if (const auto status = group.CurrentStatus().Value()) status->OnAddState(state);
}

void DebuggerRun::OnUpdate()
{
    const auto run = RunCoordinator::TryInstance();
    // Checked each frame, since a run can exist before it is open and running. Storing it in _run
    // keeps Begin to one call for that run.
    if (run && run != _run && run->IsOpen() && run->WasRunning.Value()) {
        _run = run;
        Begin(*run);
    }
    if (run && !_enemiesMove) LetEnemiesMove(false);  // others have come meanwhile
    const auto player = run ? run->MyPlayer() : Ref<PlayerController>();
    if (player) EachFrame(*player);
}

void DebuggerRun::EachFrame(PlayerController& player)
{
    const bool isSafe = DebuggerManager::Instance().IsInvalidDamage();
    // The exchange stores the new value and returns the old one, so StayInvincible is called once
    // when the switch turns and not in every frame.
    if (std::exchange(_wasSafe, isSafe) != isSafe) player.Hits().StayInvincible(isSafe);
    for (const auto& character : player.AllCharacter()) {
        // Repeated each frame for every character, so a rest that begins later is shortened too.
        if (!_hasSkillRest) character->AdjustActionSkillCoolTime(-1);
        if (!_hasChangeRest) character->AdjustCharacterChangeCoolTime(-1);
    }
    const auto& status = player.CurrentStatus().Value();
    // A new lock is added just when none is in force, so they do not pile up.
    if (_hasSkills || !status || player.GetStateManager().IsActionSkillLock(*status)) return;
    StateSerializeObject lock;
    // Kept short and renewed when it has run out: once the switch is back, the last lock simply
    // expires.
    lock.Time = 0.5f;
    lock.StateType = StateType::BadStatus;
    // What ParamType means depends on StateType; for BadStatus it holds a BadStatusType.
    lock.ParamType = static_cast<std::int16_t>(BadStatusType::ActionSkillLock);
    AddState(player, lock);
}

}
