/*
 * Starts the server program as a child process and learns its ports from the line it prints, so
 * that a test can talk to it from outside and measure the processor time it takes. The constructor
 * returns only once that line has been read; the destructor ends the process and waits for it.
 */
#pragma once

#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <fstream>
#include <string>

#include "engine/core/exception.h"
#include "engine/core/process.h"

// What a process has taken of a core so far.
inline double SecondsOf(pid_t process)
{
    std::ifstream file("/proc/" + std::to_string(process) + "/stat");
    std::string word;
    // The program's name stands in brackets and may hold spaces, so words are counted from behind
    // it: eleven are skipped, then come the ticks in user and in system mode. 250 ticks at 100 a
    // second are 2.5 seconds.
    std::getline(file, word, ')');
    for (int i = 0; i < 11; ++i) file >> word;
    double user = 0, system = 0;
    file >> user >> system;
    return (user + system) / static_cast<double>(sysconf(_SC_CLK_TCK));
}

// The program that only serves, in a process of its own, on any free ports.
class OwnServer {
public:
    explicit OwnServer(const std::string& place)
    {
        int ends[2];
        if (pipe(ends) != 0) throw engine::IOException("no pipe");
        const auto program = engine::ProgramFolder() + "/server";
        _process = fork();
        if (_process == 0) {
            // Should the test die without running its destructors, the server goes with it.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            dup2(ends[1], STDOUT_FILENO);
            execl(program.c_str(), "server", "0", place.c_str(), nullptr);
            // Not exit, which would run handlers and flush buffers copied from the parent.
            _exit(1);
        }
        // With this end left open here, the read below would wait forever if the child died
        // without a word.
        close(ends[1]);
        auto* said = fdopen(ends[0], "r");
        int port = 0, rooms = 0;
        const bool isReady = std::fscanf(said, "Answering on port %d, rooms on %d", &port, &rooms) == 2;
        std::fclose(said);
        if (!isReady) throw engine::IOException(program + " doesn't start");
        Port = static_cast<std::uint16_t>(port);
        RoomPort = static_cast<std::uint16_t>(rooms);
    }
    ~OwnServer()
    {
        kill(_process, SIGINT);
        waitpid(_process, nullptr, 0);
    }
    OwnServer(const OwnServer&) = delete;

    pid_t Process() const { return _process; }

    std::uint16_t Port = 0;
    std::uint16_t RoomPort = 0;

private:
    pid_t _process = 0;
};
