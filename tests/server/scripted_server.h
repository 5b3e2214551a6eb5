/*
 * Answers requests at the address in ServerSettings from a queue that the test fills, and notes
 * each request with its time. The address is read once, on construction, so the settings must be
 * in place by then. Fill answers before running a call and read asked afterwards.
 */
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/app/engine.h"
#include "engine/core/json.h"
#include "engine/web/http.h"
#include "game/server/server_settings.h"

// A server that answers as the test says, one line after the other, and then with silence. It keeps what it was asked.
struct ScriptedServer {
    struct Asked {
        std::string path;
        engine::Json body;
        engine::net::HttpRequest request;
        double at = 0;  // seconds since the start
    };

    ScriptedServer()
    {
        // The handler keeps this, so the server must neither move nor go while requests may still
        // come.
        engine::net::Serve(engine::Own<Orvane::ServerSettings>().Address,
                           [this](const engine::net::HttpRequest& request, const std::string& path) {
                               // Noted before the queue is looked at, so a request that gets no
                               // answer is counted too.
                               asked.push_back({path, engine::Json::Parse(request.Body), request, engine::Time().real});
                               if (answers.empty()) return engine::net::LocalReply{.Status = 0};
                               const auto next = answers.front();
                               answers.pop_front();
                               return next;
                           });
    }

    void Refuse(const std::string& code, const std::string& type = "OrvaneBaseException", int result = 0)
    {
        // Code and type go into the JSON as they are, so they must not contain quotes or
        // backslashes.
        answers.push_back({400, R"({"HResult": )" + std::to_string(result) + R"(, "ExceptionMessage": ")" + code +
                                    R"(", "ExceptionType": ")" + type + "\"}"});
    }

    std::deque<engine::net::LocalReply> answers;
    std::vector<Asked> asked;
};

// A second more than the ten after which the tests expect a try to be given up.
inline const engine::net::LocalReply tooSlow{.Body = R"({"Version": "1.0"})", .Delay = 11};
inline const engine::net::LocalReply nobody{.Status = 0};
