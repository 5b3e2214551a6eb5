#include "game/bosses/boss_customizable_behaviour.h"
#include "game/combat/status.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/time_scaler.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "tools/debugger/debugger_manager.h"

namespace Orvane {

// Does in a run what the debug menu says. Neither of them knows the other.
class DebuggerRun : public BrindleBehaviour {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    template<class T, class F> void Follow(const Stream<T>& stream, F does);
    void HoldClock(RunCoordinator& run);
    void HoldEnemies();
    void EachFrame(PlayerController& player);
    static void Strike(EnemyController& enemy, float share);
    static void AddState(const IStatusesManager& group, const StateSerializeObject& state);

    // What the switches say holds for whoever comes later, and for the next run.
    bool _hasSkillRest = true, _hasSkills = true, _hasChangeRest = true;
    bool _countsTime = true, _enemiesMove = true;
    bool _wasSafe = false, _wasHeld = false, _wereHeld = false;
    Ref<RunCoordinator> _run;  // of the last frame
};

FIELDS(DebuggerRun)

namespace {

Ref<EnemyController> Boss()
{
    const auto enemies = EnemyManager::TryInstance();
    return enemies ? enemies->Target.Value() : Ref<EnemyController>();
}

std::vector<Ref<EnemyController>> Others()
{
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
    Follow(menu.OnRunSpeedChangedAsObservable(), [](auto&, float speed) { TimeScaler::SetRunSpeed(speed); });
    Follow(menu.OnGameSpeedChangedAsObservable(), [](auto&, float speed) { TimeScaler::SetInGameSpeed(speed); });
    menu.IsEnableTimeCount().Subscribe([this](bool is) { _countsTime = is; }).AddTo(this);
    menu.IsEnableEnemyStop().Subscribe([this](bool moves) { _enemiesMove = moves; }).AddTo(this);
    Follow(menu.TimeCount(), [](auto& run, float seconds) { run.StageTimer().AddTime(seconds); });

    Follow(menu.AllEnemyDeathButtonEvent(), [](auto&, Unit) {
        for (const auto& enemy : Others()) Strike(*enemy, 1);
    });
    Follow(menu.BossDeathButtonEvent(), [](auto&, Unit) {
        if (const auto boss = Boss()) Strike(*boss, 1);
    });
    Follow(menu.BossRatioDamageButtonEvent(), [](auto&, Unit) {
        if (const auto boss = Boss()) Strike(*boss, 0.1f);
    });
    Follow(menu.BossStunButtonEvent(), [](auto&, Unit) {
        const auto boss = Boss();
        const auto behaviour = boss ? boss->Get<BossCustomizableBehaviour>() : Ref<BossCustomizableBehaviour>();
        for (int shield = 0; behaviour && behaviour->GetWeaknessPoint(shield); ++shield) {
            behaviour->RequestReduceShield(shield, 1e6f);
        }
    });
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

void DebuggerRun::Strike(EnemyController& enemy, float share)
{
    if (!enemy.IsDead()) enemy.ForceDamage(static_cast<std::int32_t>(static_cast<float>(enemy.GetMaxHP()) * share));
}

void DebuggerRun::AddState(const IStatusesManager& group, const StateSerializeObject& state)
{
    if (const auto status = group.CurrentStatus().Value()) status->OnAddState(state);
}

void DebuggerRun::OnUpdate()
{
    const auto run = RunCoordinator::TryInstance();
    if (std::exchange(_run, run) != run) _wasSafe = _wasHeld = _wereHeld = false;
    if (!run || !run->IsOpen()) return;
    HoldClock(*run);
    HoldEnemies();
    if (const auto player = run->MyPlayer()) EachFrame(*player);
}

void DebuggerRun::HoldClock(RunCoordinator& run)
{
    if (!run.WasRunning.Value() || (_countsTime && !_wasHeld)) return;
    _countsTime ? run.StageTimer().Resume() : run.StageTimer().Pause();
    _wasHeld = !_countsTime;
}

void DebuggerRun::HoldEnemies()
{
    if (!EnemyManager::TryInstance() || (_enemiesMove && !_wereHeld)) return;
    for (const auto& enemy : EnemyManager::Instance().EnemyList()) {
        if (const auto behaviour = enemy->Behaviour()) behaviour->SetEnabled(_enemiesMove);
    }
    _wereHeld = !_enemiesMove;
}

void DebuggerRun::EachFrame(PlayerController& player)
{
    const bool isSafe = DebuggerManager::Instance().IsInvalidDamage();
    if (std::exchange(_wasSafe, isSafe) != isSafe) player.Hits().StayInvincible(isSafe);
    for (const auto& character : player.AllCharacter()) {
        if (!_hasSkillRest) character->AdjustActionSkillCoolTime(-1);
        if (!_hasChangeRest) character->AdjustCharacterChangeCoolTime(-1);
    }
    const auto& status = player.CurrentStatus().Value();
    if (_hasSkills || !status || player.GetStateManager().IsActionSkillLock(*status)) return;
    StateSerializeObject lock;
    lock.Time = 0.5f;
    lock.StateType = StateType::BadStatus;
    lock.ParamType = static_cast<std::int16_t>(BadStatusType::ActionSkillLock);
    AddState(player, lock);
}

}
