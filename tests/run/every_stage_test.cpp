#include <gtest/gtest.h>

#include "game/data/models/quest.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/player_hits.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

// Somebody whom nothing hurts runs through each stage of the content, and whoever stands at its end falls at once. So
// nobody can enter a course that has no end.
TEST(EveryStage, CanBeRunToItsEnd)
{
    std::vector<std::string> stages;
    {
        GameStage stage;
        for (const auto& quest : MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue")->Quests) {
            if (quest->Type != Models::QuestType::Home) stages.push_back(quest->StageID);  // at home one strolls on
        }
    }
    for (const auto& id : stages) {
        GameStage stage;
        RunMember member(id);
        stage.Pass(2s);
        ASSERT_TRUE(member.IsLoaded()) << id;
        member.Spawn();
        stage.Pass(0.5s);
        member.SetUp();
        stage.Pass(0.5s);
        auto& run = member.Run();
        run.MyPlayer()->Hits().StayInvincible();
        run.Events.DamageEvent.Subscribe([&run](const auto&) { run.Hp.Set(run.MaxHp.Value()); }).AddTo(stage);  // falls
        member.Start();
        for (int second = 0; second < 301 && run.WasRunning.Value(); ++second) {
            stage.Pass(1s);
            const auto boss = EnemyManager::Instance().Target.Value();
            if (boss && run.IsBossBattle.Value() && !boss->IsDead()) boss->ForceDamage(boss->GetMaxHP());
        }
        EXPECT_TRUE(run.IsAllCompleted.Value())
            << id << " ends for reason " << static_cast<int>(run.GameOverReason.Value()) << " at " << run.ElapsedTime()
            << " s, " << run.BasePosition();
    }
}
