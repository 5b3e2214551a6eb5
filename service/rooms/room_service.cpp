#include "service/rooms/room_service.h"

namespace service {

void RoomService::Tick(double seconds, std::chrono::steady_clock::duration atMost)
{
    _network.Tick(seconds);
    while (auto link = _network.Accept()) _hub.Connect(std::move(link));
    if (_listener) {
        while (auto link = _listener->Accept()) _hub.Connect(std::move(link));
    }
    _hub.Tick(seconds, atMost);
}

}
