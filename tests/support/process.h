/*
 * Forks the children, each with a pipe for its text, polls until all have ended or 90 seconds are
 * over, and then reads the pipes in order of number.
 */
#pragma once

#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <string>
#include <vector>

// Does the same in several processes at once, each with its number, and meanwhile lets time pass in this one. Yields
// what they had to say, without those that died.
template<class Play, class Pass> std::vector<std::string> RunProcesses(int count, Play play, Pass pass)
{
    struct Process {
        pid_t id;
        int output;
        bool hasEnded = false;
    };
    std::vector<Process> all;
    for (int number = 0; number < count; ++number) {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        const pid_t id = fork();
        if (id == 0) {
            const std::string said = play(number);
            const bool isWhole = write(ends[1], said.data(), said.size()) == static_cast<ssize_t>(said.size());
            // Leaves without running destructors and exit handlers copied from the parent.
            _exit(isWhole ? 0 : 1);
        }
        // While this end stayed open here, the read below would never see the end of the text.
        close(ends[1]);
        all.push_back({id, ends[0]});
    }

    using RealTime = std::chrono::steady_clock;
    const auto end = RealTime::now() + std::chrono::seconds(90);
    for (bool isRunning = true; isRunning && RealTime::now() < end;) {
        usleep(1000);
        pass(0.001);
        isRunning = false;
        for (auto& process : all) {
            // An ended child can be waited for only once, so hasEnded is asked first.
            process.hasEnded = process.hasEnded || waitpid(process.id, nullptr, WNOHANG) == process.id;
            isRunning = isRunning || !process.hasEnded;
        }
    }

    std::vector<std::string> said;
    for (const auto& process : all) {
        std::string text;
        char part[4096];
        for (ssize_t size; (size = read(process.output, part, sizeof part)) > 0;) text.append(part, size);
        close(process.output);
        // A silent child is left out too, so the place in the result isn't its number.
        if (!text.empty()) said.push_back(text);
    }
    return said;
}
