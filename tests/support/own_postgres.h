#pragma once

#include <grp.h>
#include <pwd.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <string>
#include <thread>
#include <vector>

#include "engine/core/exception.h"
#include "service/store/database.h"
#include "tests/support/temporary_folder.h"

// A PostgreSQL of the test's own, gone with it, however it ends. Only this device reaches it, by a socket in its
// folder.
class OwnPostgres {
public:
    // Where its programs lie; empty if the package isn't installed.
    static std::string Programs()
    {
        std::string newest;
        std::error_code none;
        for (const auto& version : std::filesystem::directory_iterator("/usr/lib/postgresql", none)) {
            const auto programs = version.path().string() + "/bin/";
            if (std::filesystem::exists(programs + "initdb")) newest = std::max(newest, programs);
        }
        return newest;
    }

    explicit OwnPostgres(std::vector<std::string> settings = {}) : _settings(std::move(settings))
    {
        if (geteuid() == 0) {
            const auto* user = getpwnam("postgres");
            if (!user || chown(_folder.path.c_str(), user->pw_uid, user->pw_gid) != 0)
                throw engine::IOException("There is no user who could run PostgreSQL.");
        }
        Wait(Spawn({"initdb", "--pgdata", Data(), "--username=postgres", "--auth=trust", "--encoding=UTF8",
                    "--locale=C", "--no-sync", "--no-instructions"}));
        Start();
    }
    ~OwnPostgres()
    {
        kill(_server, SIGINT);  // without waiting for its guests
        Wait(_server);
    }
    OwnPostgres(const OwnPostgres&) = delete;

    std::string Address() const { return "postgresql:///postgres?user=postgres&host=" + _folder.path; }

    // All of its processes end in the middle of their work. What stays is what they had given to the system.
    void Crash()
    {
        kill(_server, SIGQUIT);
        Wait(_server);
    }

    void Start()
    {
        std::vector<std::string> words{"postgres", "-D", Data(), "-k", _folder.path, "-c", "listen_addresses="};
        for (const auto& setting : _settings) words.insert(words.end(), {"-c", setting});
        _server = Spawn(words);
        for (int left = 300;; --left) {
            try {
                service::Database{Address()};
                return;
            } catch (const engine::IOException&) {
                if (left == 0) throw;
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
        }
    }

private:
    std::string Data() const { return _folder.path + "/data"; }

    static pid_t Spawn(std::vector<std::string> words)
    {
        const auto program = Programs() + words[0];
        std::vector<char*> arguments;
        for (auto& word : words) arguments.push_back(word.data());
        arguments.push_back(nullptr);
        const pid_t process = fork();
        if (process != 0) return process;
        if (geteuid() == 0) {  // it refuses to run as root
            const auto* user = getpwnam("postgres");
            if (initgroups("postgres", user->pw_gid) || setgid(user->pw_gid) || setuid(user->pw_uid)) _exit(1);
        }
        prctl(PR_SET_PDEATHSIG, SIGQUIT);
        if (!freopen("/dev/null", "w", stdout) || !freopen("/dev/null", "w", stderr)) _exit(1);
        execv(program.c_str(), arguments.data());
        _exit(1);
    }
    static void Wait(pid_t process) { waitpid(process, nullptr, 0); }

    TemporaryFolder _folder;
    std::vector<std::string> _settings;
    pid_t _server = 0;
};
