/*
 * Plays quests through the calls a game would make and checks what they pay: coins, experience,
 * items, records, scores and medals. A test starts a run with Run, moves the test clock, often
 * through Cleared, and reports with the Finish call that belongs to the kind of quest. What the
 * report claims is then held against the time that has passed and the run that was started. States
 * that would take long to reach by playing are written to the player directly through Change. The
 * last two tests ask who is offered as a helper before a run.
 */
#include <gmock/gmock.h>

#include <functional>

#include "game/data/item_id.h"
#include "game/data/server/follow.h"
#include "game/data/server/run.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/enemy_tables.h"
#include "game/data/tables/quest_tables.h"
#include "game/rules/end_of_run.h"
#include "game/rules/shop.h"
#include "service/game/content.h"
#include "tests/service/change_player.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;
using namespace Orvane::Server;
using testing::IsEmpty;
using testing::Not;

namespace {

// The folder comes first because the services are set up on its path: built before them, it is
// also destroyed after them.
struct Runs : testing::Test {
    TemporaryFolder folder;
    service::Services services{TestSettings(folder.path)};
    Device anna{services};

    void SetUp() override
    {
        anna.Start("anna's device");
        // Puts the tutorial behind her, which closes its quest; a test that wants to play it sets
        // the step back.
        Change([](auto& player) { player.Status.TutorialStep = TutorialStep::Finish; });
    }

    // Goes past the calls and works on the player in the folder. With a function that only copies,
    // it serves for reading too.
    void Change(const std::function<void(service::Player&)>& change) { ChangePlayer(folder, anna.player, change); }

    // Each of her characters.
    void Strengthen(int hp)
    {
        // Characters are shared as const objects, so each is copied, changed and put back as a new
        // one. The points add up over calls: 600 and 600 again give each of three characters 1200,
        // together 3600.
        Change([&](auto& player) {
            for (auto& owned : player.Characters) {
                auto stronger = *owned;
                stronger.BonusHP += hp;
                owned = std::make_shared<const UserCharacter>(std::move(stronger));
            }
        });
    }

    // A refusal doesn't show in the result; it is left in anna.refusal.
    RunResponse Run(const std::string& quest, const std::string& assist = "")
    {
        return anna.Call<RunResponse>("Run", RunRequest{.QuestID = quest, .AssistUserID = assist});
    }

    // A good run of two minutes.
    QuestData Cleared()
    {
        // Moves the clock, so it has to be called after Run. ClearTime is what is left of 300
        // seconds, in hundredths: 18000 means 120 seconds used, which fits into the 130 that pass
        // here.
        testTime = testTime.AddSeconds(130);
        return {.ClearTime = 18000,
                .RunBonuses = {100, 10, 0, 0, 0, 0, 0},
                .IsNoDamage = true,
                .ResidualTeamHP = 50,
                .MaxTeamHP = 100,
                .OutEnemyCount = 20};
    }
};

std::int64_t Amount(const std::vector<AnyItem>& items, const std::string& id)
{
    // An item may stand in several entries, so their values are added up; without any the amount
    // is 0.
    std::int64_t count = 0;
    for (const auto& item : items) {
        if (IDOf(*item) == id) count += item->Value;
    }
    return count;
}

}

TEST_F(Runs, ARunIsPaidOnceAndItsRewardsArriveOnce)
{
    const auto tokens = anna.LogIn().Data->Status.Token;
    Run("QST1001001");
    // Packed once and kept, so that the very same request can be sent a second time.
    const auto request = anna.Pack("/api/Finish", FinishRequest{Cleared()});
    const auto first = anna.Send<FinishResponse>(request).QuestResult;
    EXPECT_TRUE(first.IsConsumedToken);
    EXPECT_EQ(first.Status->Token, tokens - 10);
    EXPECT_EQ(first.Status->EXP, 60);
    EXPECT_EQ(first.Status->LV, 2);
    // The report holds 100 yellow and 10 red coins, which pay 8 and 40 each.
    EXPECT_EQ(first.YellowCoinReward, 100 * 8);
    EXPECT_EQ(first.RedCoinReward, 10 * 40);
    EXPECT_THAT(first.AdditionalRewards, Not(IsEmpty()));
    EXPECT_EQ(first.QuestMissionRewards.size(), 3u);
    EXPECT_EQ(first.Quest->EntryQuestID, "");
    const auto& record = first.Quest->QuestRecords.at("QST1001001");
    EXPECT_EQ(record.StartCount, 1);
    EXPECT_EQ(record.ClearCount, 1);
    EXPECT_FLOAT_EQ(record.BestClearTime, 120);
    // Noon, plus the 130 seconds of Cleared.
    EXPECT_EQ(record.FirstSuccededTimeStamp, DateTime(2024, 5, 1, 12, 2, 10));

    // The same request again, and one of a device that never heard of the answer.
    EXPECT_EQ(ToJson(anna.Send<FinishResponse>(request).QuestResult), ToJson(first));
    // Packed anew, so this isn't the request that was answered before. Still the finished run is
    // only told again, not paid or counted twice.
    const auto again = anna.Call<FinishResponse>("Finish", FinishRequest{Cleared()}).QuestResult;
    EXPECT_EQ(ToJson(again.AdditionalRewards), ToJson(first.AdditionalRewards));
    EXPECT_EQ(again.Status->G, first.Status->G);
    EXPECT_EQ(again.Quest->QuestRecords.at("QST1001001").ClearCount, 1);

    Run("QST1001001");
    auto slower = Cleared();
    // Five seconds less are left, so 125 were used and the best time stays at 120.
    slower.ClearTime -= 500;
    const auto second = anna.Call<FinishResponse>("Finish", FinishRequest{slower}).QuestResult;
    EXPECT_FLOAT_EQ(second.Quest->QuestRecords.at("QST1001001").BestClearTime, 120);
    // The rewards for the first clear and for the quest's missions don't come twice, while
    // experience does: 60 and 60.
    EXPECT_THAT(second.AdditionalRewards, IsEmpty());
    EXPECT_THAT(second.QuestMissionRewards, IsEmpty());
    EXPECT_EQ(second.Status->EXP, 120);
    const auto& twice = second.Quest->QuestRecords.at("QST1001001");
    EXPECT_EQ(twice.FirstSuccededTimeStamp, record.FirstSuccededTimeStamp);
    EXPECT_GT(twice.LatestSuccededTimeStamp, record.LatestSuccededTimeStamp);
    EXPECT_EQ(twice.StartCount, 2);
    EXPECT_EQ(twice.ClearCount, 2);

    Run("QST1001001");
    auto faster = Cleared();
    // 18500 left means 115 seconds used, a new best time.
    faster.ClearTime += 500;
    const auto third = anna.Call<FinishResponse>("Finish", FinishRequest{faster}).QuestResult;
    EXPECT_FLOAT_EQ(third.Quest->QuestRecords.at("QST1001001").BestClearTime, 115);
}

TEST_F(Runs, EachChallengeOfASpecialQuestPays)
{
    Change([](auto& player) {
        // What this quest asks for before it opens: the first quest cleared, and level 2.
        player.Quest.QuestRecords["QST1001001"].ClearCount = 1;
        player.Status.LV = 2;
    });
    for (const auto& [met, paid] : {std::pair(0, 0), std::pair(4, 4), std::pair(12, 9)}) {  // there are nine
        Run("QST2001001");
        auto told = Cleared();
        // The seventh bonus is the number of challenges met. Twelve are claimed in the last round,
        // and nine are paid.
        told.RunBonuses[6] = met;
        const auto rewards = anna.Call<FinishResponse>("Finish", FinishRequest{told}).QuestResult.NormalRewards;
        // Turns items back into payments: the first kind comes in twos, the others singly. Four
        // payments may be 4, 1 and 1 items: 4 / 2 + 1 + 1.
        EXPECT_EQ(Amount(rewards, "ITM3010001") / 2 + Amount(rewards, "ITM3010002") + Amount(rewards, "ITM3010003"),
                  paid);
    }
}

TEST_F(Runs, WithoutTokensOneRunsForNothing)
{
    // One short of the price. The run is allowed and counts as a clear, but it takes no tokens and
    // gives no coins, items or experience.
    Change([](auto& player) { player.Status.Token = 9; });
    Run("QST1001001");
    const auto result = anna.Call<FinishResponse>("Finish", FinishRequest{Cleared()}).QuestResult;
    EXPECT_FALSE(result.IsConsumedToken);
    EXPECT_EQ(result.YellowCoinReward, 0);
    EXPECT_THAT(result.NormalRewards, IsEmpty());
    EXPECT_EQ(result.Status->EXP, 0);
    EXPECT_EQ(result.Quest->QuestRecords.at("QST1001001").ClearCount, 1);

    Run("QST1001001");  // the tenth token has come back meanwhile, and ten is what it costs
    EXPECT_EQ(anna.Call<FinishResponse>("Finish", FinishRequest{Cleared()}).QuestResult.Status->EXP, 60);
}

TEST_F(Runs, WhatIsClosedOrLockedDoesNotStart)
{
    // There are two kinds of no: 16005 where she has yet to meet a condition, 16006 where the
    // quest isn't to be had for her at all.
    const std::pair<const char*, int> cases[] = {
        {"QST1001002", 16005},  // after the first one
        {"QST1000001", 16006},  // the tutorial lies behind her
        {"QST4001001", 16006},  // a place to live
        {"QST9999999", 16006},
    };
    for (const auto& [quest, refusal] : cases) {
        Run(quest);
        EXPECT_EQ(anna.refusal, refusal) << quest;
    }
    for (const int level : {1, 2}) {  // the second one asks for, besides the first quest
        Change([&](auto& player) {
            player.Quest.QuestRecords["QST1001001"].ClearCount = 1;
            player.Status.LV = level;
        });
        Run("QST2001001");
        EXPECT_EQ(anna.refusal, level == 2 ? 0 : 16005);
    }
    int open = 0;
    for (int number = 1; number <= 18; ++number) {
        // Pads the number to two digits: 7 gives QST5001007 and 12 gives QST5001012.
        Run((number < 10 ? "QST500100" : "QST50010") + std::to_string(number));
        open += anna.refusal != 16006;  // she may be too young for it
    }
    EXPECT_EQ(open, 1);  // by the timetable
}

// Whoever finds nobody to tell keeps his victories and plays on.
TEST_F(Runs, AReportEndsItsOwnRunHoweverLateItIsTold)
{
    // The first quest stands here twice, so its count shows whether a late report still adds a
    // clear: 1 after the last run is told, 2 after the first one.
    const std::string quests[] = {"QST1001001", "QST6002001", "QST1001001"};
    std::vector<FinishRequest> reports;
    std::vector<std::string> starts;
    for (const auto& quest : quests) {
        Run(quest);
        ASSERT_EQ(anna.refusal, 0);
        // The ID of the request that started the run has to be noted now, as the next Run replaces
        // it in the envelope.
        starts.push_back(anna.envelope.RequestID);
        // Cleared moves the clock in each round, so the three runs begin 130 seconds apart.
        reports.push_back({Cleared()});
    }
    const auto tell = [&](int run) {
        // The ID of the end follows from that of the start, so a report names its own run even if
        // others have begun since. The envelope is filled by hand because the ID has to be exactly
        // this one.
        anna.envelope.RequestID = Rules::EndOf(starts[run]);
        return anna.Send<FinishResponse>(
            {.Path = "/api/Finish", .Body = ToJson(InEnvelope<FinishRequest>(anna.envelope, reports[run]))});
    };
    const auto clears = [&](const FinishResponse& reply, int run) {
        return reply.QuestResult.Quest->QuestRecords.at(quests[run]).ClearCount;
    };
    EXPECT_EQ(clears(tell(2), 2), 1);
    EXPECT_EQ(clears(tell(1), 1), 1);
    EXPECT_EQ(clears(tell(0), 0), 2);
    // Without the stored replies, a repeat can be answered only from what else is kept: that
    // reaches back to the last report told, and an older one is refused.
    service::Database(DatabaseIn(folder.path)).Run("DELETE FROM replies; DELETE FROM replies_1; DELETE FROM replies_2");
    EXPECT_EQ(clears(tell(0), 0), 2) << "the last that was told is told again";
    tell(1);
    EXPECT_EQ(anna.refusal, 11011);

    // Nobody runs twice at a time.
    starts.clear();
    // Both runs begin at the same moment of the test clock, unlike those above. The first one has
    // no two minutes to itself before the second starts, so its report adds nothing to the two
    // clears.
    for (int i = 0; i < 2; ++i) {
        Run(quests[0]);
        starts.push_back(anna.envelope.RequestID);
    }
    reports[0] = {Cleared()};
    EXPECT_EQ(clears(tell(0), 0), 2);
}

TEST_F(Runs, AFinishNeedsItsRun)
{
    anna.Call<FinishResponse>("Finish", FinishRequest{});
    EXPECT_EQ(anna.refusal, 11011);
    // A boss quest doesn't end with Finish. The wrong call is refused without using up the run, so
    // FinishBoss still succeeds after it.
    Run("QST6001001");
    anna.Call<FinishResponse>("Finish", FinishRequest{Cleared()});
    EXPECT_EQ(anna.refusal, 11011);
    anna.Call<FinishBossResponse>("FinishBoss", FinishBossRequest{Cleared(), {}});
    EXPECT_EQ(anna.refusal, 0);
}

TEST_F(Runs, ADeviceIsBelievedAsFarAsTheTimeAllows)
{
    Run("QST1001001");
    testTime = testTime.AddSeconds(79);
    const auto material = std::make_shared<MaterialItem>("ITM2000001", 1, -1);
    // Claims far more than 79 seconds can hold. ClearTime 0 would mean 300 seconds used, longer
    // than the run has lasted, and the record ends up at 80.
    QuestData told{.ClearTime = 0, .RunBonuses = {1'000'000, 1'000'000, 0, 0, 0, 0, 9, 7}, .OutEnemyCount = 10000};
    told.EnemyDrops = {{"EMY7001001", material},
                       {"EMY7001001", std::make_shared<MaterialItem>("ITM2000001", 50)},
                       {"EMY7001001", std::make_shared<FreeOrbItem>(1000)},
                       {"EMY7001001", std::make_shared<MaterialItem>("ITM3030001", 1)},  // which it hasn't got
                       {"EMY9002001", material}};                                        // who doesn't live there
    const auto result = anna.Call<FinishResponse>("Finish", FinishRequest{told}).QuestResult;
    // The measure for the claim above: another run of 79 seconds that reports 400 yellow coins. A
    // million must bring exactly as much.
    const auto honest = [&] {
        Run("QST1001001");
        testTime = testTime.AddSeconds(79);
        return anna.Call<FinishResponse>("Finish", FinishRequest{{.ClearTime = 22000, .RunBonuses = {400}}})
            .QuestResult.YellowCoinReward;
    }();
    EXPECT_EQ(result.YellowCoinReward, honest);
    EXPECT_EQ(result.RedCoinReward, 0);
    EXPECT_LE(Amount(result.NormalRewards, "ITM2000001"), 10);
    EXPECT_EQ(Amount(result.NormalRewards, "ITM3030001"), 0);
    EXPECT_FLOAT_EQ(result.Quest->QuestRecords.at("QST1001001").BestClearTime, 80);
}

TEST_F(Runs, NobodyIsAtTheGoalSoonerThanOneCanRun)
{
    Run("QST1001001");
    testTime = testTime.AddSeconds(60);  // nine blocks take ninety
    // 29000 left claims a run of ten seconds. Even the sixty that have passed are too few, so
    // nothing is paid and no clear is counted.
    const auto result =
        anna.Call<FinishResponse>("Finish", FinishRequest{{.ClearTime = 29000, .RunBonuses = {100}}}).QuestResult;
    EXPECT_EQ(result.YellowCoinReward, 0);
    EXPECT_THAT(result.AdditionalRewards, IsEmpty());
    EXPECT_EQ(result.Quest->QuestRecords.at("QST1001001").ClearCount, 0);

    Run("QST1001001");
    auto told = Cleared();
    // Claims a hundredth of a second. Enough time has passed for the clear to count, but the
    // record is held above 70 seconds.
    told.ClearTime = 29999;  // who waits before he tells was no faster
    const auto late = anna.Call<FinishResponse>("Finish", FinishRequest{told}).QuestResult;
    EXPECT_GT(late.Quest->QuestRecords.at("QST1001001").BestClearTime, 70);
}

TEST_F(Runs, TheTutorialIsRunAgainButPaysOnce)
{
    // At this step the tutorial's quest can be started.
    Change([](auto& player) { player.Status.TutorialStep = TutorialStep::Run; });
    const auto play = [&](bool isCleared) {
        Run("QST1000001");
        auto told = Cleared();
        // A negative time left tells of a run that didn't reach the goal.
        if (!isCleared) told.ClearTime = -1;
        return anna.Call<FinishResponse>("Finish", FinishRequest{told}).QuestResult;
    };
    play(false);
    const auto first = play(true);  // and the game is closed before the step is told
    EXPECT_EQ(first.Status->EXP, 30);
    EXPECT_GT(first.YellowCoinReward, 0);
    // The step is still Run, so the quest starts again, yet neither experience nor G grows.
    const auto second = play(true);
    EXPECT_EQ(anna.refusal, 0);
    EXPECT_EQ(second.Status->EXP, 30);
    EXPECT_EQ(second.Status->G, first.Status->G);
}

TEST_F(Runs, AStrangerWhoIsNamedThreeTimesIsOne)
{
    Device bob{services}, carl{services};
    bob.Start("bob's device");
    carl.Start("carl's device");
    Strengthen(600);  // by 1800 together: two like bob make a step of the bonus
    // Besides the names, a report tells how many ran along; unless count is given, it is the
    // number of names. With areThere the two really start a run of the same quest, without it they
    // are only named.
    const auto finish = [&](std::vector<std::string> members, int count = -1, bool areThere = true) {
        for (auto* other : {&bob, &carl}) {
            if (areThere) other->Call<RunResponse>("Run", RunRequest{.QuestID = "QST1001001"});
        }
        // The others have begun twenty seconds before her, so their runs and hers needn't start
        // together to count as one.
        testTime = testTime.AddSeconds(20);  // one of them is slower
        Run("QST1001001");
        auto told = Cleared();
        told.TeamMemberCount = count < 0 ? static_cast<int>(members.size()) : count;
        told.TeamMemberUserIDs = std::move(members);
        return anna.Call<FinishResponse>("Finish", FinishRequest{told}).QuestResult.MultiBonusRewards;
    };
    EXPECT_THAT(finish({bob.player, carl.player}, 2, false), IsEmpty()) << "they were elsewhere";
    // If each name counted, bob would make 3 times 1800, more than the 3600 that bob and carl
    // bring below.
    EXPECT_THAT(finish({bob.player, bob.player, bob.player}), IsEmpty());
    EXPECT_THAT(finish({bob.player, carl.player}, 1), IsEmpty()) << "one ran along";
    EXPECT_THAT(finish({bob.player, carl.player}), Not(IsEmpty()));
    // Now she is 3600 ahead of bob alone, as much as she was of the two together.
    Strengthen(600);
    const auto draws = [](const std::vector<AnyItem>& rewards) {
        // One draw gives 2, 500 or 1 of something, so dividing each amount by that counts the
        // draws.
        return Amount(rewards, "ITM2000002") / 2 + Amount(rewards, "") / 500 + Amount(rewards, "ITM5000001");
    };
    EXPECT_EQ(draws(finish({bob.player})), 1);  // now he alone does
    // Each character now has 1900 more, together 5700, which is enough for a second draw.
    Strengthen(700);
    EXPECT_EQ(draws(finish({bob.player})), 2);
    EXPECT_THAT(finish({}), IsEmpty());
}

TEST_F(Runs, ABossIsWorthAScoreAndItsMissionsPayAtOnce)
{
    Run("QST6001001");
    auto told = Cleared();
    service::Player before, after;
    // Copied before the finish, so that her belongings can be compared with those afterwards.
    Change([&](auto& player) { before = player; });
    const auto reply = anna.Call<FinishBossResponse>(
        "FinishBoss", FinishBossRequest{told, {.BossRushCount = 2, .OutEnemyCounts = {{"EMY9002001", 1}}}});
    const auto& score = reply.BossEventResult;
    // A thousand times the root of 180 is 13416.4, and the fraction is dropped.
    EXPECT_EQ(score.ClearTimeScore, 13416);  // of the root of the 180 seconds left
    const service::Content content("content");
    const int boss = content.Tables.Get<Models::EnemyCatalogue>().GetEnemy("EMY9002001")->HP / 2;
    const int coins = 100 * 10 + 10 * 50, life = 10000 / 2;
    // Yellow coins score 10 and red ones 50, and half of the team's life is left, worth half of
    // 10000. That makes 5000 + 6000 + 1500 + 5000, and half of the boss's own HP on top.
    EXPECT_EQ(score.BaseScore, 5000 + 2 * 3000 + coins + life + boss);
    const auto total = reply.QuestResult.Score->TotalScores.at("EVN1000001");
    EXPECT_EQ(total, score.BaseScore + score.ClearTimeScore);
    EXPECT_EQ(reply.QuestResult.Score->HighScores.at("EVN1000001").Scores.at("QST6001001"), total);
    EXPECT_THAT(score.HighScoreReward, Not(IsEmpty()));
    Change([&](auto& player) { after = player; });
    for (const auto& item : score.HighScoreReward) {
        const auto type = ItemExtensionis::GetItemType(item->Type());
        // At least that much, since the same item may also have come with another reward of this
        // finish.
        EXPECT_GE(Rules::HeldFor(after, type, IDOf(*item)), Rules::HeldFor(before, type, IDOf(*item)) + item->Value);
    }

    // The total has to arrive on the leaderboard of the accounts as well, without a call of its
    // own.
    const auto board = anna.Account<Accounts::GetLeaderboardAroundPlayerResult>(
        "GetLeaderboardAroundPlayer", Accounts::GetLeaderboardAroundPlayerRequest{"BBE1000001", anna.player, 1});
    ASSERT_EQ(board.Leaderboard.size(), 1u);
    EXPECT_EQ(board.Leaderboard[0].Value, total);

    Run("QST6001001");
    // Without any numbers about the boss this score is lower. It still adds to the total, but the
    // high score stays.
    const auto weaker = anna.Call<FinishBossResponse>("FinishBoss", FinishBossRequest{Cleared(), {}});
    EXPECT_THAT(weaker.QuestResult.AdditionalRewards, IsEmpty());
    EXPECT_GT(weaker.QuestResult.Score->TotalScores.at("EVN1000001"), total);
    EXPECT_EQ(weaker.QuestResult.Score->HighScores.at("EVN1000001").Scores.at("QST6001001"), total);

    // With the last success put back into the year before, the next clear counts as a first one
    // again, and the one after it doesn't.
    Change(
        [](auto& player) { player.Quest.QuestRecords["QST6001001"].LatestSuccededTimeStamp = DateTime(2023, 12, 31); });
    for (const bool isFirst : {true, false}) {
        Run("QST6001001");
        const auto& rewards =
            anna.Call<FinishBossResponse>("FinishBoss", FinishBossRequest{Cleared(), {}}).QuestResult.AdditionalRewards;
        EXPECT_EQ(rewards.empty(), !isFirst) << "the quest has come back since, with its first reward";
    }
}

TEST_F(Runs, ATowerRanksAndATeamsBlowIsNobodysOwn)
{
    // A report for a tower: others is how many ran along, rush the strongest blow claimed, and
    // taps holds the hits of each rush, so an empty list means there was no rush.
    const auto finish = [&](int others, int rush, std::vector<int> taps = {30}) {
        Run("QST6004101");
        auto told = Cleared();
        told.TeamMemberCount = others;
        told.RushHitCounts = std::move(taps);
        return anna.Call<FinishTowerResponse>("FinishTower", FinishTowerRequest{told, {.BestRushDamage = rush}})
            .TowerEventResult;
    };
    // A blow struck with somebody else along gets no rank, while the score of the same run does.
    const auto first = finish(1, 5000);
    EXPECT_EQ(first.BestRushDamageRanking.Rank, 0);
    EXPECT_EQ(first.TotalScoreRanking.BeforeRank, 0);
    EXPECT_GT(first.TotalScoreRanking.Rank, 1);  // there is always somebody
    EXPECT_EQ(first.Score.TotalScore, first.Score.AddScore);
    EXPECT_EQ(finish(0, 5000, {}).BestRushDamageRanking.Rank, 0);  // there was none
    // An absurd claim isn't thrown away but cut down to a limit, which has to lie between the two
    // bounds below.
    const auto forged = finish(0, 100'000'000);
    const auto most = forged.BestRushDamageRanking.Score;
    EXPECT_GT(most, 12'200);  // the best one of beginners
    EXPECT_LT(most, 36'400);  // of those who live here
    // A weaker blow leaves the best one standing, while the total score goes on growing.
    const auto second = finish(0, 10);
    EXPECT_EQ(second.BestRushDamageRanking.Score, most);
    EXPECT_EQ(second.Score.TotalScore, forged.Score.TotalScore + second.Score.AddScore);
    EXPECT_EQ(second.TotalScoreRanking.BeforeScore, forged.Score.TotalScore);
    // A second rush in the same run doesn't raise the limit for a single blow.
    EXPECT_EQ(finish(0, 100'000'000, {30, 30}).BestRushDamageRanking.Score, most);

    Device bob{services};
    bob.Start("bob's device");
    Strengthen(1100);  // by 3300 together
    // Filled up again after the five runs above.
    Change([](auto& player) { player.Status.Token = 200; });
    bob.Call<RunResponse>("Run", RunRequest{.QuestID = "QST6004101"});
    Run("QST6004101");
    auto told = Cleared();
    told.TeamMemberCount = 1;
    told.TeamMemberUserIDs = {bob.player};
    const auto score =
        anna.Call<FinishTowerResponse>("FinishTower", FinishTowerRequest{told, {}}).TowerEventResult.Score;
    // The bonus for the team is a tenth of the base and time scores, without the event's bonus:
    // 20000 of them would give 2000.
    const auto own = score.BaseScore + score.ClearTimeBonus;
    EXPECT_EQ(score.MultiBonus, own / 10) << "for the second step";
    EXPECT_EQ(score.AddScore, own + score.EventBonus + score.MultiBonus);
}

TEST_F(Runs, TreasuresBecomeMedals)
{
    Run("QST6003001");
    const auto reply = anna.Call<FinishTreHunResponse>("FinishTreHun", FinishTreHunRequest{Cleared(), {{10, 4, 1}}});
    const auto& result = reply.TreasureHunterResult;
    // The three kinds of treasure are worth 1, 3 and 10 medals, so 10, 4 and 1 of them make 10, 12
    // and 10, together 32.
    EXPECT_THAT(result.BaseMedalCounts, testing::ElementsAre(10, 12, 10));
    EXPECT_EQ(result.Rank, 3);
    EXPECT_EQ(result.ClearTimeBonus, 30);
    EXPECT_EQ(result.EventBonus, 50);  // チリリ and シトト
    // Each division drops its fraction before the next step: 32 becomes 41 with 30 percent for the
    // time, then 61 with 50 for the event. A single division at the end would give 62.
    EXPECT_EQ(result.TotalMedalCount, 32 * 130 / 100 * 150 / 100);
    ASSERT_EQ(result.TreHun->size(), 1u);
    EXPECT_EQ(result.TreHun->at(0).Count, result.TotalMedalCount);

    Device bob{services};
    bob.Start("bob's device");
    Strengthen(1010);  // by 3030 together
    // Both sides of each limit: 18000 left gave rank 3 above, 12000 is the least for rank 2 and
    // 6000 the least for rank 1.
    const std::pair<int, int> ranks[] = {{17999, 2}, {12000, 2}, {11999, 1}, {6000, 1}, {5999, 0}};
    for (const auto& [timeLeft, rank] : ranks) {
        bob.Call<RunResponse>("Run", RunRequest{.QuestID = "QST6003001"});
        Run("QST6003001", bob.player);  // who lends his チリリ
        auto told = Cleared();
        // 5999 left means 240 seconds used, more than the 130 of Cleared, so the clock has to move
        // on by another 120.
        testTime = testTime.AddSeconds(120);
        told.ClearTime = timeLeft;
        told.TeamMemberCount = 1;
        told.TeamMemberUserIDs = {bob.player};
        const auto later = anna.Call<FinishTreHunResponse>("FinishTreHun", FinishTreHunRequest{told, {{10, 4, 1}}});
        const auto& medals = later.TreasureHunterResult;
        EXPECT_EQ(medals.Rank, rank) << timeLeft;
        // The 50 of her own characters and 20 for the borrowed one.
        EXPECT_EQ(medals.EventBonus, 70);
        EXPECT_EQ(medals.MultiBonus, 10);
        // Again each step drops its fraction. With rank 2 the 32 medals become 38, then 64, and 70
        // in the end.
        EXPECT_EQ(medals.TotalMedalCount, 32 * (100 + 10 * rank) / 100 * 170 / 100 * 110 / 100);
    }
}

TEST_F(Runs, FriendsAndStrangersLendTheirFavourites)
{
    const auto get = [&] { return anna.Call<GetAssistResponse>("GetAssist", GetAssistRequest{}); };
    const auto strangers = get().NonFollowUserAssistInfo;
    ASSERT_EQ(strangers.size(), 10u);
    const auto friendID = strangers[0].UserID;
    anna.Call<FollowResponse>("Follow", FollowRequest{friendID});
    // Whoever she follows moves from the strangers to the friends and still lends the same
    // character.
    const auto reply = get();
    ASSERT_EQ(reply.FollowUserAssistInfo.size(), 1u);
    EXPECT_EQ(reply.FollowUserAssistInfo[0].UserID, friendID);
    EXPECT_EQ(reply.FollowUserAssistInfo[0].Character->ID, strangers[0].Character->ID);
    for (const auto& lent : reply.NonFollowUserAssistInfo) {
        EXPECT_NE(lent.UserID, friendID);
        // Those offered are players with an account: each one's profile can be asked for and has a
        // name.
        const auto owner = anna.Account<Accounts::GetPlayerProfileResult>(
            "GetPlayerProfile", Accounts::GetPlayerProfileRequest{lent.UserID, {.DisplayName = true}});
        EXPECT_THAT(owner.PlayerProfile.DisplayName, Not(IsEmpty()));
    }
}

TEST_F(Runs, WhomABossFearsIsOfferedFirst)
{
    const service::Content content("content");
    const auto& quests = content.Tables.Get<Models::QuestMasterCatalogue>().Quests;
    const auto& heroes = content.Tables.Get<Models::CharacterCatalogue>();
    for (const char* boss : {"EMY9001001", "EMY9002001"}) {
        // The element that a boss fears is written at its quest, and the first quest that names
        // the boss is enough.
        const auto weakness =
            std::ranges::find(quests, boss, &Models::QuestMasterCatalogue::MasterData::BossEnemyID)->BossWeakElement;
        const auto reply = anna.Call<GetAssistResponse>("GetAssist", GetAssistRequest{.BossID = boss});
        // Demands only that all characters of the fitting element stand before the others; the
        // order within either part is free.
        EXPECT_TRUE(std::ranges::is_partitioned(reply.NonFollowUserAssistInfo, [&](const auto& lent) {
            return heroes.GetCharacter(lent.Character->ID)->Attributes == weakness;
        })) << boss;
    }

    std::vector<int> bonuses;
    for (const auto& lent :
         anna.Call<GetAssistResponse>("GetAssist", GetAssistRequest{.EventID = "EVN1000003"}).NonFollowUserAssistInfo) {
        const auto& id = lent.Character->ID;
        // What each of these characters brings at this event; any other counts as 0.
        bonuses.push_back(id == "CHR3066002" ? 50 : id == "CHR1073002" ? 30 : id == "CHR1008001" ? 20 : 0);
    }
    // Without this, a list in which all bring the same would pass as sorted.
    EXPECT_GT(bonuses.front(), bonuses.back());
    EXPECT_TRUE(std::ranges::is_sorted(bonuses, std::greater())) << "at a festival, who brings most";
}
