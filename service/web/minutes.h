#pragma once

#include <chrono>
#include <cstddef>
#include <string>

namespace service {

// Tells the owner of a server how it is: a line a minute, if anything has changed.
class Minutes {
public:
    using Clock = std::chrono::steady_clock;

    void Count(Clock::duration took, bool hasFailed);
    // The line, once a minute; else empty.
    std::string Tell(Clock::time_point now, std::size_t players, std::size_t rooms);

private:
    Clock::time_point _next = Clock::now() + std::chrono::minutes(1);
    Clock::duration _slowest{};
    int _errors = 0;
    std::string _told = "0 players, 0 rooms, slowest call 0 ms, 0 errors";
};

}
