#pragma once

#include <optional>
#include <string>

#include "framework/core/exceptions.h"
#include "game/data/server/refusal.h"

namespace Orvane {

// Failures with a code of the table of error messages. The code is their message, in decimal.

class OrvaneBaseException : public BrindleException {  // the game server's own
public:
    using BrindleException::BrindleException;
};
std::optional<Server::Refusal> RefusalOf(const std::exception_ptr& error);  // none if it is anything else

class OrvaneClientBaseException : public BrindleException {  // found by the game itself
public:
    explicit OrvaneClientBaseException(int code) : BrindleException(std::to_string(code)), Code(code) {}
    int Code;
};

class OrvaneNetplayBaseException : public BrindleException {  // of playing together
public:
    explicit OrvaneNetplayBaseException(int code) : BrindleException(std::to_string(code)) {}
};

}
