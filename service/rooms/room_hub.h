#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/link.h"
#include "engine/net/messages.h"
#include "service/places.h"

namespace service {

// Whose ticket it is: the player's id, or an empty text if the ticket is not valid.
using TicketOwner = std::function<std::string(const std::string& ticket)>;

// What players write for each other to read passes here before anybody sees it, and may be changed.
struct Proofreader {
    std::function<void(std::string& name)> Name;
    std::function<void(engine::net::Table& written)> Properties;
};

// Where members meet. The hub is the one authority on who is in a room, what the properties are, who its host is and in
// which order things happened: whatever a member asks takes effect here and goes out to everybody in the same order.
//
// It knows nothing of the game. It does know who somebody is (the account service says so, not the member) and that
// only a room's host may write the room. A damaged or forbidden message is logged and dropped; its sender stays. A
// member that falls silent is taken for gone.
class RoomHub {
    using Clock = std::chrono::steady_clock;
    using Duration = Clock::duration;

public:
    RoomHub(TicketOwner ownerOf, std::size_t places, Proofreader proofreader = {});
    ~RoomHub();

    void Connect(std::unique_ptr<engine::net::Link> link, const std::string& from);

    // Carries out what members have sent. Where others wait for the same thread, it may take only so long; what is left
    // then has its turn with the next tick.
    void Tick(double seconds, Duration atMost = Duration::max());
    bool IsInUse() const { return !_rooms.empty(); }
    std::size_t RoomCount() const { return _rooms.size(); }
    std::size_t MemberCount() const;  // who are connected and known

private:
    struct Member;
    struct Room;

    void HearAll(double seconds, Duration atMost);
    void Hear(Member& member, Duration atMost);
    bool MakePlaceFor(const Member& newcomer, const std::string& player);
    void Complain();
    [[noreturn]] void Refuse(Member& member, const engine::net::Table& changes, const char* why);

    void On(Member& member, engine::net::Hello& hello);
    void On(Member& member, const engine::net::Ping& ping);
    void On(Member& member, const engine::net::Away& away);
    void On(Member& member, engine::net::Rename& rename);
    void On(Member& member, const engine::net::JoinLobby&);
    void On(Member& member, const engine::net::ListRooms& wish);
    void On(Member& member, engine::net::CreateRoom& wish);
    void On(Member& member, engine::net::JoinRoom& wish);
    void On(Member& member, engine::net::JoinRandomRoom& wish);
    void On(Member& member, const engine::net::LeaveRoom&);
    void On(Member& member, engine::net::ChangeRoom& change);
    void On(Member& member, const engine::net::OpenRoom& wish);
    void On(Member& member, const engine::net::ShowRoom& wish);
    void On(Member& member, engine::net::ChangeSelf& change);
    void On(Member& member, engine::net::RaiseEvent& event);
    void On(Member& member, engine::net::Share& share);
    void PassOn(Member& member, engine::net::Receivers to, engine::net::Report report);

    void Proofread(std::string& name) const;
    void Proofread(engine::net::Table& written) const;
    Room* FindRoom(const Member& asker, const std::string& name) const;
    void Enter(Member& member, Room& room, engine::net::Entry how);
    void Leave(Member& member);

    TicketOwner _ownerOf;
    Proofreader _proofreader;
    std::size_t _places;
    Origins _origins;
    std::vector<std::unique_ptr<Member>> _members;  // in the order in which they came
    std::size_t _next = 0;                          // to be heard
    std::vector<std::unique_ptr<Room>> _rooms;      // the oldest first
    double _now = 0;
    double _untilComplaint = 0;
};

}
