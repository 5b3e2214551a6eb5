#include "game/run/quest_mission.h"

#include <algorithm>

#include "game/enemies/enemy_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane::QuestMission {

QuestMissionManager::QuestMissionManager(RunCoordinator& run)
{
    auto& events = run.Events;
    events.DefeatEnemyEvent.Subscribe([this](const EnemyController* enemy) { DefeatEnemy += !enemy->IsBoss(); })
        .AddTo(life);
    events.CaughtGimmickEvent.Subscribe([this](Unit) { ++ConflictGimmick; }).AddTo(life);
    events.BrokenBossWeaknessPointEvent.Subscribe([this](Unit) { ++BreakBossWeaknessPoint; }).AddTo(life);
    events.PlayerDealDamageForBoss
        .Subscribe([this](int damage) { TakeMaxDamageForBoss = std::max(TakeMaxDamageForBoss, damage); })
        .AddTo(life);
}

}
