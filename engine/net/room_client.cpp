#include "engine/net/room_client.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/log.h"

namespace engine::net {

namespace {

constexpr double pingEvery = 1;
constexpr double longestSilence = 10;
constexpr double longestWait = 10;  // for an answer, though the hub is there
// When this loop itself stood still, that was not the hub's silence.
constexpr double longestStep = 0.25;

}

std::shared_ptr<Player> Room::Find(std::int32_t number) const
{
    const auto found =
        std::find_if(Players.begin(), Players.end(), [&](auto& player) { return player->Number == number; });
    return found == Players.end() ? nullptr : *found;
}

// ---- Receivers

void RoomClient::Add(RoomReports& receiver) { _receivers.push_back(&receiver); }

void RoomClient::Remove(RoomReports& receiver)
{
    std::replace(_receivers.begin(), _receivers.end(), &receiver, static_cast<RoomReports*>(nullptr));
    if (_telling == 0) std::erase(_receivers, nullptr);
}

template<class... A, class... B> void RoomClient::Tell(void (RoomReports::*report)(A...), const B&... values)
{
    ++_telling;
    const auto count = _receivers.size();  // who comes during the report hears the next one
    for (std::size_t i = 0; i < count; ++i) {
        if (!_receivers[i]) continue;
        try {
            (_receivers[i]->*report)(values...);
        } catch (...) {
            LogError("a receiver of room reports failed", std::current_exception());
        }
    }
    if (--_telling == 0) std::erase(_receivers, nullptr);
}

// ---- Connection

bool RoomClient::Connect()
{
    if (_state != State::Disconnected || !_access.Dial) return false;
    auto ticket = _access.Ticket ? _access.Ticket() : "";
    if (ticket.empty()) return false;
    _link = _access.Dial();
    if (!_link) return false;
    _state = State::Connecting;
    _arrived.clear();
    _silence = 0;
    _waiting = 0;
    _untilPing = 0;
    _shortestTrip = 60'000;  // anything is better
    return Ask(Hello{std::move(ticket), _gameVersion, _self->Nickname});
}

void RoomClient::Disconnect()
{
    _link.reset();
    _arrived.clear();
}

void RoomClient::SetNickname(const std::string& nickname)
{
    if (nickname == _self->Nickname) return;
    _self->Nickname = nickname;
    if (_state != State::Disconnected) Ask(Rename{nickname});
}

void RoomClient::GoAway() { Ask(Away{static_cast<std::int32_t>(_awayTime * 1000)}); }

bool RoomClient::Ask(Request request)
{
    if (!_link) return false;
    const auto bytes = Pack(std::move(request));
    if (bytes.size() > longestMessage) {
        LogError("a message of " + std::to_string(bytes.size()) + " bytes is too long to send");
        return false;
    }
    _link->Send(bytes);
    return true;
}

void RoomClient::Tick(double seconds)
{
    _now += seconds;
    if (_state == State::Disconnected) return;
    if (_link) Receive();
    while (_holds == 0 && !_arrived.empty()) {
        const auto report = std::move(_arrived.front());
        _arrived.pop_front();
        std::visit([this](const auto& message) { On(message); }, report);
    }
    if (_link) KeepAlive(std::min(seconds, longestStep));
    const bool isLost = !_link || _link->IsClosed() || _silence > longestSilence || _waiting > longestWait;
    if (isLost && _holds == 0 && _state != State::Disconnected) Lose();
}

void RoomClient::Receive()
{
    while (auto bytes = _link->Receive()) {
        _silence = 0;
        try {
            auto report = UnpackReport(*bytes);
            if (const auto* pong = std::get_if<Pong>(&report)) {
                On(*pong);
            } else {
                _arrived.push_back(std::move(report));
            }
        } catch (const FormatException& error) {
            LogWarning(std::string("damaged message from the room hub dropped: ") + error.what());
        }
    }
}

void RoomClient::KeepAlive(double seconds)
{
    _silence += seconds;
    _waiting = IsReady() || _holds > 0 ? 0 : _waiting + seconds;
    _untilPing -= seconds;
    if (_untilPing > 0) return;
    _untilPing = pingEvery;
    Ask(Ping{Clock()});
}

void RoomClient::Lose()
{
    const auto before = std::exchange(_state, State::Disconnected);
    _link.reset();
    _arrived.clear();
    if (before == State::Entering) Tell(&RoomReports::OnEntryFailed, _entry, Refusal::ConnectionLost);
    if (_room) EndRoom();
    LeaveLobby();
    if (_state == State::Disconnected) Tell(&RoomReports::OnDisconnected);
}

void RoomClient::On(const Welcome& welcome)
{
    _state = State::Ready;
    _self->UserID = welcome.UserID;
    Tell(&RoomReports::OnConnected);
}

// Half of the shortest round trip is the best guess of how old the hub's time is. It ages, because clocks drift.
void RoomClient::On(const Pong& pong)
{
    const auto trip = Clock() - pong.SentAt;
    if (trip > ++_shortestTrip) return;
    _shortestTrip = trip;
    _serverAhead = pong.ServerTime + trip / 2 - Clock();
}

// ---- Lobby

bool RoomClient::JoinLobby(const std::string& lobby) { return _state == State::Ready && Ask(net::JoinLobby{lobby}); }

bool RoomClient::ListRooms(const std::string& lobby, const std::string& filter)
{
    return _state == State::Ready && Ask(net::ListRooms{lobby, filter});
}

void RoomClient::On(const LobbyJoined&)
{
    _isInLobby = true;
    Tell(&RoomReports::OnLobbyJoined);
}

void RoomClient::LeaveLobby()
{
    if (std::exchange(_isInLobby, false)) Tell(&RoomReports::OnLobbyLeft);
}

void RoomClient::On(const RoomList& list) { Tell(&RoomReports::OnRoomList, list.Rooms); }

// ---- Coming and going

template<class Wish> bool RoomClient::Enter(Entry entry, Wish wish)
{
    if (_state != State::Ready) return false;
    wish.Self = _self->Properties;
    if (!Ask(std::move(wish))) return false;
    _state = State::Entering;
    _entry = entry;
    return true;
}

bool RoomClient::Create(CreateRoom wish) { return Enter(Entry::Create, std::move(wish)); }
bool RoomClient::Join(const std::string& name) { return Enter(Entry::Join, JoinRoom{name, {}}); }
bool RoomClient::JoinRandom(JoinRandomRoom wish) { return Enter(Entry::JoinRandom, std::move(wish)); }

bool RoomClient::Leave()
{
    if (_state == State::Leaving) return true;
    if (_state != State::InRoom || !Ask(LeaveRoom{})) return false;
    _state = State::Leaving;
    return true;
}

void RoomClient::On(const RoomEntered& entered)
{
    _state = State::InRoom;
    _objects = 0;
    _room = std::make_shared<Room>(
        Room{entered.Name, entered.MostMembers, entered.IsVisible, entered.IsOpen, entered.Properties, {}});
    for (const auto& member : entered.Members) AddPlayer(member, entered.Self, entered.Host);
    LeaveLobby();
    if (entered.IsCreated) Tell(&RoomReports::OnRoomCreated);
    Tell(&RoomReports::OnRoomJoined);
}

void RoomClient::On(const EntryFailed& failed)
{
    if (_state != State::Connecting) _state = State::Ready;  // else the service itself is full
    Tell(&RoomReports::OnEntryFailed, failed.What, failed.Why);
}

void RoomClient::On(const RoomLeft&)
{
    if (!_room) return;
    _state = State::Ready;
    EndRoom();
}

void RoomClient::EndRoom()
{
    _room.reset();
    _self->Number = -1;
    _self->IsHost = false;
    Tell(&RoomReports::OnRoomLeft);
}

// ---- In the room

void RoomClient::AddPlayer(const MemberState& member, std::int32_t self, std::int32_t host)
{
    const bool isSelf = member.Number == self;
    const auto player = isSelf ? _self : std::make_shared<Player>();
    if (!isSelf) player->Nickname = member.Nickname;  // one's own may have changed meanwhile
    player->Number = member.Number;
    player->UserID = member.UserID;
    player->Properties = member.Properties;
    player->IsHost = member.Number == host;
    _room->Players.push_back(player);
}

bool RoomClient::ChangeRoom(const Table& changes) { return IsHostHere() && Ask(net::ChangeRoom{changes}); }

bool RoomClient::OpenRoom(bool isOpen) { return IsHostHere() && Ask(net::OpenRoom{isOpen}); }
bool RoomClient::ShowRoom(bool isVisible) { return IsHostHere() && Ask(net::ShowRoom{isVisible}); }

bool RoomClient::ChangeSelf(const Table& changes)
{
    if (!_room) Merge(_self->Properties, changes);
    // On the way into a room it is too late to bring them along.
    return _state == State::Disconnected || _state == State::Ready || Ask(net::ChangeSelf{changes});
}

bool RoomClient::Raise(std::uint8_t code, Value content, Receivers to)
{
    return _state == State::InRoom && Ask(RaiseEvent{code, to, std::move(content)});
}

bool RoomClient::Share(Receivers to, Bytes content)
{
    return _state == State::InRoom && Ask(net::Share{to, std::move(content)});
}

void RoomClient::On(const Shared& shared)
{
    if (_room) Tell(&RoomReports::OnShared, shared.Sender, ByteView(shared.Content));
}

void RoomClient::On(const MemberEntered& entered)
{
    if (!_room || _room->Find(entered.Member.Number)) return;
    AddPlayer(entered.Member, _self->Number, 0);
    Tell(&RoomReports::OnPlayerEntered, _room->Players.back());
}

void RoomClient::On(const MemberLeft& left)
{
    const auto player = _room ? _room->Find(left.Number) : nullptr;
    if (!player || player == _self) return;
    std::erase(_room->Players, player);
    const auto host = _room->Find(left.Host);
    const bool isNew = host && !host->IsHost;
    if (isNew) host->IsHost = true;
    player->IsHost = false;
    Tell(&RoomReports::OnPlayerLeft, player);
    if (isNew) Tell(&RoomReports::OnHostChanged, host);
}

void RoomClient::On(const MemberRenamed& renamed)
{
    const auto player = _room ? _room->Find(renamed.Number) : nullptr;
    if (player && player != _self) player->Nickname = renamed.Nickname;
}

void RoomClient::On(const RoomChanged& changed)
{
    if (!_room) return;
    Merge(_room->Properties, changed.Changes);
    Tell(&RoomReports::OnRoomChanged, changed.Changes);
}

void RoomClient::On(const RoomOpened& opened)
{
    if (!_room) return;
    _room->IsVisible = opened.IsVisible;
    _room->IsOpen = opened.IsOpen;
}

void RoomClient::On(const MemberChanged& changed)
{
    const auto player = _room ? _room->Find(changed.Number) : nullptr;
    if (!player) return;
    Merge(player->Properties, changed.Changes);
    Tell(&RoomReports::OnPlayerChanged, player, changed.Changes);
}

void RoomClient::On(const EventRaised& event)
{
    if (_room) Tell(&RoomReports::OnEvent, event);
}

void RoomClient::On(const WriteRefused& refused)
{
    LogWarning("the room hub refuses changes of " + std::to_string(refused.Keys.size()) + " properties");
    Tell(&RoomReports::OnWriteRefused, refused.Keys);
}

}
