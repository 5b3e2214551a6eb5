/*
 * Publishes the wish to end all enemies and shows how far debuffs change the boss's attack and
 * defence. A press on the button only sets a flag; OnUpdate repeats the event while it is set.
 */
#include "tools/debugger/debugger_enemy.h"

#include "engine/core/text.h"
#include "framework/app/scenes.h"
#include "game/enemies/enemy_manager.h"

namespace Orvane {

FIELDS(DebuggerEnemy, BASE(DebuggerPanel), AllEnemyDeathButton, BossDeathButton, BossRatioDamageButton, BossStunButton,
       EnemyStopButton, BossATKDebuffText, BossDEFDebuffText)

void DebuggerEnemy::OnStart()
{
    Show({EnemyStopButton});
    AllEnemyDeathButton->OnClick().Subscribe([this](Unit) { _isAllEnemyDeath = true; }).AddTo(this);
    SceneController::OnActiveSceneChanged().Subscribe([this](const auto&) { _isAllEnemyDeath = false; }).AddTo(this);
}

// As a fight would fold them, but looking uses nothing up.
int DebuggerEnemy::PercentOf(const EnemyController& boss, const Status& status, ParamType param)
{
    // Values are added, not multiplied: 0.25 and 0.5 give 1.75, shown as 175. The cast drops any
    // fraction.
    float value = 1;
    for (const auto& state : boss.GetStateManager().GetValidStates(status, false)) {
        if (state->Is(StateType::Debuff, static_cast<int>(param))) value += state->Value;
    }
    return static_cast<int>(value * 100);
}

void DebuggerEnemy::OnUpdate()
{
    // Stands before the look at the text, so it goes on while the figures are hidden.
    if (_isAllEnemyDeath) _allEnemyDeath.OnNext();
    if (!BossATKDebuffText->Self().IsActive()) return;  // nobody looks
    const auto enemies = EnemyManager::TryInstance();
    const auto boss = enemies ? enemies->Target.Value() : Ref<EnemyController>();
    const auto status = boss ? boss->CurrentStatus().Value() : Ref<Status>();
    // Without a manager, a target or a status the texts keep what they last said.
    if (!status) return;
    BossATKDebuffText->SetText(engine::Format("ボス攻撃力増減値:{0}%", PercentOf(*boss, *status, ParamType::ATK)));
    BossDEFDebuffText->SetText(engine::Format("ボス防御力増減値:{0}%", PercentOf(*boss, *status, ParamType::DEF)));
}

}
