/*
 * Keeps the team's menu in step with three sources: the member list, the current session and the
 * quest chosen in gv. Initialize() subscribes to the first two and OnStart() watches the third.
 * Whatever changes ends in UpdateHint(), which picks the one line of text below the team. What
 * hangs on a session lives in _room and is dropped when Enter() gets the next one, while the other
 * subscriptions last as long as the menu.
 */
#include "game/coop/team_detail_information_menu.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/rx/time.h"
#include "engine/ui/button.h"
#include "framework/rx/observable.h"
#include "game/coop/invitation_dialog.h"
#include "game/coop/player_information_for_team.h"
#include "game/data/helpers/texts.h"
#include "game/quest/quest_asset_loader.h"
#include "game/quest/quest_helper.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(TeamDetailInformationMenu, PlayerInformations, TeamCodeText, TeamCPText, VisibleToggle, VisibleRoot,
       InvitationDialog, LeaveSessionButton, DeckSelectButton, OpenToQuestChoice, CopyToClipboardButton,
       LeaveSessionText, NotSetAssistTextObject, QuestImage, QuestUnselected, QuestRemainingTimeRoot, QuestName,
       QuestRemainingTime, HintWords)

namespace {

// Joins the names of the members that pass the test: A and B give "AさんとBさん". Members whose details
// haven't arrived are left out, so the result can be empty although somebody passed.
template<class Test> std::string NamesOf(const Session& session, Test test)
{
    std::vector<std::string> names;
    for (const auto& [number, member] : session.Members().Items()) {
        if (test(*member) && member->PlayerDetail().HasValue()) {
            names.push_back(Format("{0}さん", member->PlayerDetail().Value().Name));
        }
    }
    return Join("と", names);
}

// Until the team can start.
std::string WhatIsMissing(const Session& session)
{
    // The checks run from the first need to the last: company, a quest, the player's own bell,
    // then the others'. Only the first one unmet is told.
    if (session.Members().Items().size() < 2) return "だれかをさそって、いっしょに走ろう。";
    if (!gv::Instance().SelectedTeamQuest) {
        if (session.IsHost().Value()) return "クエストを、えらんでください。";
        // Only those who can't choose the quest themselves get here, so the host is named to them.
        const auto host = NamesOf(session, [](const SessionMember& one) { return one.IsHost(); });
        return Format("{0}が、クエストをえらんでいます。", host);
    }
    if (!session.LocalMember().Value()->IsReady().Value()) return "準備ができたら、鐘を鳴らそう。";
    const auto late = NamesOf(session, [](const SessionMember& one) { return !one.IsReady().Value(); });
    // With only B not ready, the line ends in "あとは、Bさん。"
    return late.empty() ? "みんなの鐘が、そろいました。" : Format("みんなの鐘がそろったら、出発。あとは、{0}。", late);
}

}

// ---- Its life

void TeamDetailInformationMenu::Initialize(const std::shared_ptr<Matching>& matching,
                                           const std::shared_ptr<MultiTeamInformation>& multiTeamInformation)
{
    // Both are set before the first subscription, since StartWith() runs UpdateMembers() at once
    // and that reads them.
    _matching = matching;
    _multiTeamInformation = multiTeamInformation;
    multiTeamInformation->OnUpdated().StartWith({}).Subscribe([this](Unit) { UpdateMembers(); }).AddTo(this);
    matching->CurrentSession().Subscribe([this](const SessionPtr& session) { Enter(session); }).AddTo(this);
    matching->Expected.Subscribe([this](const std::string&) { UpdateHint(); }).AddTo(this);
    matching->OnMissed()
        .Subscribe([this](const std::string& name) { Say(Format("{0}さんは、来ませんでした。", name)); })
        .AddTo(this);
    SessionManager::Instance()
        .IsHost()
        .Subscribe([this](bool isHost) {
            VisibleRoot->SetActive(isHost);
            OpenToQuestChoice->Self().SetActive(isHost);
            LeaveSessionText->SetText(isHost ? "解散する" : "離脱する");
        })
        .AddTo(this);
}

void TeamDetailInformationMenu::Enter(const SessionPtr& session)
{
    // Ends the toggle's and the ready states' subscriptions to the former session, so the toggle
    // can't change a team that the player has left.
    _room.Clear();
    // Without this, NameWhoLeft() would take the former team's members for people who have just
    // left the new one.
    _names.clear();
    _news.clear();
    // No session means no team, so the flags that OnEnable() sets are taken back.
    if (!session) {
        gv::Instance().IsTeamPlay = false;
        gv::Instance().IsInTeamMenu = false;
        return;
    }
    // The toggle takes the session's state before it is listened to, so only later changes are
    // passed on to the session.
    VisibleToggle->SetIsOnSilently(session->IsVisible());
    VisibleToggle->OnValueChanged()
        .Subscribe([session](bool isVisible) { session->SetIsVisible(isVisible); })
        .AddTo(_room);
    session->OfAllMembers(&SessionMember::IsReady).Subscribe([this](const auto&) { UpdateReady(); }).AddTo(_room);
}

void TeamDetailInformationMenu::OnEnable()
{
    gv::Instance().IsTeamPlay = true;
    gv::Instance().IsInTeamMenu = true;
    // Checked on every enabling, so an assist chosen in the meantime takes the notice away.
    NotSetAssistTextObject->SetActive(!gv::Instance().AssistCharacter());
    TeamCodeText->SetText(gv::Instance().TeamCode());
}

void TeamDetailInformationMenu::OnStart()
{
    auto& sound = SoundPlayer::Instance();
    // Music that is already playing goes on instead of starting anew.
    if (!sound.IsPlayingBGM("bgm_home")) sound.PlayBGM("bgm_home");
    BindButtons();
    // Watches the value itself, so ShowQuest() follows whoever sets the quest.
    const auto quests = Observable::ObserveEveryValueChanged([] { return gv::Instance().SelectedTeamQuest; });
    quests.Subscribe([this](const Models::QuestPtr& quest) { ShowQuest(quest); }).AddTo(this);
    // The remaining time runs down without any event, so it is read again every second.
    Interval(1, 1, Clock::Real).Subscribe([this](std::int64_t) { ShowRemainingTime(); }).AddTo(this);
}

// ---- What it shows

void TeamDetailInformationMenu::UpdateMembers()
{
    const auto& players = _multiTeamInformation->PlayerInformations();
    const auto own = gv::Instance().CurrentUser.UserID();
    for (std::size_t i = 0; i < PlayerInformations.size(); ++i) {
        // There must be an entry for each place shown. The own ID decides which place bears the
        // player's own name.
        PlayerInformations[i]->SetData(players.at(i), players.at(i).PlayerID == own);
    }
    TeamCodeText->SetText(gv::Instance().TeamCode());
    TeamCPText->SetText(FormatNumber(_multiTeamInformation->TotalCP(), "N0"));
    // SetData() takes the ready mark from free places and never sets one, so the marks are brought
    // up to date afterwards.
    UpdateReady();
}

void TeamDetailInformationMenu::UpdateReady()
{
    // The member list can report before there is a session; then there is nobody to mark.
    const auto& session = _matching->CurrentSession().Value();
    if (!session) return;
    NameWhoLeft(*session);
    std::size_t place = 0;
    for (const auto& [number, member] : session->Members().Items()) {
        // Marks go to the places in the order of the session's members, and members beyond the
        // last place get none.
        if (place == PlayerInformations.size()) break;
        PlayerInformations[place++]->SetReady(member->IsReady().Value());
    }
    UpdateHint();
}

void TeamDetailInformationMenu::UpdateHint()
{
    const auto& session = _matching->CurrentSession().Value();
    if (!session) return;
    const auto& expected = _matching->Expected.Value();
    // News goes before a member on his way, and he before what is missing. So a departure is read
    // even while somebody is expected.
    HintWords->SetText(!_news.empty()      ? _news
                       : !expected.empty() ? Format("{0}さんが、むかっています。", expected)
                                           : WhatIsMissing(*session));
}

// For a moment, before the line goes on with what is missing.
void TeamDetailInformationMenu::Say(const std::string& news)
{
    constexpr double readIn = 4;  // seconds
    _news = news;
    UpdateHint();
    // A new message replaces the running timer, so it stays for its full four seconds and isn't
    // wiped by the end of the one before.
    _untilRead = Timer(readIn, Clock::Real).Subscribe([this](std::int64_t) {
        _news.clear();
        UpdateHint();
    });
}

// Compares the names noted last time with the members there now. If _names holds 1: A and 2: B and
// number 2 is gone, B is reported and _names becomes 1: A.
void TeamDetailInformationMenu::NameWhoLeft(const Session& session)
{
    // The old names are taken out first, so _names is built anew and each departure is told once.
    // If several left together, the last one's message stands.
    for (const auto& [number, name] : std::exchange(_names, {})) {
        if (!session.Members().Find(number) && !name.empty()) Say(Format("{0}さんが、チームをはなれました。", name));
    }
    for (const auto& [number, member] : session.Members().Items()) {
        if (member->PlayerDetail().HasValue()) _names[number] = member->PlayerDetail().Value().Name;
    }
}

void TeamDetailInformationMenu::ShowQuest(const Models::QuestPtr& quest)
{
    QuestUnselected->SetActive(!quest);
    QuestImage->Self().SetActive(quest != nullptr);
    QuestName->SetText(quest ? quest->Name : "");
    if (quest) QuestAssetLoader::LoadThumb(quest, QuestImage);
    // Run at once, so a new quest doesn't show the old one's time until the next second.
    ShowRemainingTime();
    UpdateHint();
}

void TeamDetailInformationMenu::ShowRemainingTime()
{
    const auto& quest = gv::Instance().SelectedTeamQuest;
    // No quest gives the same "-" as a quest without a time to show, and both hide the whole
    // display.
    const auto remaining = quest ? QuestHelper::QuestRemainingTime(*quest) : "-";
    QuestRemainingTimeRoot->SetActive(remaining != "-");
    QuestRemainingTime->SetText(remaining);
}

// ---- Its buttons

void TeamDetailInformationMenu::BindButtons()
{
    const auto canTap = MenuTransitionController::MayLeaveHome();
    const auto canTapAsHost = QuestHelper::MayStart();
    const auto open = [](const char* menu) {
        return [menu] { return MenuTransitionController::Instance().Open(menu); };
    };
    Bind(LeaveSessionButton, canTap, MenuButtonType::Common, [this] { return LeaveTeam(); });
    Bind(DeckSelectButton, canTap, MenuButtonType::Common, open("DeckSelect"));
    Bind(CopyToClipboardButton, canTap, MenuButtonType::Common, [this] { return CopyTeamCode(); });
    Bind(OpenToQuestChoice, canTapAsHost, MenuButtonType::Common, open("TeamQuest"));
    // Tied to the same condition as the quest choice and the invitations, so all three open and
    // close together.
    canTapAsHost.Subscribe([this](bool can) { VisibleToggle->SetInteractable(can); }).AddTo(this);
    for (const auto& player : PlayerInformations) {
        player->InitializeButton(ButtonBlock(), canTapAsHost, SessionManager::Instance().IsHost(),
                                 [this] { return InvitationDialog->Open(); });
    }
}

Flow<Unit> TeamDetailInformationMenu::LeaveTeam()
{
    // The question comes first, and the session is left only after the answer. The host is asked
    // about disbanding, the others about leaving.
    co_await MessageBox::Consent("確認", SessionManager::Instance().IsHost().Value()
                                             ? "チームを解散します。よろしいですか？"
                                             : "チームから離脱します。よろしいですか？");
    co_await _matching->LeaveFriendSession();
}

Stream<Unit> TeamDetailInformationMenu::CopyTeamCode()
{
    EtcHelper::CopyToClipboard(gv::Instance().TeamCode());
    return MessageBox::Confirm("コピー成功", "チームコードをコピーしました。", MenuButtonType::CloseWindow);
}

}
