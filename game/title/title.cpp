/*
 * Sets up the title screen and connects its buttons. OnStart clears the former session, fills the
 * labels, binds the buttons and then takes one of two ways: the welcome animation, after which a
 * tap starts the login, or GoOn, which logs in without a tap. Both ways meet in TryLogin. Simple
 * dialog buttons only show or hide an entity, while those that start longer work return a flow
 * wrapped in HandleExceptionNext.
 */
#include "game/title/title.h"

#include "engine/app/content.h"
#include "engine/core/json.h"
#include "engine/object/template.h"
#include "engine/ui/button.h"
#include "framework/app/scenes.h"
#include "framework/assets/catalog_assets_manager.h"
#include "framework/rx/observable.h"
#include "game/data/helpers/animations.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/server/backend_auth_service.h"
#include "game/server/error_handler.h"
#include "game/server/exceptions.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/session/session_manager.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/state/user_config.h"
#include "game/title/data_download_menu.h"
#include "game/ui/layout_viewer.h"
#include "game/ui/outside_pages.h"
#include "game/ui/resource_load_view.h"

namespace Orvane {

FIELDS(Title, TitleAnimation, TapToStart, Version, ID, MenuDialog, MenuOpen, MenuClose, ContactUsOpen, CashClearOpen,
       AccountConnectOpen, TermOfServiceDialog, TermOfServiceCheckText, TermOfServiceAgree, TermOfServiceDisagree,
       TermOfService, PrivacyPolicy, TermOfServiceCheckDialog, TermOfServiceCheckViewer, TermOfServiceCheckDialogClose,
       TermOfServiceCheckDialogCloseX, TermOfServiceNoDialog, TermOfServiceNoClose1, TermOfServiceNoClose2,
       MaintenanceDialog, MaintenanceClose1, MaintenanceClose2, MaintenanceTitle, MaintenanceEndTime, CacheClearDialog,
       CacheClearExecute, CacheClearCancel, CacheClearClose, AccountConnectDialog, AccountConnectClose1,
       AccountConnectClose2, AccountConnect, AccountID, AccountPassword, DownLoadWindow, DownloadDialog,
       DownLoadSizeText, StartDownloadButton, CancelDownloadButton, CloseDownloadButton, DownloadErrorDialog,
       OKDownloadErrorButton, CloseDownloadErrorButton, TutorialDialog, TutorialStartButton, TutorialSkipButton,
       TutorialDownloadDialog, TutorialDownloadSizeText, TutorialStartDownloadButton, TutorialDownloadCancelButton)

namespace {

// The code of the exception that ClearCache throws when the downloader reports that clearing
// didn't succeed.
constexpr int cacheNotCleared = 41005;

// What the last player or the last session has left behind.
void ClearFormerSession()
{
    ResourceLoadView::Instance().Clear();
    GlobalCatalogAssetsManager::Clear();
    OrvaneAssetsDownloader::ClearUnusedAssets();
    SessionManager::Instance().StartLeaving(Session::DestroyCause::LeftSelf);

    auto& state = gv::Instance();
    state.NoCheckLeaveHome = false;
    state.LastLeaveHomeTime = OrvaneDateTime::Now();
}

}

void Title::OnStart()
{
    ClearFormerSession();
    SoundPlayer::Instance().PlayBGM("bgm_title");
    Version->SetText("アプリver. " + Engine::Current().Settings().version);
    ShowID();
    BindButtons();
    ReadHome().Subscribe().AddTo(this);

    // No option, or one with the role Title, is a plain visit and gets the welcome. Other roles,
    // such as BatchDownload or TutorialComplete, lead straight to GoOn.
    const auto& option = gv::Instance().TitleTransitionOption;
    if (!option || option->TitleRoll == TitleRoll::Title) {
        WelcomePlayer().Subscribe().AddTo(this);
    } else {
        // The player has said already where he wants to go. If that fails he can start as ever.
        _canTapToStart.Set(true);
        ButtonBlock().Run({[this] { return HandleExceptionNext(GoOn()); }});
    }
}

// The tap is let through only after the animation has played to its end. The animator is off from
// then on, so EnterHome has to enable it before it can play the start animation.
Flow<Unit> Title::WelcomePlayer()
{
    co_await EtcHelper::PlayOneShot(TitleAnimation, "New_TitleAnimation");
    TitleAnimation->SetEnabled(false);
    _canTapToStart.Set(true);
    SoundPlayer::Instance().PlayTitleCall();
}

// Home has fifty templates. While the player looks at the title there is time for one in each frame.
Flow<Unit> Title::ReadHome()
{
    const auto home = Json::Parse(ReadContent("scenes", "Home"), "scenes/Home");
    for (const auto& address : home["templates"].Items()) {
        // Waiting before each lookup spreads the work: three addresses take three frames, and none
        // is looked up in the frame that parses the scene.
        co_await NextFrame();
        FindTemplate(address.AsString());
    }
}

// He must have come before he can leave. Who has just won his first run only passes, and sees no more than the sky.
Flow<Unit> Title::GoOn()
{
    // WelcomePlayer, which switches the animator off, doesn't run on this route, so there is no
    // need to enable it here.
    if (IsPassing()) TitleAnimation->Play("Away");
    std::exception_ptr failure;
    try {
        co_await Observable::WaitForFalse(&SceneTransitionController::IsInTransition);
        // Awaited inside the try, so that a failure anywhere in the login, the downloads or the
        // entering of home lands in the handler below.
        co_return co_await TryLogin();
    } catch (...) {
        failure = std::current_exception();
    }
    TitleAnimation->Play("Back");
    // Passed on after the title is back in view, so the HandleExceptionNext in OnStart still gets
    // the error.
    std::rethrow_exception(failure);
}

bool Title::IsPassing()
{
    const auto& option = gv::Instance().TitleTransitionOption;
    return option && option->TitleRoll == TitleRoll::TutorialComplete;
}

// Before the terms are agreed to, the label ends after the colon. AgreeToTerms calls this again,
// and the ID then appears without a restart of the scene.
void Title::ShowID()
{
    const bool isKnown = UserConfig::IsTermOfServiceAgreed();
    ID->SetText("プレイヤーID: " + (isKnown ? BackendAuthService::Instance().BackendID() : ""));
}

// Any of the buttons may be missing.
void Title::BindDialog(const Ref<Entity>& dialog, const Ref<Button>& open, const Ref<Button>& cancel,
                       const Ref<Button>& close)
{
    // Makes handlers: show(true) gives one that opens the dialog, show(false) one that hides it.
    // The dialog is captured by value, because the handlers live on after this method's reference
    // parameters are gone.
    const auto show = [dialog](bool shown) { return [dialog, shown] { dialog->SetActive(shown); }; };
    if (open) Bind(open, MenuButtonType::OpenWindow, show(true));
    if (cancel) Bind(cancel, MenuButtonType::Cancel, show(false));
    if (close) Bind(close, MenuButtonType::CloseWindow, show(false));
}

void Title::BindButtons()
{
    using enum MenuButtonType;
    // The binding takes _canTapToStart as its condition, which holds the tap back during the
    // welcome. GameStart is a MenuButtonType here, brought in by the using enum above.
    Bind(TapToStart, _canTapToStart, GameStart, [this] { return HandleExceptionNext(TryLogin()); });

    BindDialog(MenuDialog, MenuOpen, {}, MenuClose);
    // The URL is read when the button is tapped, not when it is bound, so a value set in the
    // meantime counts.
    Bind(ContactUsOpen, OpenWindow, [] { return OpenOutside(gv::Instance().ContactUsURL + "?" + SupportQuery()); });
    BindDialog(AccountConnectDialog, AccountConnectOpen, AccountConnectClose1, AccountConnectClose2);
    Bind(AccountConnect, Common, [this] { return HandleExceptionNext(ConnectAccount()); });
    BindDialog(CacheClearDialog, CashClearOpen, CacheClearCancel, CacheClearClose);
    Bind(CacheClearExecute, Ok, [this] { return HandleExceptionNext(ClearCache()); });

    Bind(TermOfService, OpenWindow, [this] { return HandleExceptionNext(ReadTerms()); });
    Bind(TermOfServiceAgree, Ok, [this] { return HandleExceptionNext(AgreeToTerms()); });
    // Nothing is recorded on refusal. The next tap on the start runs TryLogin again, which finds
    // the terms still open and asks once more.
    Bind(TermOfServiceDisagree, Cancel, [this] {
        TermOfServiceNoDialog->SetActive(true);
        TermOfServiceDialog->SetActive(false);
    });
    Bind(PrivacyPolicy, Ok, [] { return OpenOutside(gv::Instance().PrivacyPolicyURL); });
    // Both buttons bring back the terms dialog, which ReadTerms hid when it showed the full text.
    for (const auto& close : {TermOfServiceCheckDialogClose, TermOfServiceCheckDialogCloseX}) {
        Bind(close, CloseWindow, [this] {
            TermOfServiceDialog->SetActive(true);
            TermOfServiceCheckDialog->SetActive(false);
        });
    }
    // BindDialog takes one close button, so a dialog with two of them is bound twice. The empty
    // references are skipped there.
    BindDialog(TermOfServiceNoDialog, {}, {}, TermOfServiceNoClose1);
    BindDialog(TermOfServiceNoDialog, {}, {}, TermOfServiceNoClose2);
    BindDialog(MaintenanceDialog, {}, {}, MaintenanceClose1);
    BindDialog(MaintenanceDialog, {}, {}, MaintenanceClose2);

    Bind(StartDownloadButton, Ok, [this] { return HandleExceptionNext(DownloadAndProceed()); });
    // Cancelling here returns to the title through CancelDownload. The tutorial's cancel button
    // further down merely hides its dialog.
    Bind(CancelDownloadButton, Cancel, [this] { return CancelDownload(); });
    Bind(CloseDownloadButton, CloseWindow, [this] { return CancelDownload(); });
    BindDialog(DownloadErrorDialog, {}, {}, CloseDownloadErrorButton);
    Bind(OKDownloadErrorButton, Ok, [this] { DownloadErrorDialog->SetActive(false); });

    // Enters the route at Login, so the server is told of the step Run before the tutorial's
    // download is checked.
    Bind(TutorialStartButton, Ok, [this] { return HandleExceptionNext(Proceed(TutorialStep::Login)); });
    Bind(TutorialSkipButton, Cancel, [this] { return HandleExceptionNext(SkipTutorial()); });
    Bind(TutorialStartDownloadButton, Ok, [this] { return HandleExceptionNext(DownloadAndProceed()); });
    BindDialog(TutorialDownloadDialog, {}, TutorialDownloadCancelButton, {});
}

// The dialog is hidden first and so is gone whether or not clearing succeeds. The co_return makes
// this a coroutine, so the exception travels through the flow to HandleExceptionNext instead of
// being thrown at the button's handler.
Flow<Unit> Title::ClearCache()
{
    CacheClearDialog->SetActive(false);
    if (!OrvaneAssetsDownloader::CacheClear()) throw OrvaneClientBaseException(cacheNotCleared);
    co_return;
}

}
