#pragma once

#include <cstdint>
#include <string>
#include <tuple>
#include <variant>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/net/room.h"

// Everything that a member and the room hub say to each other. A message's kind on the way is its place in the lists
// Request and Report, so new kinds go to their ends. Fields() names what is sent, in order.
namespace engine::net {

// ---- What a member asks

struct Hello {
    std::string Ticket;  // from the account service: it alone says who the member is
    std::string GameVersion;
    std::string Nickname;
    auto Fields() { return std::tie(Ticket, GameVersion, Nickname); }
};

struct Ping {
    std::int64_t SentAt = 0;  // on the member's clock; comes back as it is
    auto Fields() { return std::tie(SentAt); }
};

// The member's loop is about to stand still, a phone in a pocket. Its place is kept that long, or until it speaks
// again.
struct Away {
    std::int32_t Milliseconds = 0;
    auto Fields() { return std::tie(Milliseconds); }
};

struct Rename {
    std::string Nickname;
    auto Fields() { return std::tie(Nickname); }
};

struct JoinLobby {
    std::string Lobby;
    auto Fields() { return std::tie(Lobby); }
};

struct ListRooms {
    std::string Lobby;
    std::string Filter;
    auto Fields() { return std::tie(Lobby, Filter); }
};

struct CreateRoom {
    std::string Name;  // an empty one lets the hub choose
    std::string Lobby;
    std::int32_t MostMembers = 4;
    bool IsVisible = true;
    Table Properties;
    std::vector<std::string> LobbyKeys;  // the properties that searches and lists see
    Table Self;                          // what the member brings along, here and below
    auto Fields() { return std::tie(Name, Lobby, MostMembers, IsVisible, Properties, LobbyKeys, Self); }
};

struct JoinRoom {
    std::string Name;
    Table Self;
    auto Fields() { return std::tie(Name, Self); }
};

struct JoinRandomRoom {
    std::string Lobby;
    std::int32_t MostMembers = 4;
    Table Expected;
    Table Self;
    auto Fields() { return std::tie(Lobby, MostMembers, Expected, Self); }
};

struct LeaveRoom {
    auto Fields() { return std::tie(); }
};

struct ChangeRoom {
    Table Changes;
    auto Fields() { return std::tie(Changes); }
};

struct OpenRoom {
    bool IsOpen = true;
    auto Fields() { return std::tie(IsOpen); }
};

struct ChangeSelf {
    Table Changes;
    auto Fields() { return std::tie(Changes); }
};

struct RaiseEvent {
    std::uint8_t Code = 0;
    Receivers To = Receivers::Others;
    Value Content;
    auto Fields() { return std::tie(Code, To, Content); }
};

struct ShowRoom {
    bool IsVisible = true;
    auto Fields() { return std::tie(IsVisible); }
};

// Bytes that only members understand.
struct Share {
    Receivers To = Receivers::Others;
    Bytes Content;
    auto Fields() { return std::tie(To, Content); }
};

using Request = std::variant<Hello, Ping, Away, Rename, JoinLobby, ListRooms, CreateRoom, JoinRoom, JoinRandomRoom,
                             LeaveRoom, ChangeRoom, OpenRoom, ChangeSelf, RaiseEvent, ShowRoom, Share>;

// ---- What the hub tells

struct Welcome {
    std::string UserID;
    auto Fields() { return std::tie(UserID); }
};

struct Pong {
    std::int64_t SentAt = 0;
    std::int64_t ServerTime = 0;  // milliseconds
    auto Fields() { return std::tie(SentAt, ServerTime); }
};

struct LobbyJoined {
    auto Fields() { return std::tie(); }
};

struct RoomList {
    std::vector<ListedRoom> Rooms;
    auto Fields() { return std::tie(Rooms); }
};

struct MemberState {
    std::int32_t Number = 0;
    std::string UserID;
    std::string Nickname;
    Table Properties;
    auto Fields() { return std::tie(Number, UserID, Nickname, Properties); }
};

struct RoomEntered {
    bool IsCreated = false;
    std::string Name;
    std::int32_t MostMembers = 0;
    bool IsVisible = true;
    bool IsOpen = true;
    Table Properties;
    std::int32_t Self = 0;
    std::int32_t Host = 0;
    std::vector<MemberState> Members;
    auto Fields() { return std::tie(IsCreated, Name, MostMembers, IsVisible, IsOpen, Properties, Self, Host, Members); }
};

struct EntryFailed {
    Entry What = Entry::Create;
    Refusal Why = Refusal::Missing;
    auto Fields() { return std::tie(What, Why); }
};

struct RoomLeft {
    auto Fields() { return std::tie(); }
};

struct MemberEntered {
    MemberState Member;
    auto Fields() { return std::tie(Member); }
};

struct MemberLeft {
    std::int32_t Number = 0;
    std::int32_t Host = 0;  // from now on
    auto Fields() { return std::tie(Number, Host); }
};

struct MemberRenamed {
    std::int32_t Number = 0;
    std::string Nickname;
    auto Fields() { return std::tie(Number, Nickname); }
};

struct RoomChanged {
    Table Changes;
    auto Fields() { return std::tie(Changes); }
};

struct RoomOpened {
    bool IsVisible = true;
    bool IsOpen = true;
    auto Fields() { return std::tie(IsVisible, IsOpen); }
};

struct MemberChanged {
    std::int32_t Number = 0;
    Table Changes;
    auto Fields() { return std::tie(Number, Changes); }
};

struct Shared {
    std::int32_t Sender = 0;
    Bytes Content;
    auto Fields() { return std::tie(Sender, Content); }
};

// To the writer alone: without it, what was refused would look like something that is still on its way.
struct WriteRefused {
    std::vector<Key> Keys;
    auto Fields() { return std::tie(Keys); }
};

using Report =
    std::variant<Welcome, Pong, LobbyJoined, RoomList, RoomEntered, EntryFailed, RoomLeft, MemberEntered, MemberLeft,
                 MemberRenamed, RoomChanged, RoomOpened, MemberChanged, EventRaised, Shared, WriteRefused>;

// ---- As bytes

Bytes Pack(Request request);
Bytes Pack(Report report);

// A FormatException for anything that is not one whole message.
Request UnpackRequest(ByteView bytes);
Report UnpackReport(ByteView bytes);

}
