#pragma once

#include "engine/web/http.h"
#include "framework/core/exceptions.h"

// Exchanges with servers as streams, and what can go wrong with them.
namespace Orvane {

class BrindleHttpException : public BrindleException {
public:
    BrindleHttpException(std::string message, int code) : BrindleException(std::move(message)), httpCode(code) {}
    int httpCode;  // 0 if nobody answered
};

class BrindleHostWebRequestException : public BrindleHttpException {
public:
    explicit BrindleHostWebRequestException(const net::HttpReply& failed)
        : BrindleHttpException(failed.Error, failed.Status), Error(failed.Body)
    {
    }
    std::string Error;  // what the server said to it
};

// A record for one of the game's services, which have ten seconds to answer.
net::HttpRequest PostJson(std::string address, std::string json);

// The text of the answer, once. Otherwise a TimeoutException or the one above.
Stream<std::string> SendAsObservable(net::HttpRequest request);

}
