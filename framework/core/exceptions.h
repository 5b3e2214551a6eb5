/*
 * Defines errors that carry a numeric code, and declares helpers that find an error's root cause
 * and short type name. A class made by the macro runs the base constructor, which sets the general
 * code, and then puts its own code over it. The code is kept as the HResult, so a handler that
 * catches only the base class can still tell the errors apart.
 */
#pragma once

#include <exception>
#include <string>

#include "engine/core/exception.h"
#include "engine/core/fields.h"
#include "framework/names.h"

namespace Brindle {

namespace BrindleExceptionCode {

// The values are written out one by one, so a name can be added between others without moving
// their codes.
ENUM(ErrorCode, Exception = -1000000, Access_Denied = -999999, Already_Exists = -999998,
     Authentication_Failed = -999997, Internal_Server_Error = -999996, Invalid_Argument = -999995,
     Locked_Account = -999994, Maintenance = -999993, Network_Connection_Failed = -999992, Not_Found = -999991,
     Not_Supported_Version = -999990, Session_Timeout = -999989)

}

// A failure that tells by a code what it is, so that the right message can be shown for it.
class BrindleException : public Exception {
public:
    explicit BrindleException(std::string message = "", std::exception_ptr inner = {})
        : Exception(std::move(message), std::move(inner))
    {
        SetErrorCode(BrindleExceptionCode::ErrorCode::Exception);
    }

    // Takes the bare number, so codes that the enumeration doesn't name can be set too.
    void SetErrorCode(std::int32_t code) { SetHResult(code); }
    void SetErrorCode(BrindleExceptionCode::ErrorCode code) { SetHResult(static_cast<std::int32_t>(code)); }
};

// Code must be a name from ErrorCode, as it is placed behind that scope. The class brings its own
// semicolon.
#define BRINDLE_EXCEPTION(Name, Code)                                          \
    class Name : public BrindleException {                                     \
    public:                                                                    \
        explicit Name(std::string message = "", std::exception_ptr inner = {}) \
            : BrindleException(std::move(message), std::move(inner))           \
        {                                                                      \
            SetErrorCode(BrindleExceptionCode::ErrorCode::Code);               \
        }                                                                      \
    };

// These classes are siblings: catching one doesn't catch another, while catching BrindleException
// catches them all.
BRINDLE_EXCEPTION(BrindleAccessDeniedException, Access_Denied)
BRINDLE_EXCEPTION(BrindleAlreadyExistsException, Already_Exists)
BRINDLE_EXCEPTION(BrindleAuthenticationFailedException, Authentication_Failed)
BRINDLE_EXCEPTION(BrindleInternalServerErrorException, Internal_Server_Error)
BRINDLE_EXCEPTION(BrindleInvalidArgumentException, Invalid_Argument)
BRINDLE_EXCEPTION(BrindleLockedAccountException, Locked_Account)
BRINDLE_EXCEPTION(BrindleMaintenanceException, Maintenance)
BRINDLE_EXCEPTION(BrindleNetworkConnectionFailedException, Network_Connection_Failed)
BRINDLE_EXCEPTION(BrindleNotFoundException, Not_Found)
BRINDLE_EXCEPTION(BrindleNotSupportedVersionException, Not_Supported_Version)
BRINDLE_EXCEPTION(BrindleSessionTimeoutException, Session_Timeout)

// What caused the error in the end; the error itself if nothing did.
std::exception_ptr GetRootCauseException(const std::exception_ptr& error);
// Messages of the errors wrapped around the cause are left out.
std::string GetRootCauseMessage(const std::exception_ptr& error);

// A class without its namespace: what is written about errors names them so.
std::string SimpleName(const std::type_info& type);
// Gives "unknown" for an error that doesn't derive from std::exception.
std::string GetTypeName(const std::exception_ptr& error);

}
