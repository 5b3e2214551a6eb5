// The way from the login to the home screen, or for a new player to the tutorial's run.

#include "game/data/helpers/animations.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_loader.h"
#include "game/data/models/quest.h"
#include "game/data/models/stage.h"
#include "game/data/server/run.h"
#include "game/home/home_transitions.h"
#include "game/home/prologue.h"
#include "game/ingame/learned_lessons.h"
#include "game/ingame/run_finish.h"
#include "game/quest/tutorial_settings.h"
#include "game/server/error_handler.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/server/server_api.h"
#include "game/server/tracking_manager.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/title/data_download_menu.h"
#include "game/title/game_data_load.h"
#include "game/title/title.h"
#include "game/ui/fade_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/navigation.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

// Chooses the way by the tutorial step, which comes from the login's reply or from the tutorial
// dialog's start button.
Flow<Unit> Title::Proceed(TutorialStep step)
{
    const auto& option = gv::Instance().TitleTransitionOption;
    // A batch download was asked for beforehand, so it opens no size dialog and doesn't look at
    // the tutorial step.
    if (option && option->TitleRoll == TitleRoll::BatchDownload) {
        co_await Download(DownloadSettings::GetBatchDownloadLabel());
        co_return co_await EnterHome();
    }
    switch (step) {
        case TutorialStep::Login:
            co_await StartTutorial();
            // After StartTutorial the server has been told of the step Run, so the player goes on
            // just like one who logs in at that step. If the call fails, its exception prevents
            // this.
            [[fallthrough]];
        case TutorialStep::Run:
            if (co_await CheckTutorialDownload()) co_await EnterTutorialRun();
            break;
        case TutorialStep::Finish:
        case TutorialStep::Skip:
            if (co_await CheckDownload()) co_await EnterHome();
            break;
        // The step comes from the server's data, so a value without a case of its own is reported
        // instead of leaving the player on a title that does nothing.
        default:
            throw InvalidOperationException("there is no tutorial step " + std::to_string(static_cast<int>(step)));
    }
}

// ---- Tutorial

Flow<Unit> Title::UpdateTutorialStep(TutorialStep step)
{
    const Scoped overlay{OrvaneLoading::Show()};
    // Only kept for now. CurrentUser still holds the old step until LoadGameData takes the new one
    // over.
    _tutorialReply = co_await ServerAPI::UpdateTutorialStepAsObservable({step});
}

Flow<Unit> Title::StartTutorial()
{
    ForgetLessons();  // another player's, perhaps
    co_await UpdateTutorialStep(TutorialStep::Run);
}

Flow<Unit> Title::SkipTutorial()
{
    co_await UpdateTutorialStep(TutorialStep::Skip);
    // Counted only once the server has accepted the step, as a failed request throws before this
    // line.
    TrackingManager::Instance().TutorialComplete();
    if (co_await CheckDownload()) co_await EnterHome();
}

// ---- Downloads

Flow<bool> Title::CheckDownload()
{
    return IsComplete(DownloadSettings::GetTitleDownloadLabel(), DownloadDialog, DownLoadSizeText);
}

Flow<bool> Title::CheckTutorialDownload()
{
    return IsComplete(DownloadSettings::GetTutorialDownloadLabel(), TutorialDownloadDialog, TutorialDownloadSizeText);
}

// If something is missing the player is asked, and the dialog's buttons take up the way.
Flow<bool> Title::IsComplete(std::string label, Ref<Entity> dialog, Ref<Label> size)
{
    const Scoped overlay{OrvaneLoading::Show()};
    // Comes before the size is asked for, so that the size is reckoned with the updated catalogs.
    co_await OrvaneAssetsDownloader::UpdateCatalogs();
    const auto bytes = co_await OrvaneAssetsDownloader::GetDownloadSize(label);
    _currentDownloadLabel = label;
    TutorialDialog->SetActive(false);
    // With 0 bytes the caller goes on at once, with 1 or more the dialog opens. The cast to an
    // unsigned type below therefore never meets a negative number.
    if (bytes < 1) co_return true;
    size->SetText(EtcHelper::ByteToDataSizeString(static_cast<std::uint64_t>(bytes)));
    dialog->SetActive(true);
    co_return false;
}

Flow<Unit> Title::Download(std::string label)
{
    DownLoadWindow->SetActive(true);
    co_await DownLoadWindow->StartDownload(label);
}

Flow<Unit> Title::DownloadAndProceed()
{
    // Either download dialog may have led here, so both are hidden.
    DownloadDialog->SetActive(false);
    TutorialDownloadDialog->SetActive(false);
    co_await Download(_currentDownloadLabel);

    // A new player's CurrentUser still says Login after StartTutorial, while the reply says Run.
    // Going by the reply leads to the tutorial's run, going by CurrentUser would lead to home. A
    // player who logged in at the step Run has no reply, and CurrentUser is right.
    const bool isNewer = _tutorialReply && _tutorialReply->Status;
    const auto& status = isNewer ? *_tutorialReply->Status : gv::Instance().CurrentUser.Status;
    co_await (status.TutorialStep == TutorialStep::Run ? EnterTutorialRun() : EnterHome());
}

Flow<Unit> Title::CancelDownload()
{
    DownloadDialog->SetActive(false);
    co_await MessageBox::Confirm("ダウンロードキャンセル", "タイトルに戻ります");
    co_await EtcHelper::TransitionToTitle();
}

// ---- Leaving

Flow<Unit> Title::LoadGameData()
{
    auto& state = gv::Instance();
    // The status goes in ahead of the rest because GameData::Load reads the tutorial step: with
    // Login still in place, someone who has just skipped the tutorial would get no login bonuses.
    // The whole reply is stored after the tables are there.
    if (_tutorialReply && _tutorialReply->Status) state.CurrentUser.Status = *_tutorialReply->Status;
    co_await GameData::Load();
    if (_tutorialReply) co_await state.Store(*_tutorialReply);
}

// Who has won, and whose game or connection then ended, sees first what it has brought.
Flow<bool> Title::EnterFormerResult()
{
    if (!co_await FinishFormerRuns()) co_return false;
    gv::Instance().TitleTransitionOption.reset();
    co_await SceneTransitionController::Transition("Result", std::make_shared<FadeAnimationTransitionController>());
    co_return true;
}

Flow<Unit> Title::EnterHome()
{
    co_await LoadGameData();
    if (co_await EnterFormerResult()) co_return;
    if (!IsPassing()) {
        // WelcomePlayer has switched the animator off, and the start animation needs it.
        TitleAnimation->SetEnabled(true);
        co_await EtcHelper::PlayOneShot(TitleAnimation, "New_Title_Start_Animation");
        TitleAnimation->SetEnabled(false);
    }
    // Must come after IsPassing, which reads the option. If it stayed set, the next visit to the
    // title would take the same special way again.
    gv::Instance().TitleTransitionOption.reset();
    if (Prologue::IsDue()) co_return co_await SceneTransitionController::Transition("Prologue");
    co_await SceneTransitionController::Transition("Home", std::make_shared<TitleToHomeTransition>());
}

// Alone in a room, as every run is.
Flow<SessionPtr> Title::StartRun(std::string questID)
{
    const auto room = co_await SessionManager::Instance().MatchmakeSession({questID, MatchmakeLimitType::Four},
                                                                           MatchmakeSettings::CreateSoloMatchmake());
    // The room is joined before the server is told of the run. If this request fails,
    // EnterTutorialRun leaves the room again.
    const auto reply = co_await ServerAPI::RunAsObservable({.QuestID = questID, .TeamMemberCount = 1});
    if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);
    co_return room;
}

// Loads the tables for home as well as those for the run, since a former result may still take the
// player elsewhere. Quest and stage are selected before the room is joined, so a missing quest is
// reported while there is no room to leave.
Flow<Unit> Title::EnterTutorialRun()
{
    auto& state = gv::Instance();
    co_await LoadGameData();
    if (co_await EnterFormerResult()) co_return;
    co_await MasterLoader::LoadMastersForInGame();
    MasterLoader::ImportForInGame();

    const auto& questID = TutorialSettings::GetQuestID();
    const auto quests = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue");
    const auto quest = quests ? quests->GetQuest(questID) : nullptr;
    if (!quest) throw KeyNotFoundException("the tutorial's quest " + questID + " is missing");
    state.SelectedQuest = quest;
    state.SelectedStage = MasterLoader::GetMaster<Models::Stage>(quest->StageID);

    auto& sessions = SessionManager::Instance();
    std::exception_ptr failure;
    try {
        const auto room = co_await OrvaneLoading::OrvaneWaitForCompleted([this, questID] { return StartRun(questID); });
        co_await FadeController::Instance().IrisOut();
        // Reset only when the room is joined and the screen covered. A failure before that leaves
        // the option as it was.
        state.TitleTransitionOption.reset();
        co_return co_await room->LoadSceneAsync("InGame");
    } catch (...) {
        // Opening the iris has to be awaited, which a handler doesn't allow, so the cleanup
        // follows outside it.
        failure = std::current_exception();
    }
    // Who stays in the room can't enter another one, and what is covered nobody could read.
    sessions.StartLeaving(Session::DestroyCause::LeftSelf);
    // If StartRun fails, the iris hasn't closed yet and this is skipped. If loading the scene
    // fails, the screen is covered and must be opened before the error is passed on.
    if (FadeController::Instance().IsActiveIris()) co_await FadeController::Instance().IrisIn();
    std::rethrow_exception(failure);
}

}
