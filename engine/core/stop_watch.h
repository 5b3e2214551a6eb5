#pragma once

#include <chrono>

namespace engine {

// Of the machine's own time, which no rule of the game may look at.
class StopWatch {
public:
    double Milliseconds() const
    {
        return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - _start).count();
    }

private:
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

}
