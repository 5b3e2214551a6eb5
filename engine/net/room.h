#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/net/value.h"

// A room, who is in it and what is told of it. room_client.h is the way there.
namespace engine::net {

enum class Receivers : std::uint8_t { Others, All, Host };

// Why nobody could enter a room. The game knows the last three by their numbers.
enum class Refusal : std::int32_t {
    NameTaken = 1,
    NoneFits = 2,
    ConnectionLost = 3,
    NoPlace = 4,  // at the service itself
    Missing = 32758,
    Closed = 32764,
    Full = 32765,
};

enum class Entry : std::uint8_t { Create, Join, JoinRandom };

struct ListedRoom {
    std::string Name;
    std::int32_t Members = 0;
    std::int32_t MostMembers = 0;
    Table Properties;  // those of its lobby keys
    auto Fields() { return std::tie(Name, Members, MostMembers, Properties); }
};

struct EventRaised {
    std::uint8_t Code = 0;
    std::int32_t Sender = 0;
    Value Content;
    auto Fields() { return std::tie(Code, Sender, Content); }
};

// A member of a room, as this one sees it.
struct Player {
    std::int32_t Number = -1;  // rising and unique in the room; -1 outside
    std::string UserID;        // as the account service told the hub
    std::string Nickname;
    Table Properties;
    bool IsLocal = false;
    bool IsHost = false;
};

struct Room {
    std::string Name;
    std::int32_t MostMembers = 0;
    bool IsVisible = true;
    bool IsOpen = true;
    Table Properties;
    std::vector<std::shared_ptr<Player>> Players;  // by rising number

    std::shared_ptr<Player> Find(std::int32_t number) const;
};

// What the service reports. Everything has already taken its effect on the client's room and players.
class RoomReports {
public:
    virtual ~RoomReports() = default;

    virtual void OnConnected() {}
    virtual void OnDisconnected() {}
    virtual void OnLobbyJoined() {}
    virtual void OnLobbyLeft() {}  // for a room, or with the connection
    virtual void OnRoomList(const std::vector<ListedRoom>&) {}

    virtual void OnRoomCreated() {}  // joined follows
    virtual void OnRoomJoined() {}
    virtual void OnEntryFailed(Entry, Refusal) {}
    virtual void OnRoomLeft() {}  // also when the connection is lost

    virtual void OnPlayerEntered(const std::shared_ptr<Player>&) {}
    virtual void OnPlayerLeft(const std::shared_ptr<Player>&) {}
    virtual void OnHostChanged(const std::shared_ptr<Player>&) {}
    virtual void OnRoomChanged(const Table&) {}  // the keys that were written
    virtual void OnPlayerChanged(const std::shared_ptr<Player>&, const Table&) {}
    virtual void OnWriteRefused(const std::vector<Key>&) {}  // own changes, of the room or oneself, that don't hold
    virtual void OnEvent(const EventRaised&) {}
    virtual void OnShared(std::int32_t, ByteView) {}  // a member's bytes for the others
};

}
