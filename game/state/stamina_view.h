#pragma once

namespace Orvane {

// The player's tokens as they stand now. The server tells them only for the time of its last answer.
class StaminaView {
public:
    int Token() const;
    int TokenRecoverTime() const;  // seconds to the next one; 0 when no more grow
};

}
