#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/net/local_network.h"
#include "engine/net/tcp.h"
#include "service/rooms/room_hub.h"

namespace service {

// The room hub with its two ways in: for members of this process, and through a port for those of others.
class RoomService {
public:
    explicit RoomService(TicketOwner ownerOf, std::size_t places = 1000, Proofreader proofreader = {})
        : _hub(std::move(ownerOf), places, std::move(proofreader))
    {
    }

    void Listen(std::uint16_t port, const engine::net::TcpSettings& settings = {})
    {
        _listener.emplace(port, settings);
    }
    void CloseDoor() { _listener->Close(); }  // who is in stays
    std::uint16_t Port() const { return _listener->Port(); }
    bool IsInUse() const { return _hub.IsInUse(); }
    const RoomHub& Hub() const { return _hub; }

    std::unique_ptr<engine::net::Link> Connect() { return _network.Connect(); }
    void Tick(double seconds, std::chrono::steady_clock::duration atMost = std::chrono::steady_clock::duration::max());

    engine::net::LocalNetwork& Network() { return _network; }

private:
    engine::net::LocalNetwork _network;
    std::optional<engine::net::TcpListener> _listener;
    RoomHub _hub;
};

}
