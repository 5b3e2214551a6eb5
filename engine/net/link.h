#pragma once

#include <cstddef>
#include <optional>

#include "engine/core/bytes.h"

namespace engine::net {

// No message may be longer. It bounds what a damaged or hostile one can make the other end store.
constexpr std::size_t longestMessage = 1024 * 1024;

// One end of the way between a member and the room hub: whole messages, in the order in which they were sent.
// Who drops its end closes the way.
class Link {
public:
    virtual ~Link() = default;

    virtual void Send(ByteView message) = 0;
    virtual std::optional<Bytes> Receive() = 0;  // the next message that has arrived, if any
    virtual bool IsClosed() const = 0;           // true only once everything that had arrived has been received
};

}
