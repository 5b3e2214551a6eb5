/*
 * Declares the title screen, whose methods are spread over several sources and share the state at
 * the end of the class. TryLogin leads through the terms to Login, and from there Proceed chooses
 * between home and the tutorial's run by the player's tutorial step. A download check that finds
 * something missing ends the flow with a dialog, and DownloadAndProceed resumes from what the
 * members have kept.
 */
#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "game/data/server/account.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Used here only inside Ref and shared_ptr, for which a declaration is enough. Sources that call
// their members need the full headers.
class DataDownloadMenu;
class LayoutViewer;
class Session;

// The title screen and the way from there to the home screen: terms, login, downloads, the game's data. Where the
// player has something to decide the way ends with a dialog, and its buttons take it up again.
class Title : public ExclusiveButtonBlockUI {
private:
    // ---- The screen (title.cpp)
    void OnStart() override;
    void BindButtons();
    void BindDialog(const Ref<Entity>& dialog, const Ref<Button>& open, const Ref<Button>& cancel,
                    const Ref<Button>& close);
    Flow<Unit> WelcomePlayer();
    static Flow<Unit> ReadHome();
    Flow<Unit> GoOn();
    static bool IsPassing();
    void ShowID();
    Flow<Unit> ClearCache();

    // ---- Terms and login (title_login.cpp)
    Flow<Unit> TryLogin();
    Flow<Unit> DownloadOthersData();
    void AskForAgreement();
    Flow<Unit> AgreeToTerms();
    Flow<Unit> ReadTerms();
    Flow<Unit> Login();
    Flow<Unit> OpenMaintenanceDialog();
    Flow<Unit> ConnectAccount();

    // ---- After the login (title_route.cpp)
    Flow<Unit> Proceed(TutorialStep step);
    Flow<Unit> StartTutorial();
    Flow<Unit> SkipTutorial();
    Flow<Unit> UpdateTutorialStep(TutorialStep step);
    // True means that nothing is missing and the caller may go on. False means that a dialog is
    // open and the caller must stop.
    Flow<bool> CheckDownload();
    Flow<bool> CheckTutorialDownload();
    // Takes its arguments by value, as they are used again after several waits.
    Flow<bool> IsComplete(std::string label, Ref<Entity> dialog, Ref<Label> size);
    Flow<Unit> Download(std::string label);
    Flow<Unit> DownloadAndProceed();
    Flow<Unit> CancelDownload();
    Flow<Unit> LoadGameData();
    // True means that the result scene has been entered, so the caller must return without
    // starting another transition.
    Flow<bool> EnterFormerResult();
    Flow<Unit> EnterHome();
    Flow<std::shared_ptr<Session>> StartRun(std::string questID);
    Flow<Unit> EnterTutorialRun();

    Ref<Animator> TitleAnimation;
    Ref<Button> TapToStart;
    Ref<Label> Version, ID;

    Ref<Entity> MenuDialog;
    Ref<Button> MenuOpen, MenuClose, ContactUsOpen, CashClearOpen, AccountConnectOpen;

    Ref<Entity> TermOfServiceDialog;
    Ref<Label> TermOfServiceCheckText;
    Ref<Button> TermOfServiceAgree, TermOfServiceDisagree, TermOfService, PrivacyPolicy;
    Ref<Entity> TermOfServiceCheckDialog;
    Ref<LayoutViewer> TermOfServiceCheckViewer;
    Ref<Button> TermOfServiceCheckDialogClose, TermOfServiceCheckDialogCloseX;
    Ref<Entity> TermOfServiceNoDialog;
    Ref<Button> TermOfServiceNoClose1, TermOfServiceNoClose2;

    Ref<Entity> MaintenanceDialog;
    Ref<Button> MaintenanceClose1, MaintenanceClose2;
    Ref<Label> MaintenanceTitle, MaintenanceEndTime;

    Ref<Entity> CacheClearDialog;
    Ref<Button> CacheClearExecute, CacheClearCancel, CacheClearClose;

    Ref<Entity> AccountConnectDialog;
    Ref<Button> AccountConnectClose1, AccountConnectClose2, AccountConnect;
    Ref<InputField> AccountID, AccountPassword;

    Ref<DataDownloadMenu> DownLoadWindow;
    Ref<Entity> DownloadDialog;
    Ref<Label> DownLoadSizeText;
    Ref<Button> StartDownloadButton, CancelDownloadButton, CloseDownloadButton;
    Ref<Entity> DownloadErrorDialog;
    Ref<Button> OKDownloadErrorButton, CloseDownloadErrorButton;

    Ref<Entity> TutorialDialog;
    Ref<Button> TutorialStartButton, TutorialSkipButton;
    Ref<Entity> TutorialDownloadDialog;
    Ref<Label> TutorialDownloadSizeText;
    Ref<Button> TutorialStartDownloadButton, TutorialDownloadCancelButton;

    Property<bool> _canTapToStart;
    // Set by IsComplete before it opens a dialog. DownloadAndProceed serves both download dialogs
    // and learns from it which label to fetch.
    std::string _currentDownloadLabel = "TitleDownloadable";           // of what the open dialog asks about
    // Until LoadGameData has run, its Status is newer than the one in CurrentUser. Login drops it.
    std::optional<Server::UpdateTutorialStepResponse> _tutorialReply;  // not yet stored: the game's data comes first
};

}
