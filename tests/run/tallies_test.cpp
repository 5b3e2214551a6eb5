#include <gtest/gtest.h>

#include "game/data/gv.h"
#include "game/data/models/quest.h"
#include "game/player/player_hits.h"
#include "game/run/objects/gimmick.h"
#include "game/run/stage_timer.h"
#include "tests/enemies/course.h"

using namespace Orvane;

namespace {

// A run that has begun for a quest of this kind.
class QuestRun : public GameStage {
public:
    explicit QuestRun(Models::QuestType type)
    {
        const auto quest = std::make_shared<Models::Quest>();
        quest->Type = type;
        gv::Instance().SelectedQuest = quest;
        member.emplace("STG9000002");
        Pass(1s);
        RunMember::Spawn();
        Pass(0.5s);
        member->SetUp();
        Pass(0.5s);
        RunMember::Start();
    }
    std::optional<RunMember> member;
};

}

TEST(RunTallies, CountWhatTheirQuestIsAbout)
{
    using enum Models::QuestType;
    for (const auto& [type, counts] : {std::pair(Normal, "3 coins, 2 red"),
                                       {Boss, "3 coins, 2 red, 70 points"},
                                       {TrialTower, "3 coins, 2 red, 70 points, 4 boosts"},
                                       {TreasureHunter, "treasures 1 5 7"}}) {
        SCOPED_TRACE(Name(type));
        const QuestRun begun(type);
        auto& events = RunMember::Run().Events;
        auto& tallies = RunMember::Run().Tallies;
        events.CountUpDownCoinEvent.OnNext(4);
        events.CountUpDownCoinEvent.OnNext(-1);
        events.CountUpDownRedCoinEvent.OnNext(2);
        events.CountUpDownTreHunItemEvent.OnNext({1, 5, 7});
        events.AddScoreEvent.OnNext({.Score = 70});
        for (int i = 0; i < 2; ++i) events.CountUpDownEventItemEvent.OnNext({"ITM7000001", 2});
        std::string counted;
        const auto tell = [&](const std::string& what, int count) {
            if (count > 0) counted += (counted.empty() ? "" : ", ") + Format(what, count);
        };
        tell("{0} coins", tallies.CoinCount.Value());
        tell("{0} red", tallies.RedCoinCount.Value());
        tell("treasures {0} " + std::to_string(tallies.MediumItemCount.Value()) + " " +
                 std::to_string(tallies.LargeItemCount.Value()),
             tallies.SmallItemCount.Value());
        tell("{0} points", static_cast<int>(tallies.Score.Value()));
        tell("{0} boosts", tallies.BoostItems["ITM7000001"]);
        EXPECT_EQ(counted, counts);
    }
}

TEST(RunTallies, KnowTreasuresBySize)
{
    QuestRun begun(Models::QuestType::TreasureHunter);
    auto& run = RunMember::Run();
    int size = 0;
    for (const auto* count : {&run.Tallies.SmallItemCount, &run.Tallies.MediumItemCount, &run.Tallies.LargeItemCount}) {
        const auto address = Format("GMK20{0}.template", ++size);
        begun.Run(begun.member->Loader().NetworkObjectPool().PreLoadCatalog({address}));
        auto& view = run.Netplay().Instantiate(address, {});
        view.Self().SetActive(true);
        view.Get<RewardGimmick>()->RewardInitialize(1000 + size);
        view.Place().SetWorldPosition(run.MyPlayer()->Place().WorldPosition() + Vector3{0, 0.5f, 5});
        EXPECT_EQ(count->Value(), 0);
        begun.Pass(1s);
        EXPECT_EQ(count->Value(), 1) << address;
    }
}

TEST(RunEnd, ComesWithTheLastOfLifeOrOfTime)
{
    using enum GameOverReasonType;
    for (const auto reason : {Wannihilation, TimeOut}) {
        EnemyCourse course;
        course.Begin();
        auto& run = course.Run();
        if (reason == TimeOut) {
            run.StageTimer().SetupTimer(1, true);
            course.Pass(0.8s);
        } else {
            run.MyPlayer()->SyncDamage({.Infos = {{.Damage = run.Hp.Value() - 1}}});
            course.Pass(0.2s);
        }
        EXPECT_FALSE(run.IsGameOver());
        if (reason == Wannihilation) run.MyPlayer()->SyncDamage({.Infos = {{.Damage = 1}}});
        course.Pass(0.4s);
        EXPECT_TRUE(run.IsGameOver());
        EXPECT_EQ(run.GameOverReason.Value(), reason);
        EXPECT_FALSE(run.WasRunning.Value());
    }
}
