/*
 * Each tick moves the in-process network, gives new links to the hub, local ones with an empty
 * address, and ticks the hub last.
 */
#include "service/rooms/room_service.h"

namespace service {

void RoomService::Tick(double seconds, std::chrono::steady_clock::duration atMost)
{
    _network.Tick(seconds);
    while (auto link = _network.Accept()) _hub.Connect(std::move(link), "");
    if (_listener) {
        _listener->Listen();
        std::string from;
        while (auto link = _listener->Accept(&from)) _hub.Connect(std::move(link), from);
    }
    _hub.Tick(seconds, atMost);
}

}
