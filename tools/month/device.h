/*
 * Packs questions as JSON, sends them to the services and reads the answers. Logging in takes two
 * steps: the account service hands out the ticket that the game's own Login is asked with, and
 * Login's answer brings the nonce for the envelopes that follow. What was refused shows in a
 * number that the next call overwrites, so it has to be read before that.
 */
#pragma once

#include <stdexcept>
#include <string>

#include "engine/core/guid.h"
#include "engine/core/json.h"
#include "game/data/server/account.h"
#include "game/data/server/account_service.h"
#include "service/services.h"

namespace tools {

// A device without a game, which asks the services as the game does, byte for byte.
struct Device {
    service::Services& services;
    std::string player{};
    std::string ticket{};
    Orvane::Server::ToServer envelope{};
    int refusal = 0;  // of the last call; 0 if it was answered

    // One call as it goes over the wire. It can be sent again.
    template<class Asked> service::Request Pack(const std::string& path, const Asked& asked)
    {
        // The ID is made here and not in Send, so a request that is sent twice keeps the same one.
        envelope.Version = "1.0.0";
        envelope.RequestID = engine::Guid::NewGuid().ToString();
        return {.Path = path, .Body = engine::ToJson(Orvane::Server::InEnvelope<Asked>(envelope, asked))};
    }

    // A refusal by the game has status 400 and its number as text: the message "17" leaves 17 in
    // refusal, and an empty Answer comes back. Any other failure throws the reply's body.
    template<class Answer> Answer Send(const service::Request& request)
    {
        const auto reply = services.Answer(request);
        refusal = 0;
        if (reply.Status == 200) return engine::FromJson<Answer>(reply.Body, request.Path);
        const auto body = engine::FromJson<Orvane::Server::InternalServerException>(reply.Body);
        if (reply.Status != 400 || body.ExceptionType != "OrvaneBaseException") throw std::runtime_error(reply.Body);
        refusal = std::stoi(body.ExceptionMessage);
        return {};
    }

    template<class Answer, class Asked> Answer Call(const std::string& function, const Asked& asked)
    {
        return Send<Answer>(Pack("/api/" + function, asked));
    }

    template<class Answer, class Asked> Answer Account(const std::string& function, const Asked& asked)
    {
        const auto reply = services.Answer({.Path = "/Account/api/" + function,
                                            .Headers = {{Orvane::Accounts::TicketHeader, ticket}},
                                            .Body = engine::ToJson(asked)});
        // Unlike in Send, every status but 200 is read as a refusal here.
        refusal = 0;
        if (reply.Status == 200) return engine::FromJson<Answer>(reply.Body, function);
        refusal = static_cast<int>(engine::FromJson<Orvane::Accounts::Error>(reply.Body).Number);
        return {};
    }

    void LogInToAccount(const std::string& customID, bool create = true)
    {
        using namespace Orvane::Accounts;
        const auto result = Account<LoginWithCustomIDResult>(
            "LoginWithCustomID", LoginWithCustomIDRequest{TitleID, customID, create, {.PlayerProfile = true}});
        player = envelope.BackendID = result.PlayerID;
        ticket = result.SessionTicket;
    }

    Orvane::Server::LoginResponse LogIn()
    {
        auto reply = Call<Orvane::Server::LoginResponse>("Login", Orvane::Server::LoginRequest{ticket});
        // Without Data the envelope keeps the nonce that it had.
        if (reply.Data) envelope.Nonce = reply.Data->MetaData.Nonce;
        return reply;
    }

    Orvane::Server::LoginResponse Start(const std::string& customID)
    {
        LogInToAccount(customID);
        return LogIn();
    }
};

}
