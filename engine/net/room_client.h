#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/net/link.h"
#include "engine/net/messages.h"
#include "engine/net/room.h"

namespace engine::net {

// How this process reaches the hub. Both may come back empty: no way there, or nobody logged in yet.
struct RoomAccess {
    std::function<std::unique_ptr<Link>()> Dial;
    std::function<std::string()> Ticket;
    std::string Place{};  // tells apart hubs of which there are several
};

// One member's connection to the room hub and the room that it is in.
//
// Requests answer at once whether they are taken; what comes of them is reported later, from Tick. What is written in a
// room holds only when it comes back, so that everybody sees one order. Outside a room a member's own properties are
// its own, and it brings them along.
class RoomClient {
public:
    explicit RoomClient(RoomAccess access = {}) : _access(std::move(access)) {}

    void SetAccess(RoomAccess access) { _access = std::move(access); }
    void Tick(double seconds);

    // Receivers are told in the order in which they came. They may come and go during a report.
    void Add(RoomReports& receiver);
    void Remove(RoomReports& receiver);

    // ---- Connection
    void SetGameVersion(std::string version) { _gameVersion = std::move(version); }  // counts from the next connection
    bool Connect();
    void Disconnect();
    bool IsConnected() const { return _state > State::Connecting; }
    bool IsConnecting() const { return _state == State::Connecting; }
    bool IsReady() const { return _state == State::Ready || _state == State::InRoom; }  // no request is under way
    void SetNickname(const std::string& nickname);
    void SetAwayTime(double seconds) { _awayTime = seconds; }  // how long the place is kept while the loop stands still
    void GoAway();                                             // it is about to
    std::int64_t ServerTime() const { return Clock() + _serverAhead; }  // milliseconds, the same for everybody

    // ---- Lobby: where rooms are looked for
    bool JoinLobby(const std::string& lobby);
    bool ListRooms(const std::string& lobby, const std::string& filter);

    // ---- Room
    bool Create(CreateRoom wish);
    bool Join(const std::string& name);
    bool JoinRandom(JoinRandomRoom wish);
    bool Leave();
    const std::shared_ptr<Room>& CurrentRoom() const { return _room; }  // none outside
    const std::shared_ptr<Player>& LocalPlayer() const { return _self; }

    bool ChangeRoom(const Table& changes);  // the host's alone, as are the next two
    bool OpenRoom(bool isOpen);
    bool ShowRoom(bool isVisible);
    bool ChangeSelf(const Table& changes);
    bool Raise(std::uint8_t code, Value content, Receivers to);
    bool Share(Receivers to, Bytes content);         // bytes that only members understand
    std::int32_t NewObject() { return ++_objects; }  // a number that this member has not used in this room

    // While somebody holds them, reports wait in their order: a scene is loading. The connection itself lives on.
    class [[nodiscard]] Hold {
    public:
        explicit Hold(RoomClient& client) : _client(&client), _life(client._life) { ++client._holds; }
        Hold(Hold&& other) noexcept : _client(std::exchange(other._client, nullptr)), _life(other._life) {}
        ~Hold()
        {
            if (_client && !_life.expired()) --_client->_holds;
        }

    private:
        RoomClient* _client;
        std::weak_ptr<void> _life;
    };

private:
    enum class State { Disconnected, Connecting, Ready, Entering, InRoom, Leaving };

    bool Ask(Request request);
    bool IsHostHere() const { return _state == State::InRoom && _self->IsHost; }
    std::int64_t Clock() const { return static_cast<std::int64_t>(_now * 1000); }
    void Receive();
    void KeepAlive(double seconds);
    void Lose();
    template<class Wish> bool Enter(Entry entry, Wish wish);
    void AddPlayer(const MemberState& member, std::int32_t self, std::int32_t host);
    void LeaveLobby();
    void EndRoom();

    void On(const Welcome&);
    void On(const Pong&);
    void On(const LobbyJoined&);
    void On(const RoomList&);
    void On(const RoomEntered&);
    void On(const EntryFailed&);
    void On(const RoomLeft&);
    void On(const MemberEntered&);
    void On(const MemberLeft&);
    void On(const MemberRenamed&);
    void On(const RoomChanged&);
    void On(const RoomOpened&);
    void On(const MemberChanged&);
    void On(const EventRaised&);
    void On(const Shared&);
    void On(const WriteRefused&);

    template<class... A, class... B> void Tell(void (RoomReports::*report)(A...), const B&... values);

    RoomAccess _access;
    std::string _gameVersion;
    std::vector<RoomReports*> _receivers;  // emptied places are swept after the report
    int _telling = 0;

    State _state = State::Disconnected;
    std::unique_ptr<Link> _link;
    std::deque<Report> _arrived;
    int _holds = 0;
    std::shared_ptr<void> _life = std::make_shared<int>();

    double _now = 0;
    double _silence = 0;  // since the hub was last heard
    double _untilPing = 0;
    double _waiting = 0;  // for the answer to a request
    double _awayTime = 10;
    std::int64_t _serverAhead = 0;
    std::int64_t _shortestTrip = 0;

    std::shared_ptr<Player> _self = std::make_shared<Player>(Player{.IsLocal = true});
    bool _isInLobby = false;
    std::shared_ptr<Room> _room;
    std::int32_t _objects = 0;
    Entry _entry = Entry::Create;
};

}
