/*
 * Checks what becomes of a victory that the server hasn't heard of, because the game was ended,
 * the services were away or the report was refused. Win starts a run at the server and makes up
 * its end, KeepRun stores it on the device, and StartAgain starts the game anew from a copy of the
 * disk. After the tap on the title the player sees either the result, through ExpectResult, or his
 * home, through ExpectHome. The clock, the services and the folder go on from start to start, and
 * so does what is stored.
 */
#include <filesystem>

#include "engine/app/preferences.h"
#include "game/ingame/run_finish.h"
#include "game/server/server_api.h"
#include "tests/ingame/in_a_run.h"
#include "tests/service/change_player.h"

using namespace Orvane;

namespace {

// A player who has won, and of whose run nobody hears at first.
class Untold : public InARun {
protected:
    // The first start of each test. With _starts at 1 nothing is copied, so the disk begins empty.
    Untold() : InARun(true) { StartAgain(); }

    RunEnd Win() { return Win(quest); }
    RunEnd Win(const std::string& which)
    {
        QuestHelper::SelectQuest(State().GetQuestByID(which));
        stage->Run(ServerAPI::RunAsObservable({.QuestID = which}));
        // The clock moves 130 s on, enough for the 120 s that the run is said to have taken.
        testTime = testTime.AddSeconds(130);
        RunEnd run{.ClearTime = 120, .Participants = {{.Mine = true, .Name = "ももた"}}};
        run.Counts.RunBonuses[0] = 100;
        return run;
    }
    // With what the device's disk holds now, as if its battery were empty.
    void StartAgain()
    {
        // Each start gets a folder of its own, and the former ones stay as they were, so a test
        // can go back to one of them. The copy is taken while the old stage still exists and holds
        // what was on the disk at that moment.
        const auto disk = folder.path + "/disk" + std::to_string(++_starts);
        if (_starts > 1) std::filesystem::copy(data, disk);
        data = disk;
        // Worked out before the old stage goes, with the time it has run, and set again after
        // Start. Otherwise the clock could fall back behind what the server has noted.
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
        // The status after the reward must exceed the experience the player had before, so the
        // result has to show a real gain.
        EXPECT_GT(Result().Respond.QuestResult.Status->EXP, Result().PlayerLevel.Experience);
        EXPECT_EQ(State().CurrentUser.Quest.QuestRecords[quest].ClearCount, clears);
        GoBackTo("Menu_Quest");
    }
    void ExpectHome(const std::string& word = "")
    {
        stage->hand.Tap("TapToStart", 30);
        // A message with this word has to be read before the home menu can come.
        if (!word.empty()) Read(word);
        stage->hand.WaitFor("Menu_Home", 30);
    }
    // Holds the player's ID, so it must be asked for while he is the current player.
    static std::string Key() { return "UntoldRun" + BackendAPI::Current().PlayerID; }
    void Change(const char* sql) { service::Database(DatabaseIn(folder.path)).Run(sql); }

    const std::string quest = "QST1001001";

private:
    int _starts = 0;
};

}

TEST_F(Untold, AVictoryOutlivesTheGameAndIsShownOnce)
{
    ExpectHome();
    // Stores the run without sending it. The next start has to find it there.
    KeepRun(Win());  // it is still being staged
    StartAgain();
    ExpectResult(1);
    StartAgain();
    ExpectHome();
}

TEST_F(Untold, AVictoryOutlivesAnUpdateOfTheGame)
{
    ExpectHome();
    KeepRun(Win());
    const auto kept = SecurePreferences().GetString(Key());
    // Takes off the first and last character: a list with one run, [{...}], becomes the bare
    // {...}. This is right only as long as a single run is kept.
    SecurePreferences().Set(Key(), Json(kept.substr(1, kept.size() - 2)));  // as it was when only one had room
    SecurePreferences().Save();
    StartAgain();
    ExpectResult(1);
}

TEST_F(Untold, AVictoryWaitsForServicesThatAreAway)
{
    using Trouble = service::Trouble;
    // Each entry has the words the player must read and a way to bring the trouble about. An empty
    // text stands for the dialog that asks for an update.
    const std::pair<const char*, void (*)(Trouble&)> troubles[] = {
        {"ネットワークに接続できません", [](Trouble& now) { now.IsAbsent = true; }},
        {"タイムアウトしました", [](Trouble& now) { now.Delay = 1e6; }},  // though the server has counted it
        {"ただいまメンテナンス中です", [](Trouble& now) { now.IsInMaintenance = true; }},
        {"", [](Trouble& now) { now.LowestAppVersion = "99"; }},
    };
    ExpectHome();
    auto& hand = stage->hand;
    // The count goes from 1 to 4, one for each trouble. It would jump if a report that the server
    // had already counted were counted again.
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
            // The first box gives the reason, the second asks whether to send again. He says no,
            // and the victory must still be shown after the next tap on the title.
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
    // The folder as it is with the victory still waiting. StartAgain works on a new one, so this
    // one isn't changed by it.
    const auto copy = data;
    StartAgain();
    ExpectResult(1);
    Win();  // but he only sets out
    // Without its stored replies the server can't simply repeat its old answer, and the run just
    // begun is the one an old report might wrongly win.
    Change("DELETE FROM replies; DELETE FROM replies_1; DELETE FROM replies_2");
    data = copy;
    StartAgain();
    ExpectResult(1);  // what it brought then
}

TEST_F(Untold, WhatTheServerWillNeverTakeIsSaidOnce)
{
    ExpectHome();
    KeepRun(Win());
    // The server forgets that a run was begun, so it has nothing the report could belong to.
    ChangePlayer(folder, State().CurrentUser.UserID(), [](auto& player) { player.Notes.Run.reset(); });
    StartAgain();
    ExpectHome("もう受けつけが終わっていました");
    StartAgain();
    ExpectHome();
}

TEST_F(Untold, AFaultOfTheServicesHoldsUpNeitherThePlayerNorHisOtherRuns)
{
    const std::string boss = "QST6001001";
    const auto startWithFault = [this] {
        StartAgain();
        // Has to follow the start, which would put the table back.
        Change("DROP TABLE statistics");  // where the score of a boss belongs; each start makes it anew
    };
    ExpectHome();
    KeepRun(Win(boss));
    // The second round shows that a failed report is kept and tried again, not dropped after one
    // message.
    for (int again = 0; again < 2; ++again) {
        startWithFault();
        ExpectHome("次に始めるときに、また届けます");
        EXPECT_NE(State().SelectedQuest->ID, boss) << "he hasn't chosen it";
    }
    KeepRun(Win());  // he plays on
    startWithFault();
    // The boss's run still comes first and fails. On the next start, with the same fault, the
    // other one gets its turn, as it needs no score of a boss.
    ExpectHome("次に始めるときに、また届けます");
    startWithFault();
    ExpectResult(1);
    // This time the table stays, so the run that failed three times is counted, and counted once.
    StartAgain();
    stage->hand.Tap("TapToStart", 30);
    EXPECT_EQ(Result().Quest->ID, boss);
    EXPECT_GT(Result().BossResult->BaseScore, 0);
    EXPECT_EQ(State().CurrentUser.Quest.QuestRecords[boss].ClearCount, 1);
}

TEST_F(Untold, AReportThatEndsTheGameDoesSoOnlyEveryOtherTime)
{
    ExpectHome();
    KeepRun(Win());
    StartAgain();
    stage->hand.Tap("TapToStart", 30);
    const auto isTold = [&] {
        return SecurePreferences().GetString(Key()).find("\"IsToldLate\":true") != std::string::npos;
    };
    // Small steps, for 20 s at most, so that the game is stopped close to the moment when the mark
    // is set and before the report is through.
    for (int frame = 0; frame < 2000 && !isTold(); ++frame) stage->Pass(0.01s);
    ASSERT_TRUE(isTold());
    StartAgain();
    // The mark is found on the disk, so this start leaves the report alone and the player gets in.
    // The one after it tries again.
    ExpectHome();
    StartAgain();
    ExpectResult(1);
}
