/*
 * Gives the failures of the account service a common base, so that a handler can catch them
 * together or by kind. Two of the kinds also derive a numeric error code, each from an offset of
 * its own.
 */
#pragma once

#include "framework/core/exceptions.h"
#include "game/data/server/account_service.h"

// What can go wrong with the account service.
namespace Orvane {

class BrindleBackendException : public BrindleException {
public:
    using BrindleException::BrindleException;
};

// The service refused.
class BrindleBackendErrorException : public BrindleBackendException {
public:
    // The base copies the message before the record is moved into the member, as bases are
    // initialised first.
    explicit BrindleBackendErrorException(Accounts::Error error)
        : BrindleBackendException(error.Message), BackendError(std::move(error))
    {
        SetErrorCode(static_cast<std::int32_t>(BackendError.Number) - 3'200'000);
    }
    Accounts::Error BackendError;
};

// These values go into the error code below, so renumbering one changes the code that is reported.
ENUM(BackendExceptionCode, AuthContextRequired = 0, BuildError = 1, DeveloperKeyNotSet = 2, EntityTokenNotSet = 3,
     NotLoggedIn = 4, TitleNotSet = 5)

// The call couldn't be made.
class BrindleBackendExceptionException : public BrindleBackendException {
public:
    BrindleBackendExceptionException(BackendExceptionCode code, std::string message)
        : BrindleBackendException(std::move(message)), ExceptionCode(code)
    {
        // NotLoggedIn, 4, becomes -3,099,996; the six values span -3,100,000 to -3,099,995.
        SetErrorCode(static_cast<std::int32_t>(code) - 3'100'000);
    }
    BackendExceptionCode ExceptionCode;
};

// The game itself refused.
class BrindleBackendInternalException : public BrindleBackendException {
public:
    using BrindleBackendException::BrindleBackendException;
};

}
