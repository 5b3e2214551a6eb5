/*
 * Runs the home screen itself: music, badges, buttons, the back question and the way into a host's
 * run. OnStart does what is needed once for the scene: it binds the buttons, listens to the host
 * and fills the start queue. OnEnable and OnDisable frame each showing: the first refreshes music
 * and badges and builds a new enable queue, the second stops that queue. Both queues share the
 * flags set in OnStart, and what each step needs to know about the player comes from gv.
 */
#include "game/home/home_menu.h"

#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "framework/app/quality_management.h"
#include "game/coop/invitation_dialog_lobby.h"
#include "game/data/due_news.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/models/character.h"
#include "game/home/home_event_banner.h"
#include "game/home/login_announce_window.h"
#include "game/home/login_bonus_dialog.h"
#include "game/home/notice_list_dialog.h"
#include "game/home/promote_review_dialog.h"
#include "game/home/telop.h"
#include "game/quest/quest_helper.h"
#include "game/sound/character_voice.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/state/schedule.h"
#include "game/ui/fade_controller.h"
#include "game/ui/menu_dialog.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(HomeMenu, OpenToQuestChoice, OpenToGacha, SubWindowButton, ToCharacterEdit, ToCharacterList, InviteButton,
       OpenNotificationWindow, ToMail, CharacterBadge, PartyBadge, SeasonPassBadge, ShopBadge, MailBadge,
       NotificationBadge, MissionBadge, GachaBadge, LoginBonusDialog, LoginBonusWaitFrame, BlockObjectBeforeLoginBonus,
       menuDialog, NotificationDialog, InvitationDialogLobby, LoginAnnounceWindow, PromoteReviewDialog,
       ClearedMissionTelop, ReleaseHomeStageTelop, HomeBanner)

namespace {

// The voice needs both a leader in the party and a noticeable mail at this moment. Without either
// the menu opens all the same.
Stream<Unit> OpenMail()
{
    const auto& state = gv::Instance();
    const auto leader = state.CurrentParty().LeaderCharacter();
    if (leader && !state.CurrentUser.GetNoticeableMails(OrvaneDateTime::Now()).empty()) {
        CharacterVoice(leader->Character()).Play(&Models::CharacterVoiceNames::PresentBoxOpenVoiceName);
    }
    return MenuTransitionController::Instance().Open("Mail");
}

// On the way out of the game there is nothing left to ask.
void CheckCalendar()
{
    // A changed day skips the event check: it runs only when the day check answers false.
    if (gv::TryInstance() && !EtcHelper::CheckDayChangedSinceLastScene()) EtcHelper::CheckNewEvent();
}

}

void HomeMenu::OnEnable()
{
    BackKeyManager::Instance().Add(this);
    CheckCalendar();
    auto& sound = SoundPlayer::Instance();
    // On the way back from another menu the tune may still be playing, and then it is left alone.
    if (!sound.IsPlayingBGM("bgm_home")) sound.PlayBGM("bgm_home");
    HomeBanner->SetActive(true);
    ShowBadges();
    EnqueueDue();
}

void HomeMenu::OnDisable()
{
    CheckCalendar();
    // Disposed but not reset, so the worker object outlives the job that may be running in it. The
    // next EnqueueDue replaces it. The arrow relies on OnEnable having run before.
    _onEnableEventQueueWorker->Dispose();  // a job of its own may be what leads away
}

void HomeMenu::OnStart()
{
    const bool isNewDay = gv::Instance().NeedShowLoginBonus;
    // ShowLoginBonus takes this block away again, but only if it finds NeedShowLoginBonus still
    // set. Nothing may clear that flag before the queue gets there.
    BlockObjectBeforeLoginBonus->SetActive(isNewDay);
    SessionManager::Instance().OnConnectedToMaster();
    BindButtons();
    FollowHost();
    // A new day makes both kinds of news due whatever DueNews says. The steps of both queues look
    // at these flags when they run, so they must be set before the start queue is filled.
    _shouldShowAnnounce = isNewDay || DueNews::Has(HomeNews::Announcements);
    _shouldShowNotice = isNewDay || DueNews::Has(HomeNews::Notices);
    EnqueueStart();
}

void HomeMenu::BindButtons()
{
    // Six buttons share this condition. The way to the quests asks QuestHelper instead, and the
    // notice list is bound without a condition.
    const auto canUseButtons = MenuTransitionController::MayLeaveHome();
    const auto bind = [&](const Ref<Button>& button, ButtonAction action) {
        Bind(button, canUseButtons, MenuButtonType::Common, std::move(action));
    };
    Bind(OpenToQuestChoice, QuestHelper::MayStart(), MenuButtonType::Common,
         [] { return MenuTransitionController::Instance().Open("Quest"); });
    bind(OpenToGacha, [] { return SceneParameter::ChangeTargetScene(SceneType::Gacha, {}); });
    bind(ToMail, &OpenMail);
    bind(ToCharacterEdit, [] { return SceneParameter::ChangeTargetScene(SceneType::CharacterEdit, {}); });
    bind(ToCharacterList, [] { return SceneParameter::ChangeTargetScene(SceneType::CharacterList, {}); });
    bind(SubWindowButton, [this] { return ShowSubMenuToggle(); });
    bind(InviteButton, [this] { return OpenInvitationDialogLobby(); });
    Bind(OpenNotificationWindow, MenuButtonType::OpenWindow, [this] { return OpenNotices(); });
}

Stream<Unit> HomeMenu::ShowSubMenuToggle() { return menuDialog->Open(); }

// In a team the host leads all members into the run.
void HomeMenu::FollowHost()
{
    // SwitchMap lets go of the former session as soon as another comes, so a team that was left
    // can't pull the player along. Without a session Never keeps the chain open for the next one.
    SessionManager::Instance()
        .CurrentSession()
        .SwitchMap([](const SessionPtr& session) {
            return session ? session->OnReceiveChangeSceneRequest() : Never<std::string>();
        })
        .FlatMap([this](const std::string& scene) { return Follow(scene); })
        .Subscribe()
        .AddTo(this);
}

// The scene name is taken by value: the coroutine still needs it after its first wait, when the
// caller's string may be gone.
Flow<Unit> HomeMenu::Follow(std::string scene)
{
    co_await FadeController::Instance().IrisOut();
    QualityManagement::Refresh();
    try {
        // The session is looked up only now, because the team may have broken up while the iris
        // closed. If so, or if loading throws, the code falls through to IrisIn. After a
        // successful load it returns with the cover still closed.
        if (const auto session = SessionManager::Instance().CurrentSession().Value()) {
            co_return co_await session->LoadSceneAsync(scene);
        }
    } catch (const std::exception& error) {
        LogError("the host's scene " + scene + ": " + error.what());
    }
    co_await FadeController::Instance().IrisIn();  // the host or the scene is gone: home goes on
}

Stream<Unit> HomeMenu::OpenInvitationDialogLobby()
{
    // A player already in a team gets that team's screen; only one without a team searches. The
    // invite button and the enable queue both come through here.
    if (gv::Instance().IsTeamPlay) return MenuTransitionController::Instance().Transition("TeamDetailInformation");
    return InvitationDialogLobby->Search();
}

void HomeMenu::ShowBadges()
{
    // NotificationBadge isn't in this table because it hangs on a server reply: ShowNoticeBadge
    // lights it and OpenNotices puts it out.
    const std::pair<Ref<Entity>, BadgeType> badges[] = {
        {SeasonPassBadge, BadgeType::SeasonPass}, {MissionBadge, BadgeType::Mission}, {MailBadge, BadgeType::Mail},
        {CharacterBadge, BadgeType::Character},   {ShopBadge, BadgeType::Shop},       {GachaBadge, BadgeType::Gacha}};
    for (const auto& [badge, type] : badges) badge->SetActive(EtcHelper::ShouldShowBadge(type));
    // Somebody new would like to run, and the player hasn't seen yet where parties are made.
    constexpr std::size_t party = 3;
    // With three characters 3 > 3 is false and the badge stays dark; a fourth is the first in
    // reserve.
    const bool hasReserve = gv::Instance().GetUserCharacters().size() > party;
    PartyBadge->SetActive(hasReserve && TipsUI::IsFirstVisit(Models::TipsSceneID::CharacterEdit));
}

Stream<Unit> HomeMenu::TryBackAsObservable()
{
    return MessageBox::Consent("タイトルへ戻る", "タイトルに戻りますがよろしいですか？").FlatMap([](Unit) {
        return SceneTransitionController::Transition("Title", std::make_shared<FadeColorTransitionController>());
    });
}

// Being hidden and then destroyed would give two signals; First lets one through and ends the
// stream.
Stream<Unit> HomeMenu::InactiveAsObservable() { return Merge(Self().Deactivated(), Self().Destroyed()).First(); }

}
