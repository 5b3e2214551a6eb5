#pragma once

#include <string>

#include "engine/core/fields.h"
#include "game/data/user/user_data.h"

// How the game and its server address each other. A request is a plain record of its own fields:
//
//     ServerAPI::RunAsObservable({.QuestID = quest.ID, .AssistUserID = assist.UserID})
//
// and travels side by side with the envelope that says who asks.
namespace Orvane::Server {

struct ToServerBase {
    std::string Version;  // of the app
};

struct ToServer : ToServerBase {
    std::string BackendID;  // the player
    Models::Platform Platform = Models::Platform::Android;
    std::string Nonce;      // of the player's last login; empty before the first
    std::string RequestID;  // one for each call, kept over its repeats, so that none is carried out twice
};

// One JSON object with the fields of both.
template<class Request> struct InEnvelope : ToServer, Request {
    InEnvelope() = default;
    InEnvelope(ToServer envelope, Request request) : ToServer(std::move(envelope)), Request(std::move(request)) {}

    static void Describe(engine::Type& type) { type.fields = Fields; }

private:
    static const engine::FieldTable& Fields()
    {
        using engine::fields::BaseMark, engine::fields::ItemOf;
        static const engine::FieldTable table(
            typeid(InEnvelope), "BASE(ToServer), BASE(Request)",
            {ItemOf<InEnvelope>(BaseMark<ToServer>{}), ItemOf<InEnvelope>(BaseMark<Request>{})});
        return table;
    }
};

struct FromServer {
    std::string Version;  // of the server's records, "1.0"
};

// What comes instead when a call is refused, with the status 400.
struct InternalServerException {
    int HResult = 0;
    std::string ExceptionMessage;  // the error's code in decimal
    std::string ExceptionType;     // "OrvaneBaseException"
};

}
