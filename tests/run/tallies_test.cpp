/*
 * Checks what a run counts, what it reports and what ends it. Most tests begin a real run for a
 * quest of some type, then send events, messages or pickups into it and compare the tallies or the
 * report made from them. The quest type decides which of the same events count. The last test uses
 * a course with an enemy stage instead and lets life or time run out.
 */
#include <gtest/gtest.h>

#include "game/data/models/quest.h"
#include "game/ingame/run_report.h"
#include "game/player/player_hits.h"
#include "game/run/objects/gimmick.h"
#include "game/run/quest_mission.h"
#include "game/run/stage_timer.h"
#include "game/session/messages.h"
#include "game/state/gv.h"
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
        // The quest is selected before the member is made, so that everything the run sets up
        // already finds it.
        gv::Instance().SelectedQuest = quest;
        member.emplace("STG9000002");
        Pass(1s);
        RunMember::Spawn();
        Pass(0.5s);
        member->SetUp();
        Pass(0.5s);
        RunMember::Start();
    }
    // Optional because it can be made only once the quest is selected, in the constructor's body.
    // As a member of the derived class it is also gone before the stage beneath it.
    std::optional<RunMember> member;
};

}

TEST(RunTallies, CountWhatTheirQuestIsAbout)
{
    using enum Models::QuestType;
    // Each type gets the same events, and the text names only what was counted: 4 - 1 = 3 coins, 2
    // * 35 = 70 points, 2 * 2 = 4 boosts.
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
        for (int i = 0; i < 2; ++i) {
            events.AddScoreEvent.OnNext({.Score = 35});
            events.CountUpDownEventItemEvent.OnNext({"ITM7000001", 2});
        }
        std::string counted;
        // Leaves out whatever is zero, so a tally that should not count for this type shows up as
        // extra text.
        const auto tell = [&](const std::string& what, int count) {
            if (count > 0) counted += (counted.empty() ? "" : ", ") + Format(what, count);
        };
        tell("{0} coins", tallies.CoinCount.Value());
        tell("{0} red", tallies.RedCoinCount.Value());
        // Only the small items fill the placeholder and decide whether the line appears. The
        // medium and large counts are already part of the text.
        tell("treasures {0} " + std::to_string(tallies.MediumItemCount.Value()) + " " +
                 std::to_string(tallies.LargeItemCount.Value()),
             tallies.SmallItemCount.Value());
        tell("{0} points", static_cast<int>(tallies.Score.Value()));
        tell("{0} boosts", tallies.BoostItems["ITM7000001"]);
        EXPECT_EQ(counted, counts);
    }
}

TEST(RunTallies, CountWhatAnybodysEnemiesDrop)
{
    const QuestRun begun(Models::QuestType::TrialTower);
    auto& run = RunMember::Run();
    // Sent to all receivers, and checked in the sender's own tallies.
    const auto tell = [&](const auto& drop) { Messages::Tell(run.Netplay(), drop, engine::net::Receivers::All); };
    // The second field parts the coins: with 1 the three are counted as red, with 0 the two below
    // as plain ones.
    tell(Messages::CoinDrop{"coin", 1, 3, 7});
    tell(Messages::CoinDrop{"coin", 0, 2, 7});
    tell(Messages::BoostItemDrop{"ITM7000001", 4, 7});
    EXPECT_EQ(run.Tallies.RedCoinCount.Value(), 3);
    EXPECT_EQ(run.Tallies.CoinCount.Value(), 2);
    EXPECT_EQ(run.Tallies.BoostItems["ITM7000001"], 4);
}

// What the player is paid for.
TEST(RunReport, TellsTheServerWhatHappened)
{
    using enum Models::QuestType;
    using Cause = InGameEvents::AddScoreCause;
    // The places in the list are fixed, and what the quest doesn't count stays 0: coins and red
    // coins come first, the three treasures fourth to sixth, and the 4 achieved challenges last
    // for both types.
    for (const auto& [type, bonuses] :
         {std::pair(Boss, std::vector{3, 2, 0, 0, 0, 0, 4}), {TreasureHunter, {0, 0, 0, 1, 5, 7, 4}}}) {
        const QuestRun begun(type);
        auto& run = RunMember::Run();
        // Made before any event is sent; AddMissions later puts its share into the report's
        // counts.
        QuestMission::QuestMissionManager missions(run);
        run.Events.CountUpDownCoinEvent.OnNext(3);
        run.Events.CountUpDownRedCoinEvent.OnNext(2);
        run.Events.CountUpDownTreHunItemEvent.OnNext({1, 5, 7});
        run.Events.ChallengeAchieveCount.Set(4);
        // Together 100, the best 50, in three blows. The best stands in the middle, so neither the
        // first nor the last can pass for it.
        for (const int damage : {20, 50, 30}) {
            run.Tallies.AddRushDamage(damage);
            run.Events.PlayerDealDamageForBoss.OnNext(damage);
        }
        for (int i = 0; i < 2; ++i) run.Events.BrokenBossWeaknessPointEvent.OnNext();
        run.Events.CaughtGimmickEvent.OnNext();
        // Two defeats with the same ID become one entry with the count 2. With the lift, the score
        // is 30 + 30 + 10 = 70.
        run.Events.AddScoreEvent.OnNext({.Cause = Cause::DefeatEnemy, .Score = 30, .ID = "EMY1"});
        run.Events.AddScoreEvent.OnNext({.Cause = Cause::DefeatEnemy, .Score = 30, .ID = "EMY1"});
        run.Events.AddScoreEvent.OnNext({.Cause = Cause::SuccessLift, .Score = 10});
        // The run isn't played to its end, so its result is filled in by hand. The 40 and the 90
        // come back as the team's remaining and greatest life.
        run.Complete = {100, 1, 3, 40, 90};

        auto report = ReportOf(run);
        AddMissions(missions, report.Counts);
        EXPECT_EQ(report.Counts.RunBonuses, bonuses);
        EXPECT_EQ(report.Counts.ResidualTeamHP, 40);
        EXPECT_EQ(report.Counts.MaxTeamHP, 90);
        EXPECT_EQ(report.Counts.MaxDamage, 50) << "the best blow, not the last";
        EXPECT_EQ(report.Counts.BreakShieldCount, 2);
        EXPECT_EQ(report.Counts.GimmickConflictCount, 1);
        EXPECT_EQ(report.Tower.RushDamage, 100);
        EXPECT_EQ(report.Tower.BestRushDamage, 50);
        if (type != Boss) continue;
        EXPECT_EQ(report.Boss.BossRushCount, 3);
        EXPECT_EQ(report.Boss.OutEnemyCounts, (std::map<std::string, int>{{"EMY1", 2}}));
        EXPECT_EQ(report.Boss.SuccessLiftCount, 1);
        EXPECT_EQ(report.Boss.Score, 70);
        // A lost run reports no score, though the tallies still hold the 70 points.
        run.GameOverReason.Set(GameOverReasonType::TimeOut);
        EXPECT_EQ(ReportOf(run).Boss.Score, 0);
    }
}

TEST(RunTallies, KnowWhatWasPickedUp)
{
    struct Case {
        Models::QuestType type;
        const char* address;
        // Points to the tally that this pickup should raise, so that one loop can check them all.
        Property<int> RunTallies::* count;
    };
    using enum Models::QuestType;
    for (const auto& [type, address, count] : {Case{Normal, "GMK100.template", &RunTallies::CoinCount},
                                               {Normal, "GMK101.template", &RunTallies::RedCoinCount},
                                               {TreasureHunter, "GMK201.template", &RunTallies::SmallItemCount},
                                               {TreasureHunter, "GMK202.template", &RunTallies::MediumItemCount},
                                               {TreasureHunter, "GMK203.template", &RunTallies::LargeItemCount}}) {
        QuestRun begun(type);
        auto& run = RunMember::Run();
        // The pickup's template is loaded through the pool before the next line makes one of it.
        begun.Run(begun.member->Loader().NetworkObjectPool().PreLoadCatalog({address}));
        auto& view = run.Netplay().Instantiate(address, {});
        view.Self().SetActive(true);
        view.Get<RewardGimmick>()->RewardInitialize(1000);
        // Five ahead of the party, which covers about ten in a second, so the one second below is
        // enough to reach it.
        view.Place().SetWorldPosition(run.MyPlayer()->Place().WorldPosition() + Vector3{0, 0.5f, 5});
        EXPECT_EQ((run.Tallies.*count).Value(), 0);
        begun.Pass(1s);
        EXPECT_EQ((run.Tallies.*count).Value(), 1) << address;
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
            // One second of time: after 0.8 s the run must still go on, after 1.2 s it must be
            // over.
            run.StageTimer().SetupTimer(1, true);
            course.Pass(0.8s);
        } else {
            // Leaves exactly 1 of life, so the run still goes on until the next blow takes that
            // too.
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
