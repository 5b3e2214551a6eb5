#pragma once

#include "engine/rx/stream.h"
#include "framework/names.h"

// How long a run waits for others. The room itself takes leave of who falls silent; this is for members who are there,
// and yet don't say what all wait for.
namespace Orvane::Patience {

constexpr double WithMember = 12;  // seconds: longer than the room keeps the place of a device that stands still
constexpr double WithHost = 60;    // as long as loading may take

// Leaves the host then, as if he were gone; where one is the host oneself, never.
Subscription LeaveHostLater();

// What only the host can say.
template<class T> Stream<T> ForHost(Stream<T> word)
{
    return engine::Using([] { return LeaveHostLater(); }, [word](const Subscription&) { return word; });
}

}
