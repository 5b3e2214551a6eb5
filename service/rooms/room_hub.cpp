#include "service/rooms/room_hub.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/net/binary.h"

namespace service {

using namespace engine::net;

namespace {

constexpr double longestSilence = 10;
// When this loop itself stood still, that was not the members' silence.
constexpr double longestStep = 0.25;

// A room with all its members has to fit into one message.
constexpr std::int32_t mostMembers = 8;
constexpr std::size_t largestTable = 96 * 1024;
constexpr std::size_t largestList = engine::net::longestMessage / 2;
constexpr std::size_t longestName = 64;

// What a member may not ask, or not now.
ENGINE_EXCEPTION(RefusedException, engine::Exception)

void Need(bool isAllowed, const char* otherwise)
{
    if (!isAllowed) throw RefusedException(otherwise);
}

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
    Need(SizeOf(merged) <= largestTable, "too many properties");
    table = std::move(merged);
}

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
    while (!member.isGone) {
        const auto bytes = member.link->Receive();
        if (!bytes) return;
        member.silence = 0;
        member.patience = longestSilence;
        try {
            auto request = UnpackRequest(*bytes);
            Need(!member.userID.empty() || std::holds_alternative<Hello>(request), "nobody knows yet who it is");
            std::visit([&](auto& message) { On(member, message); }, request);
        } catch (const engine::Exception& error) {
            engine::LogWarning("message of member \"" + member.userID + "\" dropped: " + error.Message());
        }
    }
}

// ---- Connection

void RoomHub::On(Member& member, const Hello& hello)
{
    Need(member.userID.empty(), "it has said who it is");
    member.userID = _ownerOf(hello.Ticket);
    if (member.userID.empty()) {
        member.isGone = true;  // a closed link is the answer
        engine::LogWarning("member without a valid ticket turned away");
        return;
    }
    member.nickname = hello.Nickname.substr(0, longestName);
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
    member.nickname = rename.Nickname.substr(0, longestName);
    if (member.room) member.room->Tell(MemberRenamed{member.number, member.nickname});
}

// ---- Lobbies

void RoomHub::On(Member& member, const JoinLobby&) { member.Tell(LobbyJoined{}); }
void RoomHub::On(Member& member, const LeaveLobby&) { member.Tell(LobbyLeft{}); }
