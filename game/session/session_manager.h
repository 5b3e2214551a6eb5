#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/net/room_client.h"
#include "framework/app/unique_component.h"
#include "game/session/matchmake_param.h"
#include "game/session/session.h"
#include "game/session/session_lobby.h"

namespace Orvane {

// The one owner of the connection to the room service and of the room that this device is in, for the whole process.
// Whoever plays with others, or alone, goes through it.
//
// Its streams do nothing before they are subscribed. Of each kind of request one waits for its answer at a time: a
// second one ends the first without a value.
class SessionManager : public UniqueComponent<SessionManager>, private engine::net::RoomReports {
public:
    using MatchmakeParam = Orvane::MatchmakeParam;
    using CreateSessionParam = Orvane::CreateSessionParam;
    using JoinSessionParam = Orvane::JoinSessionParam;

    static constexpr const char* Matchmaking_Key_Version = "C0";
    static constexpr const char* Matchmaking_Key_QuestID = "QUEST_ID";
    static constexpr const char* Matchmaking_Key_RoomName = "ROOM_NAME";
    static constexpr const char* Sql_Lobby = "customSqlLobby";

    std::string Version;  // only builds with the same one meet; empty takes the application's

    SessionManager();
    ~SessionManager() override;

    // How every manager of this process reaches the room service; the application says it once, at its start.
    static void SetAccess(engine::net::RoomAccess access);
    // The same if there are several. The team or quest that others look for too leads all of them to the same one; who
    // plays alone names nothing.
    using Guide = Function<engine::net::RoomAccess(const std::string& name)>;
    static void SetGuide(Guide guide);
    std::string MatchingVersion() const;

    const Property<SessionPtr>& CurrentSession() const { return _currentSession; }  // empty in no room
    const ReactiveMap<int, SessionMemberPtr>& GetSessionMember() const { return _currentSession.Value()->Members(); }
    const ReadOnlyProperty<bool>& IsHost() const { return _isHost; }  // also when in no room
    const Property<bool>& IsConnected() const { return _connected; }
    bool Reconnectable() const { return _isMasterKnown; }
    const SessionLobbyPtr& Lobby() const { return _lobby; }
    engine::net::RoomClient& Client() { return *_client; }
    static int GetIndex(const engine::net::Player& player);

    bool IsHostDisconnect() { return std::exchange(_isHostDisconnect, false); }  // tells it once
    void SetIsHostDisconnect() { _isHostDisconnect = true; }
    void LeaveLostHost();  // on a quest: his guests read so, and get what is theirs
    void LeaveIdleHost();  // before it, of strangers
    void AvoidRoom();      // the present one: no search leads back to it

    Stream<bool> TryConnect();  // true also when it gave up: the request that follows then fails
    Stream<SessionLobbyPtr> JoinLobby();
    void GetCustomRoomList();
    void GetCustomRoomList(const std::string& sqlLobbyFilter);
    Stream<SessionPtr> CreateTeamSession(CreateSessionParam param);
    Stream<SessionPtr> JoinTeamSession(JoinSessionParam param);
    // The same for who stands in a room. He gives it up only once he stands in the other.
    Flow<SessionPtr> MoveToTeam(JoinSessionParam param);
    Stream<SessionPtr> MatchmakeSession(MatchmakeParam param, MatchmakeSettings settings);
    Stream<SessionPtr> LeaveSession(Session::DestroyCause cause);
    void StartLeaving(Session::DestroyCause cause);  // for those who don't wait for it

    void OnConnectedToMaster();  // makes sure that the others know this player; home calls it at each start

private:
    template<class T> using Pending = std::unique_ptr<ResultSubject<T>>;
    template<class T, class F> static Stream<T> Ask(Pending<T>& pending, F request);

    static engine::net::RoomAccess AccessTo(const std::string& name);
    Stream<bool> ConnectFor(std::string name);
    void LookAtConnection();
    Flow<bool> Reach();
    void TellName();
    void ReconnectNetplayNetwork();
    Stream<SessionPtr> EnterRoom(std::string name, PropertyTable member, Function<bool()> request);
    bool FindAnybody();
    bool CreateRandomSession(bool isVisible);
    void OpenAnotherRoom();
    void SetPlayerCustomProperty(PropertyTable table);

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnEnd() override;

    void OnConnected() override;
    void OnDisconnected() override;
    void OnLobbyJoined() override;
    void OnLobbyLeft() override;
    void OnRoomList(const std::vector<engine::net::ListedRoom>& rooms) override;
    void OnRoomJoined() override;
    void OnEntryFailed(engine::net::Entry what, engine::net::Refusal why) override;
    void OnRoomLeft() override;

    std::shared_ptr<engine::net::RoomClient> _client = std::make_shared<engine::net::RoomClient>();
    std::string _sought;  // the room's team or quest
    std::string _place;   // that it led to
    bool _isMasterKnown = false;
    bool _wasReady = false;
    bool _isServiceFull = false;
    bool _isHostDisconnect = false;
    MatchmakeParam _cachedMatchmakeParam;
    bool _isMeetingPlaceFree = false;  // for who finds nobody and opens a room
    std::string _idleRoom;             // whose host has never started

    Pending<SessionLobbyPtr> _onJoinedLobby;
    Pending<SessionPtr> _onJoinedRoom;
    Pending<SessionPtr> _onLeftRoom;

    SessionLobbyPtr _lobby;
    Property<SessionPtr> _currentSession;
    Property<bool> _connected;
    ReadOnlyProperty<bool> _isHost;
};

}
