#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "framework/core/exceptions.h"

namespace Orvane {

class BrindleHostWebRequestException;

// A call that failed. What caused it is the server's own error, or the failed exchange if the server said nothing.
class BrindleCloudFunctionsErrorException : public BrindleException {
public:
    class UnknownException : public Exception {  // of a kind that only the server knows
        using Exception::Exception;
    };

    explicit BrindleCloudFunctionsErrorException(const std::exception_ptr& cause)
        : BrindleException(MessageOf(cause), cause)
    {
    }
    static BrindleCloudFunctionsErrorException Create(const BrindleHostWebRequestException& failed);
};

// Functions that servers offer: JSON is posted to one, and JSON comes back.
namespace CloudFunctions {

// The reply's text, once.
Stream<std::string> CallAsObservable(const std::string& baseURL, const std::string& methodName, std::string contents);

}

}
