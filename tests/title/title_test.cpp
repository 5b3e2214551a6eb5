/*
 * Plays the way from the title to the home screen while network, content, disk or account give
 * trouble. A test starts the game through WayIn, brings about one failure, reads the message as a
 * player would, and often removes the cause to see that the game goes on. FarStore stands in for a
 * download server in the later tests. Causes are removed before the message is closed, because
 * closing it may set off the next attempt.
 */
#include "engine/app/content_store.h"
#include "game/server/backend_api.h"
#include "game/server/orvane_authenticator.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "game/ui/fade_controller.h"
#include "game/ui/resource_load_view.h"
#include "tests/title/way_in.h"

using namespace Orvane;

// Whatever fails on the way home, the player reads what it was and can go on.

TEST_F(WayIn, GoesOnWhenTheNetworkIsBack)
{
    Start();
    stage->hand.WaitFor("TapToStart", 20);
    services->Trouble.IsAbsent = true;
    stage->hand.Tap("TapToStart");
    Read("ネットワークに接続できません");
    Read("ネットワークに接続できません");  // the way back to the title needs it too
    services->Trouble.IsAbsent = false;
    ComeHome();
}

TEST_F(WayIn, SaysWhenMaintenanceEnds)
{
    Start();
    services->Trouble.IsInMaintenance = true;
    stage->hand.Tap("TapToStart", 20);
    stage->hand.WaitFor("MaintenanceDialog");
    stage->hand.Expect("鐘", "MaintenanceEndTime");
    // Maintenance has a dialog of its own, and the general error box must not come on top of it.
    EXPECT_FALSE(stage->World().FindByName("MessageBox"));
    services->Trouble.IsInMaintenance = false;
    stage->hand.Tap("MaintenanceClose1");
    ComeHome();
}

TEST_F(WayIn, LeadsARefusedPlayerBackToTheTitle)
{
    Start();
    stage->hand.WaitFor("TapToStart", 20);
    // Read after the wait for the title, because the ban needs the ID of the player who is logged
    // in by then.
    const auto player = BackendAPI::Current().PlayerID;
    services->Trouble.BannedPlayers = {player};
    stage->hand.Tap("TapToStart");
    stage->hand.WaitFor("MessageBox");
    services->Trouble.BannedPlayers.clear();
    stage->hand.Tap("OK");
    ComeHome();
}

TEST_F(WayIn, SurvivesADamagedTable)
{
    Start(ContentWith("tables/QSTCatalogue.asset.json", "{ \"Quests\": [ {"));
    // The second round shows that the first failure left the title usable, and the tap after the
    // loop shows the same for the second.
    for (int i = 0; i < 2; ++i) {
        stage->hand.Tap("TapToStart", 20);
        Read("予期せぬエラー");
    }
    stage->hand.Tap("TapToStart", 20);
}

TEST_F(WayIn, SaysHowToGoOnWithoutTheSavedLogin)
{
    // Start hands this path to the engine, so both the folder and the damaged file must be there
    // before it.
    data = folder.path;
    engine::WriteFile(data + "/preferences.dat", "damaged");
    Start();
    Read("「データ引き継ぎ」で続けられます");
    ComeHome();
}

TEST_F(WayIn, SaysThatTheGameIsDamaged)
{
    Start(ContentWith("templates/Templates/UI/CloseButton.json", std::nullopt));
    Read("もう一度インストールしてください");
}

TEST_F(WayIn, ReturnsToTheTitleIfTheHomeCourseFails)
{
    Start(ContentWith("scenes/HomeCourseEditor.json", std::nullopt));
    stage->hand.Tap("TapToStart", 20);
    Read("ホームの読み込みに失敗しました");
    // The title has to be back and answer a tap, even though the course fails once more.
    stage->hand.Tap("TapToStart", 20);
    stage->hand.WaitFor("MessageBox");
}

TEST_F(WayIn, OpensTheScreenAgainIfTheTutorialCantBegin)
{
    Start("content", false);
    for (int attempt = 0; attempt < 2; ++attempt) {  // without a room service
        stage->hand.Tap("TapToStart", 20);
        stage->hand.Tap("OK", 30);
        stage->hand.WaitUntilGone("MessageBox");
        // A fade or a session left over from the failed attempt would stand in the way of the next
        // one.
        EXPECT_FALSE(FadeController::Instance().IsActiveIris());
        EXPECT_FALSE(SessionManager::Instance().CurrentSession().Value());
    }
}

// ---- Downloads

namespace {

// Somewhere lie 5 MB that this device lacks.
struct FarStore : ContentStore {
    // Looked at while a download runs, so a test may set or clear it at any time; empty means that
    // downloads succeed.
    std::string failure;
    std::int64_t missing = 5 << 20;

    Stream<std::int64_t> SizeOf(const std::string&) override { return Return(missing); }
    Stream<std::vector<Location>> LocationsOf(const std::string&) override
    {
        return Return(std::vector<Location>{{"music", 1}, {"pictures", 2}});
    }
    Stream<Progress> Download(const Location&) override
    {
        // Steps 0 to 10 at 0.1 s make about a second for a location. A failure strikes at step 5,
        // before anything is taken off what is missing.
        return Interval(0, 0.1, Clock::Real).Take(11).Map([this](std::int64_t step) {
            if (step == 5 && !failure.empty()) throw RemoteProviderException(failure);
            // Half of the 5 MB goes with each finished location, so after both of them nothing is
            // missing.
            if (step == 10) missing -= 5 << 19;
            return Progress{5 << 19, (5 << 19) * step / 10};
        });
    }
};

}

TEST_F(WayIn, DownloadsWhatIsMissingIfThePlayerLikes)
{
    Start();
    SetDownloads(std::make_unique<FarStore>());
    auto& hand = stage->hand;
    hand.Tap("TapToStart", 20);
    hand.Expect("5.00MB", "DownLoadSizeText");
    hand.Tap("CancelDownloadButton");
    Read("タイトルに戻ります");

    // Declining has downloaded nothing, so the same question comes again.
    hand.Tap("TapToStart", 20);
    hand.Tap("StartDownloadButton");
    hand.Expect("2.50MB / 5.00MB", "DownloadProgressSizeText");
    hand.Tap("CompleteButton");
    hand.WaitFor("Menu_Home");
}

TEST_F(WayIn, ComesBackFromAFullDisk)
{
    Start();
    auto store = std::make_unique<FarStore>();
    // Taken before the pointer is moved away; the store itself stays where it is, so the reference
    // holds as long as the store lives.
    auto& failure = store->failure;
    SetDownloads(std::move(store));
    failure = "Unable to write data";
    stage->hand.Tap("TapToStart", 20);
    stage->hand.Tap("StartDownloadButton");
    stage->hand.Expect("空き容量が不足しています", "MessageBox/Message", 60);
    failure.clear();
    stage->hand.Tap("OK");
    // The download broke off in its first location, so the full 5 MB are still missing and the
    // question returns.
    stage->hand.Tap("TapToStart", 20);
    stage->hand.Tap("StartDownloadButton");
    stage->hand.Tap("CompleteButton");
    stage->hand.WaitFor("Menu_Home");
}

TEST_F(WayIn, DownloadsEverythingWithoutAQuestionWhenAskedInTheOptions)
{
    Start();
    stage->hand.WaitFor("TapToStart", 20);
    SetDownloads(std::make_unique<FarStore>());
    // Set before the title is loaded anew, so that it finds the wish on its start and asks
    // nothing.
    gv::Instance().TitleTransitionOption = {TitleRoll::BatchDownload};
    LoadSceneFile("Title");
    stage->hand.Tap("CompleteButton", 20);
    stage->hand.WaitFor("Menu_Home");
    // The wish is used up; otherwise a later return to the title would carry it out again.
    EXPECT_FALSE(gv::Instance().TitleTransitionOption);
}

// ---- The account

TEST_F(WayIn, TakesOverAnAccount)
{
    Start();
    auto& hand = stage->hand;
    hand.Tap("MenuOpen", 20);
    hand.Tap("AccountConnectOpen");
    // The player takes over the very account in use, which saves the test a second one.
    const auto& account = gv::Instance().Authenticator();
    hand.Type(account.AccountID(), "AccountID");
    hand.Type(account.AccountPassword(), "AccountPassword");
    hand.Tap("AccountConnect");
    Read("データの引き継ぎが完了しました");
    // Dialog and menu have to be gone before the title can be tapped.
    hand.WaitUntilGone("AccountConnectDialog");
    hand.Press("escape");
    hand.WaitUntilGone("MenuDialog");
    hand.Tap("TapToStart");
    hand.WaitFor("TermOfServiceDialog");  // whoever plays here now hasn't agreed yet
}
