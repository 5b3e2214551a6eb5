#include "service/rooms/room_hub.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/guid.h"
#include "engine/core/log.h"
#include "engine/net/binary.h"

namespace service {

using engine::ByteView;
using namespace engine::net;

namespace {

constexpr double longestSilence = 10;
// When this loop itself stood still, that was not the members' silence.
constexpr double longestStep = 0.25;

// Whoever says more has to wait, so that the others get their turn.
constexpr int mostMessagesPerTick = 500;

// A room with all its members has to fit into one message.
constexpr std::int32_t mostMembers = 8;
constexpr std::size_t largestTable = 96 * 1024;
constexpr std::size_t largestList = longestMessage / 2;
constexpr std::size_t longestName = 128;
constexpr std::size_t mostLobbyKeys = 32;

void Need(bool isAllowed, const char* otherwise)
{
    if (!isAllowed) throw engine::InvalidOperationException(otherwise);
}

bool IsName(const std::string& text) { return text.size() <= longestName; }

std::size_t SizeOf(const Table& table)
{
    Writer writer;
    Write(writer, table);
    return writer.Written().size();
}

void MergeBounded(Table& table, const Table& changes)
{
    auto merged = table;
    Merge(merged, changes);
    // The changes go out to others too, and those that only remove leave no trace in the table.
    Need(SizeOf(merged) <= largestTable && SizeOf(changes) <= largestTable, "too many properties");
    table = std::move(merged);
}

// The one form of filter there is: C0 = '1.2.3'.
struct Filter {
    std::string key;
    std::string text;

    static Filter Parse(const std::string& filter)
    {
        const auto equals = filter.find(" = '");
        Need(equals != std::string::npos && filter.size() > equals + 4 && filter.back() == '\'', "unknown filter");
        return {filter.substr(0, equals), filter.substr(equals + 4, filter.size() - equals - 5)};
    }

    bool Fits(const Table& properties) const
    {
        const auto* found = Find<std::string>(properties, key);
        return found && *found == text;
    }
};

}

struct RoomHub::Member {
    std::unique_ptr<Link> link;
    bool isGone = false;
    double silence = 0;
    double patience = longestSilence;

    std::string userID;  // empty until the account service has named it
    std::string nickname;
    std::string gameVersion;

    Room* room = nullptr;
    std::int32_t number = 0;
    Table properties;

    void Tell(ByteView bytes) { link->Send(bytes); }
    void Tell(Report report) { Tell(Pack(std::move(report))); }
    MemberState State() const { return {number, userID, nickname, properties}; }
    bool IsHost() const;
};

struct RoomHub::Room {
    std::string gameVersion;  // those of another one never meet
    std::string name;
    std::string lobby;
    std::int32_t mostMembers = 0;
    bool isVisible = true;
    bool isOpen = true;
    Table properties;
    std::vector<std::string> lobbyKeys;

    std::vector<Member*> members;  // in the order in which they came; the first is the host
    std::int32_t lastNumber = 0;

    bool IsFull() const { return static_cast<std::int32_t>(members.size()) >= mostMembers; }
    bool IsListed(const Member& asker, const std::string& in) const
    {
        return isVisible && isOpen && lobby == in && gameVersion == asker.gameVersion;
    }

    Table Listed() const
    {
        Table listed;
        for (const auto& key : lobbyKeys) {
            const auto found = properties.find(key);
            if (found != properties.end()) listed.insert(*found);
        }
        return listed;
    }

    void Tell(Report report)
    {
        const auto bytes = Pack(std::move(report));
        for (auto* member : members) member->Tell(bytes);
    }
};

bool RoomHub::Member::IsHost() const { return room && room->members.front() == this; }

RoomHub::RoomHub(TicketOwner ownerOf) : _ownerOf(std::move(ownerOf)) {}
RoomHub::~RoomHub() = default;

void RoomHub::Connect(std::unique_ptr<Link> link)
{
    _members.push_back(std::make_unique<Member>());
    _members.back()->link = std::move(link);
}

void RoomHub::Tick(double seconds)
{
    _now += seconds;
    for (const auto& member : _members) {
        Hear(*member);
        member->silence += std::min(seconds, longestStep);
        if (member->link->IsClosed() || member->silence > member->patience) member->isGone = true;
    }
    // Their leaving is told to others, so nobody is freed before all have left.
    for (const auto& member : _members) {
        if (member->isGone) Leave(*member);
    }
    std::erase_if(_members, [](auto& member) { return member->isGone; });
}

void RoomHub::Hear(Member& member)
{
    for (int left = mostMessagesPerTick; left > 0 && !member.isGone; --left) {
        const auto bytes = member.link->Receive();
        if (!bytes) return;
        if (!member.userID.empty()) {  // a stranger has only so long to say who it is
            member.silence = 0;
            member.patience = longestSilence;
        }
        try {
            auto request = UnpackRequest(*bytes);
            Need(!member.userID.empty() || std::holds_alternative<Hello>(request), "nobody knows yet who it is");
            std::visit([&](auto& message) { On(member, message); }, request);
        } catch (...) {
            engine::LogWarning("message of member \"" + member.userID +
                               "\" dropped: " + engine::Describe(std::current_exception()));
        }
    }
}

// ---- Connection

void RoomHub::On(Member& member, const Hello& hello)
{
    Need(member.userID.empty(), "it has said who it is");
    Need(IsName(hello.Nickname) && IsName(hello.GameVersion), "its name or version is too long");
    member.userID = _ownerOf(hello.Ticket);
    if (member.userID.empty()) {
        member.isGone = true;  // a closed link is the answer
        engine::LogWarning("member without a valid ticket turned away");
        return;
    }
    member.nickname = hello.Nickname;
    member.gameVersion = hello.GameVersion;
    member.Tell(Welcome{member.userID});
}

void RoomHub::On(Member& member, const Ping& ping)
{
    member.Tell(Pong{ping.SentAt, static_cast<std::int64_t>(_now * 1000)});
}

void RoomHub::On(Member& member, const Away& away)
{
    member.patience = std::clamp(away.Milliseconds / 1000.0, 0.0, 60.0);
}

void RoomHub::On(Member& member, const Rename& rename)
{
    Need(IsName(rename.Nickname), "its name is too long");
    member.nickname = rename.Nickname;
    if (member.room) member.room->Tell(MemberRenamed{member.number, member.nickname});
}

// ---- Lobbies

// Nobody needs to be known in a lobby: it is only what its rooms have in common.
void RoomHub::On(Member& member, const JoinLobby&) { member.Tell(LobbyJoined{}); }

void RoomHub::On(Member& member, const ListRooms& wish)
{
    const auto filter = Filter::Parse(wish.Filter);
    RoomList list;
    std::size_t size = 0;
    for (const auto& room : _rooms) {
        if (!room->IsListed(member, wish.Lobby)) continue;
        auto properties = room->Listed();
        if (!filter.Fits(properties)) continue;
        size += SizeOf(properties) + longestName;
        if (size > largestList) break;
        list.Rooms.push_back(
            {room->name, static_cast<std::int32_t>(room->members.size()), room->mostMembers, std::move(properties)});
    }
    member.Tell(std::move(list));
}

// ---- Coming and going

RoomHub::Room* RoomHub::FindRoom(const Member& asker, const std::string& name) const
{
    const auto found = std::find_if(_rooms.begin(), _rooms.end(), [&](auto& room) {
        return room->name == name && room->gameVersion == asker.gameVersion;
    });
    return found == _rooms.end() ? nullptr : found->get();
}

void RoomHub::On(Member& member, CreateRoom& wish)
{
    Need(!member.room, "it is in a room");
    Need(IsName(wish.Name) && IsName(wish.Lobby), "the name of the room or its lobby is too long");
    Need(wish.LobbyKeys.size() <= mostLobbyKeys && std::ranges::all_of(wish.LobbyKeys, IsName), "too many lobby keys");
    Need(wish.MostMembers > 0 && wish.MostMembers <= mostMembers, "a room of a size that there is not");
    // Nobody can guess a name that the hub chose, so nobody finds a room that is not listed.
    if (wish.Name.empty()) wish.Name = engine::Guid::NewGuid().ToString();
    if (FindRoom(member, wish.Name)) return member.Tell(EntryFailed{Entry::Create, Refusal::NameTaken});

    auto room = std::make_unique<Room>();
    room->gameVersion = member.gameVersion;
    room->name = std::move(wish.Name);
    room->lobby = std::move(wish.Lobby);
    room->mostMembers = wish.MostMembers;
    room->isVisible = wish.IsVisible;
    room->lobbyKeys = std::move(wish.LobbyKeys);
    MergeBounded(room->properties, wish.Properties);
    MergeBounded(member.properties, wish.Self);
    _rooms.push_back(std::move(room));
    Enter(member, *_rooms.back(), Entry::Create);
}

void RoomHub::On(Member& member, const JoinRoom& wish)
{
    Need(!member.room, "it is in a room");
    auto* room = FindRoom(member, wish.Name);
    const auto refuse = [&](Refusal why) { member.Tell(EntryFailed{Entry::Join, why}); };
    if (!room) return refuse(Refusal::Missing);
    if (!room->isOpen) return refuse(Refusal::Closed);
    if (room->IsFull()) return refuse(Refusal::Full);
    MergeBounded(member.properties, wish.Self);
    Enter(member, *room, Entry::Join);
}

void RoomHub::On(Member& member, const JoinRandomRoom& wish)
{
    Need(!member.room, "it is in a room");
    const auto fits = [&](const std::unique_ptr<Room>& room) {
        if (!room->IsListed(member, wish.Lobby) || room->IsFull() || room->mostMembers != wish.MostMembers)
            return false;
        const auto properties = room->Listed();
        return std::all_of(wish.Expected.begin(), wish.Expected.end(), [&](const auto& expected) {
            const auto found = properties.find(expected.first);
            return found != properties.end() && found->second == expected.second;
        });
    };
    const auto found = std::find_if(_rooms.begin(), _rooms.end(), fits);
    if (found == _rooms.end()) return member.Tell(EntryFailed{Entry::JoinRandom, Refusal::NoneFits});
    MergeBounded(member.properties, wish.Self);
    Enter(member, **found, Entry::JoinRandom);
}

void RoomHub::Enter(Member& member, Room& room, Entry how)
{
    member.room = &room;
    member.number = ++room.lastNumber;
    room.Tell(MemberEntered{member.State()});
    room.members.push_back(&member);

    RoomEntered entered{how == Entry::Create,
                        room.name,
                        room.mostMembers,
                        room.isVisible,
                        room.isOpen,
                        room.properties,
                        member.number,
                        room.members.front()->number,
                        {}};
    for (const auto* other : room.members) entered.Members.push_back(other->State());
    member.Tell(std::move(entered));
}

void RoomHub::On(Member& member, const LeaveRoom&)
{
    Need(member.room, "it is in no room");
    Leave(member);
    member.Tell(RoomLeft{});
}

void RoomHub::Leave(Member& member)
{
    auto* room = std::exchange(member.room, nullptr);
    if (!room) return;
    member.properties.clear();  // it brings them along when it comes again
    std::erase(room->members, &member);
    if (room->members.empty()) {
        std::erase_if(_rooms, [&](auto& other) { return other.get() == room; });
    } else {
        room->Tell(MemberLeft{member.number, room->members.front()->number});
    }
}

// ---- In the room

void RoomHub::On(Member& member, const ChangeRoom& change)
{
    Need(member.IsHost(), "only the host may change the room");
    MergeBounded(member.room->properties, change.Changes);
    member.room->Tell(RoomChanged{change.Changes});
}

void RoomHub::On(Member& member, const OpenRoom& wish)
{
    Need(member.IsHost(), "only the host may open or close the room");
    member.room->isOpen = wish.IsOpen;
    member.room->Tell(RoomOpened{member.room->isVisible, wish.IsOpen});
}

void RoomHub::On(Member& member, const ShowRoom& wish)
{
    Need(member.IsHost(), "only the host may show or hide the room");
    member.room->isVisible = wish.IsVisible;
    member.room->Tell(RoomOpened{wish.IsVisible, member.room->isOpen});
}

void RoomHub::On(Member& member, const ChangeSelf& change)
{
    if (!member.room) return;  // sent on the way into a room that refused it, or out of one
    MergeBounded(member.properties, change.Changes);
    member.room->Tell(MemberChanged{member.number, change.Changes});
}

void RoomHub::On(Member& member, RaiseEvent& event)
{
    PassOn(member, event.To, EventRaised{event.Code, member.number, std::move(event.Content)});
}

void RoomHub::On(Member& member, Share& share)
{
    PassOn(member, share.To, Shared{member.number, std::move(share.Content)});
}

void RoomHub::PassOn(Member& member, Receivers to, Report report)
{
    Need(member.room, "it is in no room");
    const auto bytes = Pack(std::move(report));
    Need(bytes.size() <= longestMessage, "too long to pass on");  // with its sender it is longer than it came
    for (auto* other : member.room->members) {
        const bool isMeant = to == Receivers::All || (to == Receivers::Host && other->IsHost()) ||
                             (to == Receivers::Others && other != &member);
        if (isMeant) other->Tell(bytes);
    }
}

}
