#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "engine/net/link.h"

namespace engine::net {

// The ways between members and a hub that live in one process. They carry the same bytes as a socket would, on the
// clock of whoever ticks it: what is sent arrives with a later tick, so nobody is called from inside his own call.
class LocalNetwork {
public:
    LocalNetwork();
    ~LocalNetwork();

    std::unique_ptr<Link> Connect();  // the member's end
    std::unique_ptr<Link> Accept();   // the hub's end of the next one that was connected, or none

    void Tick(double seconds);
    void SetDelay(double seconds);  // each way

    // Nothing passes any more, and nobody is told: a phone in a tunnel. Counted in the order of Connect.
    void Cut(std::size_t connection);

private:
    struct Clock;
    struct Wire;
    class End;

    std::shared_ptr<Clock> _clock;
    std::vector<std::weak_ptr<Wire>> _wires;
    std::size_t _accepted = 0;
};

}
