#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// How the host of a team answers who has asked to join it.
struct JoinAcceptNotification {
    static constexpr double Patience = 30;  // seconds

    // Yields once whether the player may join. A host who says nothing ends it with a TimeoutException, the end of the
    // login without a value.
    static Stream<bool> WaitForAccept(std::string teamCode);
};

}
