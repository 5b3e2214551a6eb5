#include <filesystem>

#include "game/ingame/run_finish.h"
#include "game/server/server_api.h"
#include "tests/ingame/in_a_run.h"
#include "tests/service/change_player.h"

using namespace Orvane;

namespace {

// A player who has won, and of whose run nobody hears at first.
class Untold : public InARun {
protected:
    Untold() : InARun(true) { StartAgain(); }

    RunEnd Win()
    {
        QuestHelper::SelectQuest(State().GetQuestByID(quest));
        stage->Run(ServerAPI::RunAsObservable({.QuestID = quest}));
        testTime = testTime.AddSeconds(130);
        RunEnd run{.ClearTime = 120, .Participants = {{.Mine = true, .Name = "ももた"}}};
        run.Counts.RunBonuses[0] = 100;
        return run;
    }
    // With what the device's disk holds now, as if its battery were empty.
    void StartAgain()
    {
        const auto disk = folder.path + "/disk" + std::to_string(++_starts);
        if (_starts > 1) std::filesystem::copy(data, disk);
        data = disk;
        const auto now = testTime.AddSeconds(Time().real);
        stage.reset();
        Start();
        testTime = now;
    }
    void ExpectResult(int clears)
    {
        stage->hand.Tap("TapToStart", 30);
        EXPECT_TRUE(Result().IsClear);
        EXPECT_GT(Result().Respond.QuestResult.YellowCoinReward, 0);
        EXPECT_GT(Result().Respond.QuestResult.Status->EXP, Result().PlayerLevel.Experience);
        EXPECT_EQ(State().CurrentUser.Quest.QuestRecords[quest].ClearCount, clears);
        GoBackTo("Menu_Quest");
    }
    void ExpectHome()
    {
        stage->hand.Tap("TapToStart", 30);
        stage->hand.WaitFor("Menu_Home", 30);
    }

    const std::string quest = "QST1001001";

private:
    int _starts = 0;
};

}

TEST_F(Untold, AVictoryOutlivesTheGameAndIsShownOnce)
{
    ExpectHome();
    KeepRun(Win());  // it is still being staged
    StartAgain();
    ExpectResult(1);
    StartAgain();
    ExpectHome();
}

TEST_F(Untold, AVictoryWaitsForServicesThatAreAway)
{
    using Trouble = service::Trouble;
    const std::pair<const char*, void (*)(Trouble&)> troubles[] = {
        {"ネットワークに接続できません", [](Trouble& now) { now.IsAbsent = true; }},
        {"タイムアウトしました", [](Trouble& now) { now.Delay = 1e6; }},  // though the server has counted it
        {"ただいまメンテナンス中です", [](Trouble& now) { now.IsInMaintenance = true; }},
        {"", [](Trouble& now) { now.LowestAppVersion = "99"; }},
    };
    ExpectHome();
    auto& hand = stage->hand;
    for (int clears = 0; const auto& [reason, begin] : troubles) {
        SCOPED_TRACE(reason);
        const auto run = Win();
        begin(services->Trouble);
        FinishRun(run).Subscribe().Detach();
        if (*reason) {
            hand.WaitFor("MessageBox/Yes", 60);
            hand.Expect(reason, "MessageBox/Message");
            hand.Tap("MessageBox/Yes");
            hand.WaitUntilGone("MessageBox");
            hand.WaitFor("MessageBox/Yes", 60);
            hand.Expect("もう一度、送りますか", "MessageBox/Message");
            services->Trouble = {};
            hand.Tap("MessageBox/No");
        } else {
            hand.Tap("UpdateVersionDialog/Close");
            services->Trouble = {};
        }
        ExpectResult(++clears);
    }
}

TEST_F(Untold, AFormerVictoryThatIsPutBackWinsNoOtherRun)
{
    ExpectHome();
    KeepRun(Win());
    const auto copy = data;
    StartAgain();
    ExpectResult(1);
    Win();  // but he only sets out
    service::Database(DatabaseIn(folder.path)).Run("DELETE FROM replies; DELETE FROM replies_1; DELETE FROM replies_2");
    data = copy;
    StartAgain();
    stage->hand.Tap("TapToStart", 30);
    Read("データが更新されました");
    ExpectHome();
    EXPECT_EQ(State().CurrentUser.Quest.QuestRecords[quest].ClearCount, 1);
}

TEST_F(Untold, WhatTheServerWillNeverTakeKeepsNobodyFromHome)
{
    ExpectHome();
    KeepRun(Win());
    ChangePlayer(folder, State().CurrentUser.UserID(), [](auto& player) { player.Notes.Run.reset(); });
    StartAgain();
    stage->hand.Tap("TapToStart", 30);
    Read("予期せぬエラーが発生しました");
    ExpectHome();
}
