#pragma once

#include "game/data/helpers/observable_queue_worker.h"
#include "game/ui/back_key_manager.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class HomeEventBanner;
class InvitationDialogLobby;
class LoginAnnounceWindow;
class LoginBonusDialog;
class Matching;
class MenuDialog;
class NoticeListDialog;
class PromoteReviewDialog;
class Telop;

// The first screen between the runs: the ways to all others, with badges where something waits, and what the player is
// told when he comes home.
//
// Two queues tell it, each one thing after another. The start queue runs once for each home scene and goes on while
// other menus show; the enable queue begins anew each time that home shows, with what is still due.
class HomeMenu : public ExclusiveButtonBlockUI, public ILoadableMenu, public IBackable {
public:
    void Initialize(const std::shared_ptr<Matching>& matching) { _matching = matching; }
    Stream<Unit> TryBackAsObservable() override;  // to the title, after a question
    Stream<Unit> InactiveAsObservable() override;
    Stream<Unit> ShowSubMenuToggle();

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override { _startQueue.Dispose(); }  // or it would go on with the next step

private:
    // ---- The screen (home_menu.cpp)
    void BindButtons();
    void FollowHost();
    Flow<Unit> Follow(std::string scene);
    Stream<Unit> OpenInvitationDialogLobby();
    void ShowBadges();

    // ---- What the player is told (home_news.cpp)
    using Step = Flow<Unit> (HomeMenu::*)();
    void EnqueueStart();
    void EnqueueDue();
    Flow<Unit> WaitUntilCalm();
    bool IsAway() const;
    Flow<Unit> ShowLoginBonus();
    Flow<Unit> JoinInvitingTeam();
    Flow<Unit> UpdateFollowData();
    Flow<Unit> TryShowLoginAnnounce();
    Flow<Unit> TryShowNotice();
    Stream<Unit> OpenNotices();
    Flow<Unit> ShowNoticeBadge();
    Flow<Unit> RequestReview();
    Flow<Unit> WaitUntilNothingCovers();
    Flow<Unit> TryShowClearedMissionTelop();
    Flow<Unit> TryShowReleaseHomeStageTelop();

    Ref<Button> OpenToQuestChoice, OpenToGacha, SubWindowButton, ToCharacterEdit, ToCharacterList, InviteButton,
        OpenNotificationWindow, ToMail;
    Ref<Entity> CharacterBadge, PartyBadge, SeasonPassBadge, ShopBadge, MailBadge, NotificationBadge, MissionBadge,
        GachaBadge;

    Ref<Orvane::LoginBonusDialog> LoginBonusDialog;
    int LoginBonusWaitFrame = 15;
    Ref<Entity> BlockObjectBeforeLoginBonus;  // until the bonus shows nothing else can be touched
    Ref<MenuDialog> menuDialog;
    Ref<NoticeListDialog> NotificationDialog;
    Ref<Orvane::InvitationDialogLobby> InvitationDialogLobby;
    Ref<Orvane::LoginAnnounceWindow> LoginAnnounceWindow;
    Ref<Orvane::PromoteReviewDialog> PromoteReviewDialog;
    Ref<Telop> ClearedMissionTelop, ReleaseHomeStageTelop;
    Ref<HomeEventBanner> HomeBanner;

    std::shared_ptr<Matching> _matching;
    bool _shouldShowAnnounce = false;
    bool _shouldShowNotice = false;
    bool _shouldShowTelop = false;
    ObservableQueueWorker _startQueue;
    std::optional<ObservableQueueWorker> _onEnableEventQueueWorker;
};

}
