/*
 * Brings a team together and gets it ready: making, entering and leaving its room, sharing its
 * quest and agreeing on the start. CreateFriendSession and EnterTeam both end in
 * OnJoinTeamSession, which hangs its subscriptions on _room, so that they go with the room. From
 * there Status swings between recruiting and matchmaking as IsAllReadied changes. The host sends
 * the quest ID, the settings and the seconds; host and guests alike take the quest from the
 * session in TakeTeamQuest. ToggleReady and Expect change the player's own readiness, on which the
 * start depends.
 */
#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "framework/rx/observable.h"
#include "game/coop/invitation/join_request_notification.h"
#include "game/coop/matching.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/quest/quest_helper.h"
#include "game/server/ask_server.h"
#include "game/server/exceptions.h"
#include "game/server/server_api.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"

// How a team comes together and gets ready.
namespace Orvane {

namespace {

// What the room service says has a message of its own. Everything else is unexpected.
template<class T> Stream<T> CodedForJoining(const Stream<T>& source)
{
    return source.CatchAll([](const std::exception_ptr& error) -> std::optional<Stream<T>> {
        // The root is looked at, since the error may come wrapped. One from the room service goes
        // on unchanged, and another becomes 30000.
        if (As<OrvaneNetplayBaseException>(GetRootCauseException(error))) return std::nullopt;
        throw OrvaneClientBaseException(30000);
    });
}

// What the player has chosen for himself doesn't count in a team. Who finds none keeps it.
void ForgetQuests()
{
    gv::Instance().SelectedQuest = nullptr;
    gv::Instance().SelectedTeamQuest = nullptr;
}

Flow<SessionPtr> MakeTeam(std::string teamCode)
{
    // The room comes first: if the server call fails, it already stands, and CreateFriendSession
    // has to leave it.
    const auto session = co_await SessionManager::Instance().CreateTeamSession({teamCode});
    const auto reply =
        co_await ServerAPI::CreateAsObservable({.UserID = gv::Instance().CurrentUser.UserID(), .TeamCode = teamCode});
    gv::Instance().HostInviteKey = reply.Key;
    JoinRequestNotification::Instance().SetObserveTeam(teamCode);
    co_return session;
}

}

Stream<Unit> Matching::JoinLobby()
{
    return CodedForJoining(OrvaneLoading::OrvaneWaitForCompleted([] { return SessionManager::Instance().JoinLobby(); }))
        .ToUnit();
}

Stream<Unit> Matching::CreateFriendSession(std::string teamCode)
{
    const auto made = OrvaneLoading::OrvaneWaitForCompleted([teamCode] {
                          return MakeTeam(teamCode);
                      }).Rethrow<std::exception>([](const auto&) { return OrvaneClientBaseException(36004); });
    return HandleExceptionNext(made)
        .CatchAll([this](const std::exception_ptr&) {
            // Leaves the half-made room and then gives nothing, so the steps below don't run for a
            // team that failed.
            return std::optional(LeaveFriendSession().FlatMap([](Unit) { return Empty<SessionPtr>(); }));
        })
        .Map([this, teamCode](const SessionPtr& session) {
            ForgetQuests();
            OnJoinTeamSession(teamCode, session);
        });
}

Stream<Unit> Matching::JoinFriendSession(std::string teamCode)
{
    return EnterTeam(teamCode, [teamCode] { return SessionManager::Instance().JoinTeamSession({teamCode}); });
}

Stream<Unit> Matching::MoveToFriendSession(std::string teamCode)
{
    return EnterTeam(teamCode,
                     [teamCode] { return Stream<SessionPtr>(SessionManager::Instance().MoveToTeam({teamCode})); });
}

Stream<Unit> Matching::EnterTeam(std::string teamCode, Function<Stream<SessionPtr>()> way)
{
    return CodedForJoining(OrvaneLoading::OrvaneWaitForCompleted(way)).Map([this, teamCode](const SessionPtr& session) {
        ForgetQuests();
        OnJoinTeamSession(teamCode, session);
    });
}

Stream<SessionPtr> Matching::GetOrCreateFriendSession()
{
    if (IsTeamMatch()) return Return(CurrentSession().Value());
    return CreateFriendSession(TeamCodeGenerator::Generate()).Map([this](Unit) { return CurrentSession().Value(); });
}

Stream<Unit> Matching::LeaveFriendSession()
{
    // Gives a value whether leaving succeeds, fails or reports nothing, because callers hang their
    // next step on it with FlatMap.
    return SessionManager::Instance()
        .LeaveSession(Session::DestroyCause::LeftSelf)
        .ToUnit()
        .CatchAll([](const std::exception_ptr&) { return std::optional(ReturnUnit()); })
        .DefaultIfEmpty({});
}

void Matching::OnJoinTeamSession(const std::string& teamCode, const SessionPtr& session)
{
    TeamCodeHolder::Set(teamCode);
    // Set before FollowReadiness, which may move it on at once to MatchmakingTeam if all are
    // ready.
    Status.Set(MatchingStatus::RecruitingTeamMember);
    RemainingTime.Set(Game_Start_Wait_Time);
    session->OnDestroySession().Subscribe([this](auto cause) { OnLeftSession(cause); }).AddTo(_room);
    FollowReadiness(session);
    if (session->IsHost().Value()) {
        LeadTeam(session);
    } else {
        FollowTeam(session);
    }
    // A newer ID drops the lookup of an older one that still waits for its end time.
    session->SelectedQuestID()
        .SwitchMap([this](const std::string& id) { return TakeTeamQuest(id); })
        .Subscribe()
        .AddTo(_room);
}

void Matching::FollowReadiness(const SessionPtr& session)
{
    session->IsAllReadied()
        .Subscribe([this, session](bool isAllReadied) {
            session->SetIsOpen(!isAllReadied);  // who came now would be taken along unasked
            if (isAllReadied) {
                // Without the player himself: a team of three gives 2.
                gv::Instance().LastGameFriendCount = _memberCount.Value() - 1;
                // StartMatchmake puts the settings and the full 30 seconds in place before Status
                // changes, so _wasMatched isn't worked out from old values.
                if (session->IsHost().Value()) StartMatchmake();
                Status.Set(MatchingStatus::MatchmakingTeam);
            } else {
                Status.Set(MatchingStatus::RecruitingTeamMember);
                // Not all are ready any more, so the clock stops and the next attempt has the full
                // time again.
                _countdown = Subscription();
                RemainingTime.Set(Game_Start_Wait_Time);
            }
        })
        .AddTo(_room);
}

// The host says how the team plays, what it plays and how long it still waits. A boss who leaves by the clock is played
// no more, and the team chooses anew.
void Matching::LeadTeam(const SessionPtr& session)
{
    gv::Instance()
        .MatchmakeSettings
        .Subscribe([this](const Orvane::MatchmakeSettings& settings) {
            if (const auto own = LocalPlayer()) own->SetHopeLimitType(settings);
        })
        .AddTo(_room);
    Observable::ObserveEveryValueChanged([] {
        // Compares IDs and not pointers: TakeTeamQuest may put in a copy with another end date,
        // which is no new choice.
        const auto& quest = gv::Instance().SelectedTeamQuest;
        return quest ? quest->ID : std::string();
    })
        .Subscribe([session](const std::string& questID) {
            if (!questID.empty()) session->SetQuestID(questID);
        })
        .AddTo(_room);
    TellSeconds(session);
    Interval(1, 1, Clock::Real)
        .Filter([](std::int64_t) {
            const auto& quest = gv::Instance().SelectedTeamQuest;
            // An end equal to now counts as over. The empty ID comes back through TakeTeamQuest,
            // which clears the quest, and then this is false again.
            return quest && quest->GetEndDate <= OrvaneDateTime::Now();
        })
        .Subscribe([session](std::int64_t) { session->SetQuestID(""); })
        .AddTo(_room);
}

void Matching::FollowTeam(const SessionPtr& session)
{
    for (const auto& [number, member] : session->Members().Items()) {
        if (!member->IsHost()) continue;
        member->IsMatching()
            .Subscribe([this](bool isMatching) {
                // Whether to search comes from the host, team play from this device.
                MatchmakeSettings.Set(Orvane::MatchmakeSettings(isMatching, gv::Instance().IsTeamPlay));
            })
            .AddTo(_room);
    }
    session->OnNotifyMatchingTime().Subscribe([this](int seconds) { RemainingTime.Set(seconds); }).AddTo(_room);
}

Flow<Unit> Matching::TakeTeamQuest(std::string questID)
{
    auto& state = gv::Instance();
    const auto master = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue");
    auto quest = master && !questID.empty() ? master->GetQuest(questID) : nullptr;
    // An ID that isn't in the master, or no master at all, changes nothing; an empty ID goes on
    // and clears the quest.
    if (!quest && !questID.empty()) co_return;
    if (quest) {
        const auto end = co_await QuestHelper::GetQuestEndTime(*quest);
        if (end != quest->GetEndDate) {  // it is played in certain hours only
            // The master's quest is shared and const, so the other end date goes into a copy.
            auto present = *quest;
            present.GetEndDate = end;
            quest = std::make_shared<const Models::Quest>(std::move(present));
        }
    }
    state.SelectedTeamQuest = quest;
    state.SelectedQuestProperty.Set(quest);
    if (quest) QuestHelper::SelectQuest(quest);
}

void Matching::StartMatchmake()
{
    const auto& session = CurrentSession().Value();
    MatchmakeSettings.Set(gv::Instance().MatchmakeSettings.Value());
    const auto& settings = MatchmakeSettings.Value();
    // Strangers can find the room only if the settings ask for a search. With IsTeamMatching set
    // the visibility is left as it is.
    if (!settings.IsTeamMatching) session->SetIsVisible(settings.IsMatching);
    RemainingTime.Set(Game_Start_Wait_Time);
    _countdown = Countdown(session).Subscribe([this](int seconds) { RemainingTime.Set(seconds); });
}

Stream<Unit> Matching::ToggleReady()
{
    // From NotReady he gets ready, from MaybeReady he goes back, and once Ready is reached a tap
    // has no effect.
    const auto own = LocalPlayer();
    if (!own) return ReturnUnit();
    auto& sound = SoundPlayer::Instance();
    switch (own->CurrentReadyState().Value()) {
        case SessionMember::ReadyState::NotReady:
            sound.PlaySFX("se_menu_tap_matching");
            // ExecuteMatchmake has already made sure that there is a quest to look into.
            if (QuestHelper::IsQuestUnlocked(*gv::Instance().SelectedQuest)) {
                own->Ready();
                return ReturnUnit();
            }
            // The host is told before leaving, as there is no room to send through afterwards.
            CurrentSession().Value()->NotifyError(Session::ErrorCause::QuestLocked, Session::Receivers::Host);
            return LeaveFriendSession().FlatMap(
                [](Unit) { return MessageBox::Error(ErrorMessages::Get(26000).Message, "エラー"); });
        case SessionMember::ReadyState::MaybeReady:
            sound.PlaySFX("se_menu_tap_cancel");
            own->ReadyCancel();
            return ReturnUnit();
        case SessionMember::ReadyState::Ready:
            break;
    }
    return ReturnUnit();
}

// He needs a moment, and the team doesn't leave before him: the host's bell is silent meanwhile.
void Matching::Expect(const std::string& userID, const std::string& name)
{
    constexpr double longestWay = 6;  // seconds
    const auto own = LocalPlayer();
    if (!own) return;
    const auto session = CurrentSession().Value();
    // If a second guest is let in during the first one's way, readiness is already cancelled; the
    // old true keeps it from being forgotten.
    _hasRung = _hasRung || own->IsReady().Value();  // perhaps before another one, who is still on his way
    own->ReadyCancel();
    Expected.Set(name);
    const auto isHere = Observable::WaitForTrue([session, userID] { return session->Has(userID); });
    // The first to answer decides: true once the user is in the room, false after 6 seconds. The
    // assignment drops the wait for an earlier guest.
    _arrival = Race<bool>({isHere.To(true), Timer(longestWay, Clock::Real).To(false)})
                   .First()
                   .Subscribe([this, own, name](bool isHere) {
                       Expected.Set("");
                       if (!isHere) _missed.OnNext(name);
                       // Whether the guest came or not, the player gets ready again if he was
                       // before, and the flag is cleared for the next guest.
                       if (std::exchange(_hasRung, false)) own->Ready();
                   });
}

}
