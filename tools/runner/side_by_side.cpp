/*
 * Forks the workers, lets each compute its share of the pieces and gathers their answers in the
 * parent. Every answer travels as one line, the piece's number, a space and the text, through a
 * pipe of the worker's own. The parent polls all pipes together and hands over each line as soon
 * as it is complete, so answers arrive in no fixed order. A text with a line break in it would be
 * cut in two.
 */
#include "tools/runner/side_by_side.h"

#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "engine/core/exception.h"

namespace tools {

using namespace engine;

namespace {

struct Worker {
    int results = -1;     // closed once it has ended
    std::string begun{};  // of its next line
};

// False when it has nothing more to tell.
bool Read(Worker& worker, const Function<void(int, const std::string&)>& take)
{
    char some[1 << 16];
    const auto count = read(worker.results, some, sizeof some);
    if (count < 0 && errno == EINTR) return true;
    if (count <= 0) return false;
    worker.begun.append(some, static_cast<std::size_t>(count));
    std::size_t from = 0;
    for (std::size_t end; (end = worker.begun.find('\n', from)) != std::string::npos; from = end + 1) {
        const auto space = worker.begun.find(' ', from);
        // For "7 abc" with its line break the space is at 1 and the end at 5, so piece 7 gets the
        // 5 - 1 - 1 = 3 characters "abc".
        take(std::stoi(worker.begun.substr(from, space - from)), worker.begun.substr(space + 1, end - space - 1));
    }
    worker.begun.erase(0, from);
    return true;
}

}

void SideBySide(int processes, int pieces, const Function<std::string(int)>& work,
                const Function<void(int, const std::string&)>& take)
{
    std::vector<Worker> workers;
    for (int share = 0; share < processes; ++share) {
        int ends[2];
        if (pipe(ends) != 0) throw IOException("there are no more pipes");
        const pid_t worker = fork();
        if (worker < 0) throw IOException("there are no more processes");
        if (worker == 0) {
            close(ends[0]);
            auto* out = fdopen(ends[1], "w");
            // With 4 processes and 10 pieces, share 1 does 1, 5 and 9.
            for (int piece = share; piece < pieces; piece += processes) {
                std::fprintf(out, "%d %s\n", piece, work(piece).c_str());
                std::fflush(out);
            }
            std::exit(0);
        }
        // As long as the parent held this end too, reading would never come to an end.
        close(ends[1]);
        workers.push_back({ends[0]});
    }
    // All are listened to at once: who isn't heard has to wait when his pipe is full.
    while (!workers.empty()) {
        std::vector<pollfd> ends;
        for (const auto& worker : workers) ends.push_back({worker.results, POLLIN, 0});
        poll(ends.data(), ends.size(), -1);
        // Backwards, so that erasing a worker leaves the places still to be visited the same in
        // both lists.
        for (std::size_t i = ends.size(); i-- > 0;) {
            if (ends[i].revents == 0 || Read(workers[i], take)) continue;
            close(workers[i].results);
            workers.erase(workers.begin() + static_cast<std::ptrdiff_t>(i));
        }
    }
    while (wait(nullptr) > 0) {
    }
}

}
