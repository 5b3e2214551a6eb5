#include "tools/runner/side_by_side.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <vector>

#include "engine/core/exception.h"

namespace tools {

using namespace engine;

void SideBySide(int processes, int pieces, const Function<std::string(int)>& work,
                const Function<void(int, const std::string&)>& take)
{
    std::vector<std::FILE*> results;
    for (int share = 0; share < processes; ++share) {
        int ends[2];
        if (pipe(ends) != 0) throw IOException("there are no more pipes");
        const pid_t worker = fork();
        if (worker < 0) throw IOException("there are no more processes");
        if (worker == 0) {
            close(ends[0]);
            auto* out = fdopen(ends[1], "w");
            for (int piece = share; piece < pieces; piece += processes) {
                std::fprintf(out, "%d %s\n", piece, work(piece).c_str());
                std::fflush(out);
            }
            std::exit(0);
        }
        close(ends[1]);
        results.push_back(fdopen(ends[0], "r"));
    }
    char* line = nullptr;
    std::size_t size = 0;
    for (auto* result : results) {
        while (getline(&line, &size, result) > 0) {
            char* rest = nullptr;
            const auto piece = std::strtol(line, &rest, 10);
            take(static_cast<int>(piece), rest);
        }
        std::fclose(result);
    }
    std::free(line);
    while (wait(nullptr) > 0) {
    }
}

}
