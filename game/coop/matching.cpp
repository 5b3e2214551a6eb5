/*
 * Takes the player from a chosen quest through a room into the run, and clears up when the room is
 * left. The start button leads through TokenLackCheck and ExecuteMatchmake either into a room with
 * strangers or to a change of readiness in a team. Status, the member count and RemainingTime feed
 * _wasMatched, which says that the room has what it waits for. StartQuest closes the room, the
 * host tells the members, and ReceiveSendAPI sets off the request, the stage and the change of
 * scene. OnLeftSession ends what belongs to the room and sets the state back for the next one.
 */
#include "game/coop/matching.h"

#include "engine/app/preferences.h"
#include "engine/core/json.h"
#include "engine/rx/combine.h"
#include "framework/core/exceptions.h"
#include "framework/rx/observable.h"
#include "game/data/developer_switches.h"
#include "game/data/master_loader.h"
#include "game/data/models/stage.h"
#include "game/quest/quest_helper.h"
#include "game/run/in_game_stage_loader.h"
#include "game/server/error_handler.h"
#include "game/server/exceptions.h"
#include "game/server/server_api.h"
#include "game/session/messages.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/fade_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/navigation.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

namespace {

using Status = Matching::MatchingStatus;
using ReadyState = SessionMember::ReadyState;

// Outside a room the player counts as one. SwitchMap drops the old room's count as soon as the
// session changes.
Stream<int> MemberCount()
{
    return SessionManager::Instance().CurrentSession().SwitchMap(
        [](const SessionPtr& session) -> Stream<int> { return session ? session->Members().Count() : Return(1); });
}

Stream<bool> AllReadied()
{
    return SessionManager::Instance().CurrentSession().SwitchMap([](const SessionPtr& session) -> Stream<bool> {
        return session ? Stream<bool>(session->IsAllReadied()) : Return(false);
    });
}

// One member in team play gives true and holds the start back; one member in solo play gives
// false, so he can go on alone.
bool IsAloneInTeam(int members) { return gv::Instance().IsTeamPlay && members <= 1; }

// The quest that the player has chosen for himself, behind a team's.
void RestoreOwnQuest()
{
    const auto master = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue");
    const auto quest = master ? master->GetQuest(PlainPreferences().GetString(gv::Saved_Quest)) : nullptr;
    if (quest) QuestHelper::SelectQuest(quest);
}

}

// Members are built in the order of their declaration: Status, RemainingTime and _memberCount
// stand before the properties derived from them and must stay there.
Matching::Matching(Ref<IRecoverToken> recoverToken)
    : MatchmakeSettings(gv::Instance().MatchmakeSettings.Value()),
      _recoverToken(recoverToken),
      _memberCount(MemberCount(), 1),
      _teamCount(CombineLatest(Stream<MatchingStatus>(Status), Stream<int>(_memberCount)).Map([](const auto& both) {
          return IsTeamMatchStatus(std::get<0>(both)) ? std::get<1>(both) : 0;
      }),
                 0),
      _isMatchmaking(CombineLatest(AllReadied(), Stream<int>(_memberCount)).Map([](const auto& both) {
          return std::get<0>(both) && !IsAloneInTeam(std::get<1>(both));
      }),
                     false),
      _wasMatched(CombineLatest(Stream<MatchingStatus>(Status), Stream<int>(_memberCount), Stream<int>(RemainingTime))
                      .Map([this](const auto&) { return HasAll(); }),
                  false)
{
    WatchRooms();
}

bool Matching::IsTeamMatchStatus(MatchingStatus status)
{
    return status == Status::RecruitingTeamMember || status == Status::MatchmakingTeam;
}

SessionMemberPtr Matching::LocalPlayer() const
{
    const auto& session = CurrentSession().Value();
    return session && session->LocalMember().HasValue() ? session->LocalMember().Value() : nullptr;
}

// A room that searches waits until it is full, or for half a minute. Every other has all from the start.
bool Matching::HasAll() const
{
    const auto status = Status.Value();
    const int members = _memberCount.Value();
    if (status == Status::None || status == Status::RecruitingTeamMember || IsAloneInTeam(members)) return false;
    // In a searching room that isn't full, 5 seconds left give false and 0 give true. With
    // IsMatching off the answer is true at once.
    return !MatchmakeSettings.Value().IsMatching || members >= Session::Max_Member_Count || RemainingTime.Value() < 1;
}

void Matching::SetSoloMatch()
{
    gv::Instance().MatchmakeSettings.Set(Orvane::MatchmakeSettings::CreateSoloMatchmake());
}
void Matching::SetTeamMatch()
{
    gv::Instance().MatchmakeSettings.Set(Orvane::MatchmakeSettings::CreateTeamMatchmake());
}
void Matching::SetRandomMatch()
{
    gv::Instance().MatchmakeSettings.Set(Orvane::MatchmakeSettings::CreateRandomMatchmake());
}

// ---- Every room

void Matching::WatchRooms()
{
    const auto rooms = CurrentSession().Filter([](const SessionPtr& session) { return session != nullptr; });
    // In team play a member who is ready and finds himself alone calls the matchmaking off, since
    // a team of one can't start.
    _memberCount
        .Filter([this](int members) {
            const auto own = LocalPlayer();
            return gv::Instance().IsTeamPlay && members < 2 && own && own->IsReady().Value();
        })
        .Subscribe([this](int) {
            if (const auto& session = CurrentSession().Value()) session->CancelMatchmake();
        })
        .AddTo(this);
    // Whoever is the host when the quest has started tells all, himself too.
    rooms
        .SwitchMap([](const SessionPtr& session) {
            // First the start, then the host: if the host goes before he has told, whoever takes
            // over passes the second wait and tells instead.
            return session->IsQuestStart()
                .IsTrue()
                .First()
                .FlatMap([session](bool) { return session->IsHost().IsTrue().First(); })
                .To(session);
        })
        .Subscribe([](const SessionPtr& session) {
            Messages::Tell(session->Client(), Messages::QuestStart(), Session::Receivers::All);
        })
        .AddTo(this);
    rooms.SwitchMap([](const SessionPtr& session) { return session->OnError(); })
        .Subscribe([this](const Session::ErrorMessageInfo& error) { TellErrors(error); })
        .AddTo(this);
    if (const auto& session = CurrentSession().Value()) {  // back from a run, still together
        // A frame later the constructor has returned, and whoever made this object can already
        // follow Status.
        NextFrame().Subscribe([this, session](Unit) { OnJoinTeamSession(TeamCodeHolder::Get(), session); }).AddTo(this);
    } else {
        TeamCodeHolder::Delete();  // who was lost on the way may come back by the same code
    }
}

void Matching::TellErrors(const Session::ErrorMessageInfo& error)
{
    // The cause is tested first, so another error leaves the flag alone. While the box is open,
    // further reports of a locked quest are dropped; Finally clears the flag however the box ends.
    if (error.Cause != Session::ErrorCause::QuestLocked || std::exchange(_isShowingQuestLockedError, true)) return;
    MessageBox::Error(ErrorMessages::Get(26003).Message, "エラー")
        .Finally([this] { _isShowingQuestLockedError = false; })
        .Subscribe()
        .AddTo(this);
}

// ---- The start

Stream<Unit> Matching::TokenLackCheck()
{
    const auto& state = gv::Instance();
    const int cost = state.SelectedQuest ? state.SelectedQuest->StaminaCost : 0;
    if (state.StaminaView.Token() >= cost) return ExecuteMatchmake();
    // The room at the tap is compared with the present one. In no room both are null and equal, so
    // the search goes ahead.
    return _recoverToken->Open([this, room = CurrentSession().Value()] {  // he may lose it before he has answered
        return room == CurrentSession().Value() ? ExecuteMatchmake() : ReturnUnit();
    });
}

Stream<Unit> Matching::ExecuteMatchmake()
{
    if (!gv::Instance().SelectedQuest) return ReturnUnit();  // the team has none yet, or none any more
    switch (Status.Value()) {
        case Status::None:
            SoundPlayer::Instance().PlaySFX("se_menu_tap_matching");
            return StartRandomMatchmake();
        case Status::RecruitingTeamMember:
            return ToggleReady();
        default:
            return ReturnUnit();
    }
}

Flow<Unit> Matching::StartRandomMatchmake()
{
    // Set before Status, because HasAll reads it while _wasMatched is worked out anew only on a
    // change of Status, member count or seconds.
    MatchmakeSettings.Set(gv::Instance().MatchmakeSettings.Value());
    auto entered = OrvaneLoading::OrvaneWaitForCompleted([this] {
        return SessionManager::Instance().MatchmakeSession(gv::Instance().MatchmakeParam().Value(),
                                                           MatchmakeSettings.Value());
    });
    const auto session = co_await HandleExceptionNext(entered.Rethrow<Exception>([](const Exception&) {
                             return OrvaneClientBaseException(36004);
                         })).CatchAll([](const std::exception_ptr&) { return std::optional(Empty<SessionPtr>()); });
    OnJoinRandomSession(session);
}

void Matching::OnJoinRandomSession(const SessionPtr& session)
{
    Status.Set(Status::MatchmakingRandom);
    session->OnDestroySession().Subscribe([this](auto cause) { OnLeftSession(cause); }).AddTo(_room);
    // The host counts by himself and a guest takes the seconds he is told. If a guest becomes
    // host, his own countdown starts from the full 30.
    _countdown = session->IsHost()
                     .SwitchMap([this, session](bool isHost) {
                         return isHost ? Countdown(session) : session->OnNotifyMatchingTime();
                     })
                     .Subscribe([this](int seconds) { RemainingTime.Set(seconds); });
    TellSeconds(session);
    LeaveIdleHost(session);
}

// It begins anew when somebody with higher hopes comes, and not with every member.
Stream<int> Matching::Countdown(const SessionPtr& session) const
{
    return session->LimitType().SwitchMap([](MatchmakeLimitType) {
        // Starts with 30; tick 0 gives 30 - 1 - 0 = 29 a second later, and tick 29 gives 0, the
        // last value, at which HasAll no longer waits for a full room.
        return Interval(1, 1)
            .Map([](std::int64_t tick) { return Game_Start_Wait_Time - 1 - static_cast<int>(tick); })
            .Take(Game_Start_Wait_Time)
            .StartWith(Game_Start_Wait_Time);
    });
}

void Matching::TellSeconds(const SessionPtr& session)
{
    // A guest sends nothing, or the seconds he was told would go back into the room.
    session->IsHost()
        .SwitchMap([this](bool isHost) { return isHost ? Stream<int>(RemainingTime) : Never<int>(); })
        .Subscribe([session](int seconds) { session->NotifyMatchingTime(seconds); })
        .AddTo(_room);
}

// Only the host can start. One who never does would hold his guests for ever, so they count for themselves.
void Matching::LeaveIdleHost(const SessionPtr& session)
{
    const auto isOverdue = [this](const SessionMemberPtr&) {
        // Two clocks race for each host: 40 seconds in all, or 12 from the room being complete.
        // Complete at second 20 means overdue at 32, complete at 35 means overdue at 40. If the
        // room stops being complete, the 12 seconds are dropped.
        const auto start = _wasMatched.DistinctUntilChanged().SwitchMap(
            [](bool wasMatched) { return wasMatched ? Timer(Longest_Start_Time) : Never<std::int64_t>(); });
        return Merge(Timer(Longest_Wait_Time), start).First();
    };
    // Each change of the count looks the host up again, but the clocks start anew only if it is
    // another member. On the host's own device the result is filtered out, as he is the one who is
    // waited for.
    _patience = session->Members()
                    .Count()
                    .Map([session](int) { return session->FindHost(); })
                    .DistinctUntilChanged()
                    .SwitchMap(isOverdue)
                    .Filter([session](std::int64_t) { return !session->IsHost().Value(); })
                    .Subscribe([](std::int64_t) { SessionManager::Instance().LeaveIdleHost(); });
}

// From a room that is complete and stands still all the same, he doesn't want to be led back there.
Stream<Unit> Matching::GiveUpSearch()
{
    // Asked before leaving, since OnLeftSession sets Status to None and _wasMatched falls with it.
    if (_wasMatched.Value()) SessionManager::Instance().AvoidRoom();
    return LeaveFriendSession();
}

void Matching::StartQuest()
{
    const auto& session = CurrentSession().Value();
    if (!session || !gv::Instance().SelectedQuest) return;
    // Closed before the start, so that nobody comes into a room whose quest is under way.
    session->SetIsOpen(false);
    session->StartQuest();
}

// ---- Into the run

// Whoever loses his room on the way to the run is told so, and stays.
void Matching::ReceiveSendAPI()
{
    if (!gv::Instance().SelectedQuest) return;  // a host can say what he likes
    const auto& session = CurrentSession().Value();
    if (!session || !session->Client().IsReady()) return;  // who is leaving pays for no run
    // A guest who is already on his way into the run must no longer walk out on a slow host.
    _patience = Subscription();
    Run().Subscribe().AddTo(_room);
}

Flow<Unit> Matching::Run()
{
    const auto& state = gv::Instance();
    const auto loader = std::make_shared<InGameStageLoader>();
    const auto stage = loader->LoadStage();
    const Server::RunRequest request{.QuestID = state.SelectedQuest->ID,
                                     .InviteFollowCount = state.LastGameFriendCount,
                                     .TeamMemberCount = _memberCount.Value(),
                                     .AssistCharacter = state.AssistCharacter(),
                                     .AssistUserID = state.AssistUserID()};
    std::exception_ptr failure;
    try {
        Server::RunResponse reply;
        if (!Own<DeveloperSwitches>().IsIgnoreAPI) {
            reply = co_await OrvaneLoading::OrvaneWaitForCompleted(
                [request] { return ServerAPI::RunAsObservable(request); });
        }
        co_await Begin(reply, stage);
    } catch (const std::exception&) {
        // A catch block can't contain co_await, so the error is kept and dealt with below.
        failure = std::current_exception();
    }
    if (!failure) co_return;
    // Whatever has failed, the player is back on his screen and may try again. The others don't wait until he has read
    // what it was.
    if (FadeController::Instance().IsActiveIris()) co_await FadeController::Instance().IrisIn();
    // Bound to this and not to _room: leaving ends what _room holds, this coroutine among it, and
    // the message would vanish too.
    HandleExceptionNext(Throw<Unit>(failure)).Subscribe({}, [](const std::exception_ptr&) {}).AddTo(this);
    SessionManager::Instance().StartLeaving(Session::DestroyCause::LeftSelf);
}

Flow<Unit> Matching::Begin(Server::RunResponse reply, Stream<Unit> stage)
{
    auto& state = gv::Instance();
    state.NoCheckLeaveHome = true;
    state.IsInTeamMenu = false;
    if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);
    co_await FadeController::Instance().IrisOut();
    co_await stage;
    // Read after the waits, because the room may have gone meanwhile. The exception ends in Run,
    // which opens the iris again.
    const auto session = CurrentSession().Value();
    if (!session) throw InvalidOperationException("the room is gone");
    co_await session->LoadSceneAsync("InGame");
}

// ---- The end of a room

void Matching::OnLeftSession(Session::DestroyCause cause)
{
    // IsTeamMatch is read while Status still tells what kind of room it was. The message hangs on
    // this, because _room is cleared below.
    if (cause != Session::DestroyCause::LeftSelf) TellWhyLeft(cause, IsTeamMatch()).Subscribe().AddTo(this);
    // The countdown stops before RemainingTime is set back, or a late second could overwrite the
    // 30. With _arrival gone, nobody is made ready for a room that he has left.
    _countdown = Subscription();
    _arrival = Subscription();
    _hasRung = false;
    Expected.Set("");
    _patience = Subscription();
    RemainingTime.Set(Game_Start_Wait_Time);
    Status.Set(Status::None);
    gv::Instance().NoCheckLeaveHome = false;
    RestoreOwnQuest();
    TeamCodeHolder::Delete();
    _room.Clear();  // with the call that led here
}

Flow<Unit> Matching::TellWhyLeft(Session::DestroyCause cause, bool wasTeam)
{
    const bool isDisconnected = cause == Session::DestroyCause::Disconnected;
    // Whoever stays on his screen gets it back before the message. After a lost connection the
    // iris is left until the change to the title is done.
    if (!isDisconnected && FadeController::Instance().IsActiveIris()) FadeController::Instance().HideIris(true);
    const std::string message = isDisconnected ? "通信エラーが発生しました"
                                : wasTeam      ? "チームが解散されました"
                                               : "マッチメイク中にエラーが発生しました\n再度お試しください";
    co_await MessageBox::Error(message, "エラー");
    if (!isDisconnected) co_return;
    co_await EtcHelper::TransitionToTitle();
    FadeController::Instance().HideIris(true);
}

}
