/*
 * Runs a room service and its members in one process, with time moved by hand. Each client gets
 * two functions, one that connects it to the service and one that gives its ticket; Pass then lets
 * the service and the clients take turns. Apart from room lists, what a client reports goes
 * through the Diary callbacks into plain strings, in order of arrival, where a test can look for
 * them.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/net/room_client.h"
#include "service/rooms/room_service.h"

// Writes down, in words, what a member is told.
class Diary : public engine::net::RoomReports {
public:
    std::vector<std::string> heard;
    std::vector<engine::net::ListedRoom> rooms;

    // Looks for the whole text among all that was heard; nothing here clears it, so an old report
    // counts too.
    bool Heard(const std::string& what) const { return std::find(heard.begin(), heard.end(), what) != heard.end(); }

    void OnConnected() override { heard.push_back("connected"); }
    void OnDisconnected() override { heard.push_back("disconnected"); }
    void OnLobbyJoined() override { heard.push_back("in the lobby"); }
    void OnRoomList(const std::vector<engine::net::ListedRoom>& list) override { rooms = list; }
    void OnRoomJoined() override { heard.push_back("joined"); }
    void OnEntryFailed(engine::net::Entry, engine::net::Refusal why) override
    {
        heard.push_back("refused " + std::to_string(static_cast<int>(why)));
    }
    void OnRoomLeft() override { heard.push_back("left"); }
    void OnPlayerEntered(const std::shared_ptr<engine::net::Player>& player) override { Note("enters", player); }
    void OnPlayerLeft(const std::shared_ptr<engine::net::Player>& player) override { Note("leaves", player); }
    void OnHostChanged(const std::shared_ptr<engine::net::Player>& player) override { Note("is host", player); }
    void OnRoomChanged(const engine::net::Table& changes) override { heard.push_back("room " + Keys(changes)); }
    void OnPlayerChanged(const std::shared_ptr<engine::net::Player>& player, const engine::net::Table& changes) override
    {
        Note("writes " + Keys(changes), player);
    }
    void OnWriteRefused(const std::vector<engine::net::Key>& keys) override
    {
        heard.push_back("may not write " + std::to_string(keys.size()));
    }
    void OnEvent(const engine::net::EventRaised& event) override
    {
        const auto* number = event.Content.As<std::int32_t>();
        heard.push_back("event " + std::to_string(event.Code) + " of " + std::to_string(event.Sender) + ": " +
                        (number ? std::to_string(*number) : "?"));
    }

private:
    void Note(const std::string& what, const std::shared_ptr<engine::net::Player>& player)
    {
        heard.push_back(std::to_string(player->Number) + " " + what);
    }
    static std::string Keys(const engine::net::Table& table)
    {
        std::string keys;
        // Keys must be text: for a numbered key get_if gives null, and there is nothing to read.
        for (const auto& entry : table) keys += *std::get_if<std::string>(&entry.first) + ";";
        return keys;
    }
};

// A member without a game.
class BareMember : public Diary {
public:
    // The Diary base is complete before client is made and outlives it, so reports find their
    // lists.
    explicit BareMember(engine::net::RoomAccess access) : client(std::move(access)) { client.Add(*this); }

    engine::net::RoomClient client;
};

// The room service with members in one process. The ticket of player "P1" is "ticket P1".
class RoomStage {
public:
    explicit RoomStage(service::Proofreader proofreader = {}) : service(OwnerOf, 1000, std::move(proofreader)) {}

    static std::string OwnerOf(const std::string& ticket)
    {
        return ticket.starts_with("ticket ") ? ticket.substr(7) : "";
    }

    engine::net::RoomAccess Access(const std::string& player)
    {
        // The name is captured by copy because the caller's string may be gone when the client
        // asks. The stage is captured by address and must stay where it is.
        return {[this] { return service.Connect(); }, [player] { return "ticket " + player; }};
    }

    BareMember& Join(const std::string& player, const std::string& gameVersion = "")
    {
        // The reference returned stays good as more join, because the vector holds pointers.
        members.push_back(std::make_unique<BareMember>(Access(player)));
        members.back()->client.SetGameVersion(gameVersion);
        members.back()->client.Connect();
        return *members.back();
    }

    void Pass(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += frame) {
            // The service goes first, so its answers can reach the clients in the same frame,
            // while what they send waits for the next. Pass(0) does nothing; 0.2 seconds take
            // about twelve frames.
            service.Tick(frame);
            for (const auto& member : members) member->client.Tick(frame);
        }
    }

    static constexpr double frame = 1 / 60.0;

    // Declared before members, so that the clients are destroyed while the service they connect to
    // still exists.
    service::RoomService service;
    std::vector<std::unique_ptr<BareMember>> members;
};
