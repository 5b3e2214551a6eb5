#pragma once

#include <string>

#include "framework/core/exceptions.h"

namespace Orvane {

// Failures with a code of the table of error messages. The code is their message, in decimal.

class OrvaneBaseException : public BrindleException {  // the game server's own
public:
    using BrindleException::BrindleException;
};

class OrvaneClientBaseException : public BrindleException {  // found by the game itself
public:
    explicit OrvaneClientBaseException(int code) : BrindleException(std::to_string(code)) {}
};

class OrvaneNetplayBaseException : public BrindleException {  // of playing together
public:
    explicit OrvaneNetplayBaseException(int code) : BrindleException(std::to_string(code)) {}
};

}
