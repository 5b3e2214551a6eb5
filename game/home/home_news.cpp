/*
 * Tells the player the news of the day, each piece as a coroutine step in one of two queues.
 * EnqueueStart lines up the whole sequence for a new home scene, from the login bonus to the
 * ribbons; EnqueueDue lines up what is still due at each showing. The TryShow steps stand in both
 * queues, so they check their flag or stored count again when they run and update it once the news
 * counts as told. What one queue has told, the other then passes over.
 */
#include <algorithm>

#include "engine/rx/combine.h"
#include "framework/app/scenes.h"
#include "framework/prefs/player_prefs.h"
#include "framework/rx/alarm.h"
#include "game/coop/matching.h"
#include "game/data/due_news.h"
#include "game/data/master_loader.h"
#include "game/data/mission_data.h"
#include "game/data/models/quest.h"
#include "game/home/home_menu.h"
#include "game/home/login_announce_window.h"
#include "game/home/login_bonus_dialog.h"
#include "game/home/newcomer.h"
#include "game/home/notice_list_dialog.h"
#include "game/home/promote_review_dialog.h"
#include "game/home/seen_notices.h"
#include "game/home/telop.h"
#include "game/result/quest_result_params.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/shop/purchase/purchase_manager.h"
#include "game/state/gv.h"
#include "game/state/user_config.h"
#include "game/ui/deep_link_manager.h"

namespace Orvane {

namespace {

constexpr const char* Release_Home_Stage_Count_Key = "ReleaseHomeStageCountKey";

// Waits for the event that tells the end of what it starts. That may come at once.
template<class T> Stream<Unit> Until(const Stream<T>& end, const Stream<Unit>& start)
{
    // The filter swallows what start emits, so only end can satisfy First, while the merge still
    // subscribes to both. The order matters: end is listened to before start runs, or an event
    // fired at once would be missed and the queue would stand still.
    return Merge(end.ToUnit(), start.Filter([](Unit) { return false; })).First();
}

// Counts home quests whose release level is reached. At level 10, quests released at 1, 10 and 11
// give 2.
int OpenHomeStages()
{
    const auto master = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue");
    const int level = gv::Instance().CurrentUser.Status.LV;
    return static_cast<int>(std::ranges::count_if(master->Quests, [level](const auto& quest) {
        return quest->Type == Models::QuestType::Home && quest->ReleaseConditionLevel <= level;
    }));
}

}

void HomeMenu::EnqueueStart()
{
    const auto enqueue = [this](Step step) {
        // The coroutine is made only when the queue reaches this job, so each step sees the flags
        // as they are then and not as they were at the start.
        _startQueue.Enqueue([this, step] { return Stream<Unit>((this->*step)()); });
    };
    enqueue(&HomeMenu::WaitUntilCalm);
    enqueue(&HomeMenu::ShowLoginBonus);
    enqueue(&HomeMenu::JoinInvitingTeam);
    // Purchases are initialized before pending orders are processed, with a delay in between.
    _startQueue.Enqueue(&PurchaseManager::Initialize);
    _startQueue.Enqueue([] { return Alarm::Delay(3); });
    _startQueue.Enqueue(&PurchaseManager::ProcessPendingOrder);
    _startQueue.Enqueue([this] { return Start([this] { ShowBadges(); }); });  // it may have brought a mail
    enqueue(&HomeMenu::UpdateFollowData);
    _startQueue.Enqueue([this] {
        // Until now EnqueueDue leaves the ribbons out, so they can't overtake the login steps.
        // From here on every showing of home looks for them, even if there is no announcement to
        // show.
        _shouldShowTelop = true;
        return Stream<Unit>(TryShowLoginAnnounce());
    });
    enqueue(&HomeMenu::TryShowNotice);
    enqueue(&HomeMenu::RequestReview);
    enqueue(&HomeMenu::TryShowClearedMissionTelop);
    enqueue(&HomeMenu::TryShowReleaseHomeStageTelop);
}

void HomeMenu::EnqueueDue()
{
    // Builds a new worker in place of the former one, which OnDisable has already disposed.
    auto& queue = _onEnableEventQueueWorker.emplace();
    queue.Enqueue(&NextFrame);  // all that lies below home has woken then
    const auto enqueue = [&](bool isDue, Step step) {
        // This decides only whether the step is queued. The start queue may tell the same news
        // before its turn comes, which is why the step checks once more.
        if (isDue) queue.Enqueue([this, step] { return Stream<Unit>((this->*step)()); });
    };
    enqueue(_shouldShowAnnounce, &HomeMenu::TryShowLoginAnnounce);
    enqueue(_shouldShowNotice, &HomeMenu::TryShowNotice);
    // A ribbon cut off when home was hidden is ended here. It isn't played again, since its count
    // was stored before it began.
    ClearedMissionTelop->Stop();
    ReleaseHomeStageTelop->Stop();
    enqueue(_shouldShowTelop, &HomeMenu::TryShowClearedMissionTelop);
    enqueue(_shouldShowTelop, &HomeMenu::TryShowReleaseHomeStageTelop);
    if (gv::Instance().SceneParameter.GetHomeSceneParameter() == HomeSceneEnum::Invitation) {
        queue.Enqueue([this] { return OpenInvitationDialogLobby(); });
    }
}

Flow<Unit> HomeMenu::WaitUntilCalm()
{
    // Waits at least once, then again in full for as long as a transition runs. With 15 it looks
    // after 15, 30, 45 and so on.
    do {
        co_await Alarm::Delay(LoginBonusWaitFrame);
    } while (SceneTransitionController::IsInTransition());
}

Flow<Unit> HomeMenu::ShowLoginBonus()
{
    if (!gv::Instance().NeedShowLoginBonus) co_return;
    BlockObjectBeforeLoginBonus->SetActive(false);
    LoginBonusDialog->SetMailbox(&ToMail->Self());
    co_await Until(LoginBonusDialog->OnClose(), LoginBonusDialog->Open());
}

// Who came by a link goes on to the team that it names.
Flow<Unit> HomeMenu::JoinInvitingTeam()
{
    // The code is taken before the tutorial is checked. In the middle of the tutorial it is
    // therefore dropped, not kept for later.
    const auto teamCode = co_await DeepLinkManager::Instance().TakeInvitation();
    const auto step = gv::Instance().CurrentUser.Status.TutorialStep;
    if (step != TutorialStep::Skip && step != TutorialStep::Finish) co_return;
    co_await HandleExceptionNext(_matching->JoinFriendSession(teamCode));
}

Flow<Unit> HomeMenu::UpdateFollowData()
{
    // Both lists change only once the reply is there; until then gv keeps the former ones.
    const auto reply = co_await AskServer([] { return ServerAPI::GetFollowAndFollowerListAsObservable(); });
    gv::Instance().FollowersData = reply.UserFollowers;
    gv::Instance().FollowsData = reply.UserFollows;
}

// Who came by a link is at his team by now. He reads the news when he comes home.
bool HomeMenu::IsAway() const { return !Self().IsActive(); }

Flow<Unit> HomeMenu::TryShowLoginAnnounce()
{
    // If the player is away the flag stays set, and EnqueueDue queues the step again at the next
    // showing.
    if (!_shouldShowAnnounce || IsAway()) co_return;
    const auto shown = [this] {
        _shouldShowAnnounce = false;
        DueNews::SetShown(HomeNews::Announcements);
    };
    // The scene loader sets this value while it gathers the due announcements. If there are none,
    // they count as shown without a window. Otherwise the window receives the callback, and the
    // flag falls when it calls it.
    if (!gv::Instance().ExistsLoginAnnounceData) co_return shown();
    co_await Until(LoginAnnounceWindow->OnCompleteAction(), LoginAnnounceWindow->Open(shown));
}

// A list of reading matter is no welcome: a newcomer's opens by itself from the next day on.
Flow<Unit> HomeMenu::TryShowNotice()
{
    if (IsAway()) co_return;
    // The exchange clears the flag in the same step that reads it, so the other queue can't open
    // the list a second time. Whoever finds it cleared asks for the badge instead, without holding
    // up the queue for the server.
    if (!std::exchange(_shouldShowNotice, false)) {
        ShowNoticeBadge().Subscribe().AddTo(this);
        co_return;
    }
    DueNews::SetShown(HomeNews::Notices);
    if (!IsNewcomer()) co_await Until(NotificationDialog->OnClose(), OpenNotices());
}

Stream<Unit> HomeMenu::OpenNotices()
{
    NotificationBadge->SetActive(false);
    return NotificationDialog->Open();
}

Flow<Unit> HomeMenu::ShowNoticeBadge()
{
    const auto reply = co_await AskServer([] { return ServerAPI::GetInformationListAsObservable(); });
    const bool isReading = NotificationDialog->Self().IsActive();  // the other queue may have opened them
    NotificationBadge->SetActive(!isReading && SeenNotices::HasNews(reply.InformationTitles));
}

Flow<Unit> HomeMenu::RequestReview()
{
    const auto& result = gv::Instance().QuestResultParam;
    if (IsAway() || UserConfig::IsReviewPopupViewed() || !result || !result->IsClear) co_return;
    // The needed number itself is enough: if it were 5, four clears would return here and five
    // would go on.
    if (ClearCountWithoutTutorial() < InAppReviewSettings::GetClearNum()) co_return;
    // The queue doesn't wait for this dialog. The ribbon steps that follow do, because it is among
    // the covers they watch.
    PromoteReviewDialog->Open().Subscribe().AddTo(this);
    UserConfig::ReviewPopupViewed();
}

// A ribbon behind a dialog would be gone before anybody saw it.
Flow<Unit> HomeMenu::WaitUntilNothingCovers()
{
    // Looks once a frame until all four are closed, whichever queue or button opened them. A new
    // dialog that can hide the ribbons belongs in this list.
    const Ref<Entity> covers[] = {&LoginBonusDialog->Self(), &LoginAnnounceWindow->Self(), &NotificationDialog->Self(),
                                  &PromoteReviewDialog->Self()};
    while (std::ranges::any_of(covers, [](const auto& cover) { return cover->IsActive(); })) co_await NextFrame();
}

Flow<Unit> HomeMenu::TryShowClearedMissionTelop()
{
    co_await WaitUntilNothingCovers();
    // Asked after the wait, since the player may have left home in the meantime.
    if (IsAway()) co_return;
    const auto& missions = gv::Instance().Missions;
    const auto cleared = static_cast<int>(std::ranges::count_if(
        missions, [](const auto& mission) { return mission->UserMission.MissionStatus() == MissionState::Cleared; }));
    // Only a count above the stored one plays the ribbon. With 3 stored, 3 returns and 4 is stored
    // and played. A count that falls leaves the stored number as it is.
    if (cleared <= UserConfig::GetClearedMissionCount()) co_return;
    UserConfig::SetClearedMissionCount(cleared);
    co_await Until(ClearedMissionTelop->OnCompleteAction(), ClearedMissionTelop->PlayTelop());
}

Flow<Unit> HomeMenu::TryShowReleaseHomeStageTelop()
{
    co_await WaitUntilNothingCovers();
    if (IsAway()) co_return;
    namespace Prefs = PlayerPrefsStaticInstance;
    const int open = OpenHomeStages();
    // Without a stored value 1 is assumed, so the first open stage brings no ribbon and the second
    // does. The new number is saved before the ribbon plays, so the other queue finds nothing more
    // to tell.
    if (open <= Prefs::GetInt(Release_Home_Stage_Count_Key, 1)) co_return;
    Prefs::SetInt(Release_Home_Stage_Count_Key, open);
    Prefs::Save();
    co_await Until(ReleaseHomeStageTelop->OnCompleteAction(), ReleaseHomeStageTelop->PlayTelop());
}

}
