/*
 * Posts JSON to a server's function by name and wraps a failed exchange in a single exception
 * type, whose cause is rebuilt from the error record in the reply.
 */
#include "game/server/cloud_functions.h"

#include "engine/app/engine.h"
#include "engine/core/json.h"
#include "game/data/server/envelope.h"
#include "game/server/exceptions.h"
#include "game/server/web_request.h"

namespace Orvane {

namespace {

// The server's errors by name, as far as the game tells them apart.
std::exception_ptr Rebuild(const Server::InternalServerException& error)
{
    // Any other type keeps only its message; its HResult is dropped.
    if (error.ExceptionType != "OrvaneBaseException") {
        return std::make_exception_ptr(BrindleCloudFunctionsErrorException::UnknownException(error.ExceptionMessage));
    }
    OrvaneBaseException known(error.ExceptionMessage);
    // Zero means that the server gave no code, and the exception keeps the one it was constructed
    // with.
    if (error.HResult != 0) known.SetErrorCode(error.HResult);
    return std::make_exception_ptr(known);
}

}

BrindleCloudFunctionsErrorException BrindleCloudFunctionsErrorException::Create(
    const BrindleHostWebRequestException& failed)
{
    // An empty body leaves the failed exchange itself as the cause.
    return BrindleCloudFunctionsErrorException(
        failed.Error.empty() ? std::make_exception_ptr(failed)
                             : Rebuild(FromJson<Server::InternalServerException>(failed.Error, "the server's error")));
}

Stream<std::string> CloudFunctions::CallAsObservable(const std::string& baseURL, const std::string& methodName,
                                                     std::string contents)
{
    auto request = PostJson(baseURL + "/api/" + methodName, std::move(contents));
    request.Headers.emplace_back("x-application-version", Engine::Current().Settings().version);
    // Only a failed web request is converted; other kinds of error pass through as they are.
    return SendAsObservable(std::move(request))
        .Rethrow<BrindleHostWebRequestException>(&BrindleCloudFunctionsErrorException::Create);
}

}
