#include "service/rooms/room_hub.h"

#include <algorithm>
#include <ranges>

#include "engine/core/exception.h"
#include "engine/core/guid.h"
#include "engine/core/log.h"
#include "engine/net/binary.h"

namespace service {

using engine::ByteView;
using namespace engine::net;

namespace {

constexpr double longestSilence = 10;
constexpr double longestGathering = 40;  // of strangers
// When this loop itself stood still, that was not the members' silence.
constexpr double longestStep = 0.25;

// Whoever says more has to wait, so that the others get their turn.
constexpr int mostMessagesPerTick = 500;
constexpr int leastHeardPerTurn = 4;            // members, if each has more to say than there is time
constexpr std::size_t bytesPerTurn = 8 * 1024;  // a single message can take longer than a turn

// Each connection costs one of the process's files. So many of all places are kept for those who haven't said yet who
// they are.
constexpr std::size_t strangersIn = 8;
constexpr double betweenComplaints = 60;
constexpr std::ptrdiff_t mostOfOnePlayer = 3;  // a lost one lives on until its silence tells
constexpr int mostFaultsLogged = 10;           // of one connection

// A room with all its members has to fit into one message.
constexpr std::int32_t mostMembers = 8;
constexpr std::size_t largestTable = 96 * 1024;
// Tiny values cost far more time than their bytes tell. Only what stays packed may be longer.
constexpr std::size_t largestUnpacked = 128 * 1024;
constexpr std::size_t largestList = longestMessage / 2;
constexpr std::size_t largestShown = 32 * 1024;  // of one room, so that no few of them fill the list
constexpr std::size_t longestName = 128;
constexpr std::size_t mostLobbyKeys = 32;

constexpr const char* tooMany = "too many properties";

void Need(bool isAllowed, const char* otherwise)
{
    if (!isAllowed) throw engine::InvalidOperationException(otherwise);
}

bool StaysPacked(ByteView message)
{
    static const auto kind = Pack(Request(Share()))[0];
    return !message.empty() && message[0] == kind;
}

bool IsName(const std::string& text) { return text.size() <= longestName; }

std::size_t SizeOf(const Table::value_type& property)
{
    Writer writer;
    Write(writer, property.first);
    Write(writer, property.second);
    return writer.Written().size();
}

// What a room or a member has written. A change costs what it holds itself, however much is there already.
class Properties {
public:
    const Table& All() const { return _all; }

    // As a whole or not at all.
    bool Change(const Table& changes)
    {
        auto size = _size;
        std::size_t sent = 0;  // goes out to others too, even if it only removes
        for (const auto& change : changes) {
            const auto added = SizeOf(change);
            sent += added;
            if (sent > largestTable) return false;
            if (!change.second.IsNone()) size += added;
            if (const auto old = _all.find(change.first); old != _all.end()) size -= SizeOf(*old);
        }
        if (size > largestTable) return false;
        Merge(_all, changes);
        _size = size;
        return true;
    }

    void Clear() { *this = {}; }

private:
    Table _all;
    std::size_t _size = 0;
};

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
};

}

struct RoomHub::Member {
    std::unique_ptr<Link> link;
    Origins::Origin from;
    bool isGone = false;
    double silence = 0;
    double patience = longestSilence;
    std::size_t rest = 0;  // turns that it sits out

    std::string userID;  // empty until the account service has named it
    std::string nickname;
    std::string gameVersion;

    Room* room = nullptr;
    std::int32_t number = 0;
    Properties properties;
    int faults = 0;

    bool IsStranger() const { return userID.empty(); }
    void Tell(ByteView bytes) { link->Send(bytes); }
    void Tell(Report report) { Tell(Pack(std::move(report))); }
    MemberState State() const { return {number, userID, nickname, properties.All()}; }
    bool IsHost() const;
};

struct RoomHub::Room {
    std::string gameVersion;  // those of another one never meet
    std::string name;
    std::string lobby;
    double since = 0;
    bool wasLeft = false;  // by a guest
    std::int32_t mostMembers = 0;
    bool isVisible = true;
    bool isOpen = true;
    Properties properties;
    std::vector<std::string> lobbyKeys;

    std::vector<Member*> members;  // in the order in which they came; the first is the host
    std::int32_t lastNumber = 0;

    bool IsFull() const { return static_cast<std::int32_t>(members.size()) >= mostMembers; }
    bool IsListed(const Member& asker, const std::string& in) const
    {
        return isVisible && isOpen && !IsFull() && lobby == in && gameVersion == asker.gameVersion;
    }

    bool Shows(const Key& key, const Value& value) const
    {
        const auto found = properties.All().find(key);
        return found != properties.All().end() && found->second == value &&
               std::ranges::any_of(lobbyKeys, [&](auto& shown) { return Key(shown) == key; });
    }

    Table Shown() const
    {
        Table shown;
        for (const auto& key : lobbyKeys) {
            const auto found = properties.All().find(key);
            if (found != properties.All().end()) shown.insert(*found);
        }
        return shown;
    }

    void Tell(Report report)
    {
        const auto bytes = Pack(std::move(report));
        for (auto* member : members) member->Tell(bytes);
    }
};

bool RoomHub::Member::IsHost() const { return room && room->members.front() == this; }

RoomHub::RoomHub(TicketOwner ownerOf, std::size_t places, Proofreader proofreader)
    : _ownerOf(std::move(ownerOf)), _proofreader(std::move(proofreader)), _places(places)
{
}
RoomHub::~RoomHub() = default;

void RoomHub::Connect(std::unique_ptr<Link> link, const std::string& from)
{
    const auto isStranger = [](const auto& member) { return member->IsStranger(); };
    auto strangers = _members | std::views::filter(isStranger);
    if (std::ranges::distance(strangers) >= static_cast<std::ptrdiff_t>(_places / strangersIn + 1)) {
        // Of the address with the most connections, the one that has kept us waiting longest.
        const auto most =
            std::ranges::max_element(strangers, {}, [](auto& member) { return member->from.use_count(); });
        _members.erase(most.base());
    }
    _members.push_back(std::make_unique<Member>());
    _members.back()->link = std::move(link);
    _members.back()->from = _origins.Enter(from);
}

void RoomHub::Tick(double seconds, Duration atMost)
{
    _now += seconds;
    HearAll(std::min(seconds, longestStep), atMost);
    for (const auto& member : _members) {
        if (member->link->IsClosed() || member->silence > member->patience) member->isGone = true;
    }
    // Their leaving is told to others, so nobody is freed before all have left.
    for (const auto& member : _members) {
        if (member->isGone) Leave(*member);
    }
    std::erase_if(_members, [](auto& member) { return member->isGone; });
}

std::size_t RoomHub::MemberCount() const
{
    return static_cast<std::size_t>(
        std::ranges::count_if(_members, [](const auto& member) { return !member->IsStranger(); }));
}

// When time runs out, the next turn begins with those who weren't heard in this one.
void RoomHub::HearAll(double seconds, Duration atMost)
{
    const bool doOthersWait = atMost != Duration::max();
    const auto begin = Clock::now();
    for (auto left = _members.size(); left > 0 && Clock::now() - begin < atMost; --left) {
        _next %= _members.size();
        auto& member = *_members[_next++];
        if (doOthersWait && member.rest > 0) {
            --member.rest;
            continue;
        }
        Hear(member, atMost / leastHeardPerTurn);
        member.silence += seconds;
    }
}

void RoomHub::Hear(Member& member, Duration atMost)
{
    const auto begin = Clock::now();
    for (int left = mostMessagesPerTick; left > 0 && !member.isGone && Clock::now() - begin < atMost; --left) {
        const auto bytes = member.link->Receive();
        if (!bytes) return;
        member.rest += bytes->size() / bytesPerTurn;
        if (!member.IsStranger()) {  // a stranger has only so long to say who it is
            member.silence = 0;
            member.patience = longestSilence;
        }
        try {
            Need(bytes->size() <= largestUnpacked || StaysPacked(*bytes), "more than is read at once");
            auto request = UnpackRequest(*bytes);
            Need(!member.IsStranger() || std::holds_alternative<Hello>(request), "nobody knows yet who it is");
            std::visit([&](auto& message) { On(member, message); }, request);
        } catch (...) {
            if (member.IsStranger()) {
                member.isGone = true;  // it speaks something else, and anybody can fill a log
            } else if (++member.faults <= mostFaultsLogged) {
                engine::LogWarning("message of member \"" + member.userID +
                                   "\" dropped: " + engine::Describe(std::current_exception()));
            }
        }
    }
}

void RoomHub::Proofread(std::string& name) const
{
    if (_proofreader.Name) _proofreader.Name(name);
}

void RoomHub::Proofread(Table& written) const
{
    if (_proofreader.Properties) _proofreader.Properties(written);
}

// ---- Connection

void RoomHub::On(Member& member, Hello& hello)
{
    Need(member.IsStranger(), "it has said who it is");
    Need(IsName(hello.Nickname) && IsName(hello.GameVersion), "its name or version is too long");
    const auto player = _ownerOf(hello.Ticket);
    if (player.empty()) {
        member.isGone = true;  // a closed link is the answer
        engine::LogWarning("member without a valid ticket turned away");
        return;
    }
    if (!MakePlaceFor(member, player)) {
        member.Tell(EntryFailed{Entry::Join, Refusal::NoPlace});
        member.isGone = true;
        return Complain();
    }
    Proofread(hello.Nickname);
    member.userID = player;
    member.nickname = hello.Nickname;
    member.gameVersion = hello.GameVersion;
    member.Tell(Welcome{member.userID});
}

// When all places are taken, the address with the most of them loses one that stands in no room. Who has no more than
// the newcomer keeps his.
bool RoomHub::MakePlaceFor(const Member& newcomer, const std::string& player)
{
    const auto isOwn = [&](const auto& member) { return !member->isGone && member->userID == player; };
    if (std::ranges::count_if(_members, isOwn) >= mostOfOnePlayer) {
        (*std::ranges::find_if(_members, isOwn))->isGone = true;
        return true;
    }
    const auto isKnown = [](const auto& member) { return !member->IsStranger() && !member->isGone; };
    const auto most = static_cast<std::ptrdiff_t>(_places - _places / strangersIn);
    if (std::ranges::count_if(_members, isKnown) < most) return true;

    auto idle = _members | std::views::filter([&](const auto& member) { return isKnown(member) && !member->room; });
    const auto loser = std::ranges::max_element(idle, {}, [](auto& member) { return member->from.use_count(); });
    if (loser == idle.end() || (*loser)->from.use_count() <= newcomer.from.use_count()) return false;
    (*loser)->isGone = true;
    return true;
}

void RoomHub::Complain()
{
    if (_now < _untilComplaint) return;
    _untilComplaint = _now + betweenComplaints;
    engine::LogWarning(
        "The rooms are full: " + std::to_string(_places) +
        " places are all that this process's limit of files (ulimit -n) and the memory allow. Who comes now "
        "is told so. Raise the limit, or start another room server.");
}

void RoomHub::On(Member& member, const Ping& ping)
{
    member.Tell(Pong{ping.SentAt, static_cast<std::int64_t>(_now * 1000)});
}

void RoomHub::On(Member& member, const Away& away)
{
    member.patience = std::clamp(away.Milliseconds / 1000.0, 0.0, 60.0);
}

void RoomHub::On(Member& member, Rename& rename)
{
    Need(IsName(rename.Nickname), "its name is too long");
    Proofread(rename.Nickname);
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
    for (const auto& room : std::views::reverse(_rooms)) {
        if (!room->IsListed(member, wish.Lobby) || !room->Shows(filter.key, filter.text)) continue;
        auto properties = room->Shown();
        std::size_t shown = longestName;
        for (const auto& property : properties) shown += SizeOf(property);
        if (shown > largestShown) continue;
        size += shown;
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

    Proofread(wish.Properties);
    Proofread(wish.Self);
    auto room = std::make_unique<Room>();
    room->gameVersion = member.gameVersion;
    room->name = std::move(wish.Name);
    room->lobby = std::move(wish.Lobby);
    room->since = _now;
    room->mostMembers = wish.MostMembers;
    room->isVisible = wish.IsVisible;
    room->lobbyKeys = std::move(wish.LobbyKeys);
    Need(room->properties.Change(wish.Properties), tooMany);
    Need(member.properties.Change(wish.Self), tooMany);
    _rooms.push_back(std::move(room));
    Enter(member, *_rooms.back(), Entry::Create);
}

void RoomHub::On(Member& member, JoinRoom& wish)
{
    Need(!member.room, "it is in a room");
    auto* room = FindRoom(member, wish.Name);
    const auto refuse = [&](Refusal why) { member.Tell(EntryFailed{Entry::Join, why}); };
    if (!room) return refuse(Refusal::Missing);
    if (!room->isOpen) return refuse(Refusal::Closed);
    if (room->IsFull()) return refuse(Refusal::Full);
    Proofread(wish.Self);
    Need(member.properties.Change(wish.Self), tooMany);
    Enter(member, *room, Entry::Join);
}

void RoomHub::On(Member& member, JoinRandomRoom& wish)
{
    Need(!member.room, "it is in a room");
    const auto fits = [&](const std::unique_ptr<Room>& room) {
        return room->IsListed(member, wish.Lobby) && room->mostMembers == wish.MostMembers &&
               std::ranges::all_of(wish.Expected, [&](auto& one) { return room->Shows(one.first, one.second); });
    };
    // Who has waited longest comes first, unless he seems to wait for nothing.
    const auto isIdle = [&](const std::unique_ptr<Room>& room) {
        return room->wasLeft || _now - room->since > longestGathering;
    };
    auto found = std::ranges::find_if(_rooms, [&](const auto& room) { return fits(room) && !isIdle(room); });
    if (found == _rooms.end()) found = std::ranges::find_if(_rooms, fits);
    if (found == _rooms.end()) return member.Tell(EntryFailed{Entry::JoinRandom, Refusal::NoneFits});
    Proofread(wish.Self);
    Need(member.properties.Change(wish.Self), tooMany);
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
                        room.properties.All(),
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
    member.properties.Clear();  // it brings them along when it comes again
    room->wasLeft = room->wasLeft || room->members.front() != &member;
    std::erase(room->members, &member);
    if (room->members.empty()) {
        std::erase_if(_rooms, [&](auto& other) { return other.get() == room; });
    } else {
        room->Tell(MemberLeft{member.number, room->members.front()->number});
    }
}

// ---- In the room

void RoomHub::On(Member& member, ChangeRoom& change)
{
    if (!member.IsHost()) return Refuse(member, change.Changes, "only the host may change the room");
    Proofread(change.Changes);
    if (!member.room->properties.Change(change.Changes)) return Refuse(member, change.Changes, tooMany);
    member.room->Tell(RoomChanged{change.Changes});
}

void RoomHub::Refuse(Member& member, const Table& changes, const char* why)
{
    WriteRefused refused;
    for (const auto& change : changes) refused.Keys.push_back(change.first);
    member.Tell(std::move(refused));
    throw engine::InvalidOperationException(why);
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

void RoomHub::On(Member& member, ChangeSelf& change)
{
    if (!member.room) return;  // sent on the way into a room that refused it, or out of one
    Proofread(change.Changes);
    if (!member.properties.Change(change.Changes)) return Refuse(member, change.Changes, tooMany);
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
