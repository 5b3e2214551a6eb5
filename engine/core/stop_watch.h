#pragma once

#include <chrono>
#include <ctime>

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

// Counts only while this thread works: others may be busy.
class WorkWatch {
public:
    double Milliseconds() const { return Now() - _start; }

private:
    static double Now()
    {
        std::timespec now{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
        return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
    }

    double _start = Now();
};

}
