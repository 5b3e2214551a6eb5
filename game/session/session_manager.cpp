/*
 * Holds the process's client of the room service and turns its reports into answers for the
 * streams that requests return. A request passes through ConnectFor, which picks the place and
 * waits for the connection, then through Ask, which parks a pending subject and calls the client.
 * A later report takes that subject out and ends it; matchmaking may go through several reports on
 * the same subject first. OnUpdate ticks the client, and _currentSession is filled in OnRoomJoined
 * and emptied in OnRoomLeft.
 */
#include "game/session/session_manager.h"

#include "engine/app/engine.h"
#include "engine/core/log.h"
#include "framework/rx/observable.h"
#include "game/server/exceptions.h"
#include "game/session/home_helper.h"
#include "game/session/own_player.h"

namespace Orvane {

using engine::net::Entry;
using engine::net::Refusal;

FIELDS(SessionManager, Version)

namespace {

// Reach waits after each attempt but the last, so seven attempts with two seconds between them
// give up after about twelve seconds.
constexpr int connectAttempts = 7;
constexpr double betweenAttempts = 2;

// What the waiting caller gets as its error. Four refusals have a code of their own; others, such
// as NameTaken, end in a general exception that carries the reason's number.
std::exception_ptr EntryError(Refusal why)
{
    switch (why) {
        case Refusal::Full:
            return std::make_exception_ptr(OrvaneNetplayBaseException(36005));
        case Refusal::NoPlace:
            return std::make_exception_ptr(OrvaneNetplayBaseException(36008));
        case Refusal::Missing:
            return std::make_exception_ptr(OrvaneNetplayBaseException(36006));
        case Refusal::Closed:
            return std::make_exception_ptr(OrvaneNetplayBaseException(36007));
        default:
            return std::make_exception_ptr(InvalidOperationException(
                "入室に失敗 \n\n(Reason=" + std::to_string(static_cast<std::int32_t>(why)) + ")"));
    }
}

// A second connection, which looks for a place elsewhere while the first one keeps its own.
class Scout : private engine::net::RoomReports {
public:
    explicit Scout(engine::net::RoomAccess access)
        : client(std::make_shared<engine::net::RoomClient>(std::move(access)))
    {
        client->Add(*this);
    }
    ~Scout() override { client->Remove(*this); }

    // Ticks the client itself before each look at the condition, as OnUpdate ticks only the
    // manager's own client.
    Stream<Unit> While(Function<bool()> isSo) const
    {
        return Observable::WaitForFalse([client = client, isSo] {
            client->Tick(Time().unscaledDelta);
            return isSo();
        });
    }
    // Ends on readiness and on a lost connection alike, so the caller has to look at the client
    // afterwards.
    Stream<Unit> Answer() const
    {
        return While(
            [client = client] { return !client->IsReady() && (client->IsConnected() || client->IsConnecting()); });
    }
    Refusal Refused() const { return _why; }

    const std::shared_ptr<engine::net::RoomClient> client;

private:
    void OnEntryFailed(Entry, Refusal why) override
    {
        if (why != Refusal::ConnectionLost) _why = why;
    }

    Refusal _why = Refusal::Missing;  // also where nobody answers
};

}

// _isHost follows the current session's flag and lets go of the former one's at each change. It is
// built from _currentSession, which therefore has to stay declared before it.
SessionManager::SessionManager()
    : _isHost(_currentSession.SwitchMap(
          [](const SessionPtr& session) { return session ? Stream<bool>(session->IsHost()) : Return(true); }))
{
    _client->Add(*this);
}

SessionManager::~SessionManager() { _client->Remove(*this); }

void SessionManager::SetAccess(engine::net::RoomAccess access)
{
    SetGuide([access = std::move(access)](const std::string&) { return access; });
}

void SessionManager::SetGuide(Guide guide) { Own<Guide>() = std::move(guide); }

engine::net::RoomAccess SessionManager::AccessTo(const std::string& name)
{
    const auto& guide = Own<Guide>();
    return guide ? guide(name) : engine::net::RoomAccess();
}

std::string SessionManager::MatchingVersion() const
{
    return Version.empty() ? Engine::Current().Settings().version : Version;
}

int SessionManager::GetIndex(const engine::net::Player& player) { return HomeHelper::GetPlayerIndex(player.Number); }

// ---- Connection

void SessionManager::OnCreate() { DontDestroy(); }

void SessionManager::OnStart()
{
    Engine::Current().pauseChanged.IsTrue().Subscribe([this](bool) { _client->GoAway(); }).AddTo(this);
    ReconnectNetplayNetwork();
}

void SessionManager::OnUpdate()
{
    _client->Tick(Time().unscaledDelta);
    LookAtConnection();
}

void SessionManager::LookAtConnection()
{
    const bool isReady = _client->IsReady();
    // Acts only when readiness changes. Being ready isn't enough for _connected: OnConnected must
    // have set _isMasterKnown by then.
    if (std::exchange(_wasReady, isReady) != isReady) _connected.Set(isReady && Reconnectable());
}

void SessionManager::ReconnectNetplayNetwork()
{
    if (_client->IsConnected() || _client->IsConnecting()) return;
    auto access = AccessTo(_sought);
    _place = access.Place;
    _client->SetAccess(std::move(access));
    _client->SetGameVersion(MatchingVersion());
    _client->Connect();
}

Stream<bool> SessionManager::TryConnect()
{
    return Defer([this] { return _client->IsReady() ? Return(true) : Stream<bool>(Reach()); });
}

// What lies elsewhere than before needs another connection.
Stream<bool> SessionManager::ConnectFor(std::string name)
{
    return Defer([this, name] {
        // In a room the connection stays as it is, since changing it would cost the room;
        // EnterRoom then refuses the request.
        if (!_client->CurrentRoom()) {
            _sought = name;
            if (AccessTo(_sought).Place != _place) {
                _client->Disconnect();
                _client->Tick(0);
            }
        }
        return TryConnect();
    });
}

Flow<bool> SessionManager::Reach()
{
    LookAtConnection();  // who asks may have heard of a loss in this very frame
    _isServiceFull = false;
    for (int attempt = 1; !_connected.Value(); ++attempt) {
        ReconnectNetplayNetwork();
        if (attempt == connectAttempts) break;
        co_await Merge(_connected.IsTrue().ToUnit(), Timer(betweenAttempts, Clock::Real).ToUnit());
        // OnEntryFailed has noted a full service; further attempts are spared and the caller gets
        // the error.
        if (_isServiceFull) std::rethrow_exception(EntryError(Refusal::NoPlace));
    }
    co_return true;
}

void SessionManager::OnConnected()
{
    _isMasterKnown = true;
    TellName();
}

void SessionManager::OnConnectedToMaster()
{
    TellName();
    // After a login with another account the service still knows the former one. The next request connects afresh.
    const bool isFormer = _client->LocalPlayer()->UserID != OwnPlayer::Now().UserID;
    if (isFormer && _client->IsReady() && !_client->CurrentRoom()) _client->Disconnect();
}

void SessionManager::TellName()
{
    const auto name = OwnPlayer::Now().Name;
    _client->SetNickname(name.empty() ? "ソラボル" : name);
}

void SessionManager::OnDisconnected()
{
    _isMasterKnown = false;
    // The slot is emptied before the error goes out, so a listener that asks again at once keeps
    // its new request.
    if (const auto lobby = std::exchange(_onJoinedLobby, nullptr)) lobby->OnError(EntryError(Refusal::ConnectionLost));
}

// ---- Requests

template<class T, class F> Stream<T> SessionManager::Ask(Pending<T>& pending, F request)
{
    pending = std::make_unique<ResultSubject<T>>();
    // Taken before the request runs, because the answer may come within it: MoveToTeam's request
    // calls OnRoomJoined, which empties pending. Such a request must return true, or the error
    // below would go through a null pointer.
    const Stream<T> answer = *pending;
    if (!request())
        pending->OnError(std::make_exception_ptr(ArgumentException("the room service refused the request")));
    return answer;
}

Stream<SessionLobbyPtr> SessionManager::JoinLobby()
{
    return ConnectFor(Sql_Lobby).FlatMap(
        [this](bool) { return Ask(_onJoinedLobby, [this] { return _client->JoinLobby(Sql_Lobby); }); });
}

void SessionManager::GetCustomRoomList() { GetCustomRoomList("C0 = '" + MatchingVersion() + "'"); }

void SessionManager::GetCustomRoomList(const std::string& sqlLobbyFilter)
{
    _client->ListRooms(Sql_Lobby, sqlLobbyFilter);
}

Stream<SessionPtr> SessionManager::EnterRoom(std::string name, PropertyTable member, Function<bool()> request)
{
    return ConnectFor(std::move(name)).FlatMap([this, member, request](bool) {
        return Ask(_onJoinedRoom, [&] {
            if (_client->CurrentRoom()) return false;  // before its properties there are touched
            // Cleared for every entry; MatchmakeSession's request sets it again, so a team's taken
            // code doesn't lead to a search for strangers.
            _isMeetingPlaceFree = false;
            SetPlayerCustomProperty(member);
            const bool isAccepted = request();
            // No report is awaited after a refused request, so what was just written is taken back
            // here.
            if (!isAccepted) SetPlayerCustomProperty({});
            return isAccepted;
        });
    });
}

Stream<SessionPtr> SessionManager::CreateTeamSession(CreateSessionParam param)
{
    return EnterRoom(param.TeamCode, param.CreateMemberProperty(), [this, param] {
        return _client->Create({param.TeamCode,
                                Sql_Lobby,
                                Session::Max_Member_Count,
                                true,
                                param.CreateCustomProperty(),
                                param.CreateLobbyPropertyKey(),
                                {}});
    });
}

Stream<SessionPtr> SessionManager::JoinTeamSession(JoinSessionParam param)
{
    return EnterRoom(param.TeamCode, param.CreateMemberProperty(),
                     [this, param] { return _client->Join(param.TeamCode); });
}

Flow<SessionPtr> SessionManager::MoveToTeam(JoinSessionParam param)
{
    auto access = AccessTo(param.TeamCode);
    const auto place = access.Place;
    const Scout scout(std::move(access));
    const auto& there = scout.client;
    there->SetGameVersion(MatchingVersion());
    there->SetNickname(_client->LocalPlayer()->Nickname);
    there->ChangeSelf(param.CreateMemberProperty());
    there->Connect();
    co_await scout.Answer();
    if (there->Join(param.TeamCode)) co_await scout.Answer();
    // Up to here the old room is untouched, and a failure leaves the player in it.
    if (!there->CurrentRoom()) std::rethrow_exception(EntryError(scout.Refused()));

    // The cause has to be set before the disconnect, as OnRoomLeft reports the session's end.
    if (const auto former = _currentSession.Value()) former->SetDestroyCause(Session::DestroyCause::LeftSelf);
    _client->Disconnect();
    // OnRoomLeft has to run while _client is still the old one, since it clears the session and
    // writes through _client. Meanwhile the scout keeps the new connection going.
    co_await scout.While([this] { return _client->CurrentRoom() != nullptr; });
    if (!there->CurrentRoom()) std::rethrow_exception(EntryError(Refusal::Missing));  // in this very moment
    _client = there;
    _client->Add(*this);
    _sought = param.TeamCode;
    _place = place;
    // The new client reported its connection while only the scout was listening, so OnConnected
    // didn't run for it here.
    _isMasterKnown = true;
    // The room has been entered already; the request only runs the report by hand, once Ask has
    // made the subject for it.
    co_return co_await Ask(_onJoinedRoom, [this] { return OnRoomJoined(), true; });
}

Stream<SessionPtr> SessionManager::MatchmakeSession(MatchmakeParam param, MatchmakeSettings settings)
{
    const auto name = settings.IsMatching ? param.QuestID : "";
    return EnterRoom(name, param.CreateMemberProperty(), [this, param, settings] {
        _cachedMatchmakeParam = param;
        _isMeetingPlaceFree = settings.IsMatching;
        return settings.IsMatching ? FindAnybody() : CreateRandomSession(false);
    });
}

bool SessionManager::FindAnybody()
{
    // The result only says whether the search was accepted. Finding nobody comes later to
    // OnEntryFailed as JoinRandom.
    return _client->JoinRandom({"", Session::Max_Member_Count, _cachedMatchmakeParam.CreateCustomProperty(), {}});
}

// Several may find nobody at the same moment. All of them want to open the room of that name; one does, and the others
// find him there.
bool SessionManager::CreateRandomSession(bool isVisible)
{
    // Server time is cut into ten-second slots, so searchers in one slot arrive at the same name:
    // 1,230,000 and 1,239,999 both give 123, while 1,240,000 gives 124.
    constexpr std::int64_t moment = 10'000;  // milliseconds
    const auto& param = _cachedMatchmakeParam;
    const auto meetingPlace =
        param.QuestID + " " + MatchingVersion() + " " + std::to_string(_client->ServerTime() / moment);
    return _client->Create({_isMeetingPlaceFree ? meetingPlace : "",
                            "",
                            Session::Max_Member_Count,
                            isVisible,
                            param.CreateCustomProperty(),
                            param.CreateLobbyPropertyKey(),
                            {}});
}

// What a member wrote in one room never goes along to the next.
void SessionManager::SetPlayerCustomProperty(PropertyTable table)
{
    // Present keys that the table lacks are added with an empty value, and given ones stay: with
    // IsReady and charac1 present, a table of charac1 alone blanks IsReady. An empty table thus
    // blanks all.
    for (const auto& [key, value] : _client->LocalPlayer()->Properties) table.try_emplace(key);
    _client->ChangeSelf(table);
}

Stream<SessionPtr> SessionManager::LeaveSession(Session::DestroyCause cause)
{
    return Defer([this, cause] {
        const auto session = _currentSession.Value();
        if (!session) throw InvalidOperationException("セッションに参加していません");
        return Ask(_onLeftRoom, [&] {
            session->SetDestroyCause(cause);
            return _client->Leave();
        });
    });
}

void SessionManager::StartLeaving(Session::DestroyCause cause)
{
    if (_onLeftRoom && !_onLeftRoom->HasEnded()) return;  // the player leaves already, and waits for it
    LeaveSession(cause).Subscribe({}, [](const std::exception_ptr&) {}).AddTo(this);
}

void SessionManager::LeaveLostHost()
{
    SetIsHostDisconnect();
    StartLeaving(Session::DestroyCause::LeftHost);
}

void SessionManager::LeaveIdleHost()
{
    // Noted while the session is still there; AvoidRoom finds no name once it has been left.
    AvoidRoom();
    StartLeaving(Session::DestroyCause::LeftHost);
}

void SessionManager::AvoidRoom()
{
    if (const auto& session = _currentSession.Value()) _idleRoom = session->Name();
}

// ---- What the service reports

void SessionManager::OnRoomJoined()
{
    // Leaves again at once with no session set and the request still pending. OnRoomLeft
    // recognises that by the missing session and opens another room.
    if (_client->CurrentRoom()->Name == _idleRoom) return void(_client->Leave());
    const auto joined = std::exchange(_onJoinedRoom, nullptr);
    SessionPtr session;
    try {
        session = std::make_shared<Session>(_client);
    } catch (...) {  // a party that can't be published: whoever waits is told, and nobody stays there half
        _client->Leave();
        if (joined) joined->OnError(std::current_exception());
        return;
    }
    _isHostDisconnect = false;  // that was the room before
    if (joined) joined->OnNext(session);
    _currentSession.Set(session);
}

void SessionManager::OnEntryFailed(Entry what, Refusal why)
{
    if (why == Refusal::NoPlace) return void(_isServiceFull = true);
    if (what == Entry::JoinRandom && CreateRandomSession(true)) return;  // nobody plays this quest: be the first
    const bool isTaken = what == Entry::Create && why == Refusal::NameTaken;
    // Somebody was faster at the meeting place, so he is searched for once. That spends the flag:
    // if nobody is found again, the next room doesn't use the shared name, and its failure ends
    // the request instead of going round forever.
    if (isTaken && std::exchange(_isMeetingPlaceFree, false) && FindAnybody()) return;
    SetPlayerCustomProperty({});
    if (const auto joined = std::exchange(_onJoinedRoom, nullptr)) joined->OnError(EntryError(why));
}

void SessionManager::OnRoomLeft()
{
    const auto session = _currentSession.Value();
    if (session) session->ReportDestroy();
    SetPlayerCustomProperty({});
    // No session means that OnRoomJoined turned away, from an idle host's room or after a party
    // that couldn't be published.
    if (!session) return OpenAnotherRoom();
    if (const auto left = std::exchange(_onLeftRoom, nullptr)) left->OnNext(session);
    session->Dispose();
    _currentSession.Set(nullptr);
}

// The search had led back to an idle host. Others who have left him find this room before his, which is older.
void SessionManager::OpenAnotherRoom()
{
    // Empty after a failed Session, whose error has been passed on already.
    if (!_onJoinedRoom) return;
    SetPlayerCustomProperty(_cachedMatchmakeParam.CreateMemberProperty());
    // ConnectionLost matches none of the special cases in OnEntryFailed, so the request ends there
    // with an error.
    if (!CreateRandomSession(true)) OnEntryFailed(Entry::Create, Refusal::ConnectionLost);
}

void SessionManager::OnLobbyJoined()
{
    _lobby = std::make_shared<SessionLobby>();
    if (const auto joined = std::exchange(_onJoinedLobby, nullptr)) joined->OnNext(_lobby);
}

void SessionManager::OnLobbyLeft() { _onJoinedLobby = nullptr; }

void SessionManager::OnRoomList(const std::vector<engine::net::ListedRoom>& rooms)
{
    if (_lobby) _lobby->UpdateRoomList(rooms);
}

void SessionManager::OnEnd()
{
    // Dropping the subjects ends the waiting requests without a value, as a second request would.
    _onJoinedLobby = nullptr;
    _onJoinedRoom = nullptr;
    _onLeftRoom = nullptr;
    if (const auto session = _currentSession.Value()) session->Dispose();
}

}
