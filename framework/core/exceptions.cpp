#include "framework/core/exceptions.h"

namespace Brindle {

std::exception_ptr GetRootCauseException(const std::exception_ptr& error)
{
    std::exception_ptr root = error;
    while (const auto* known = As<Exception>(root)) {
        if (!known->Inner()) break;
        root = std::exception_ptr(known->Inner());
    }
    return root;
}

std::string GetRootCauseMessage(const std::exception_ptr& error) { return MessageOf(GetRootCauseException(error)); }

std::string GetTypeName(const std::exception_ptr& error)
{
    const auto* known = As<std::exception>(error);
    const std::string name = known ? TypeName(typeid(*known)) : "unknown";
    const auto colon = name.rfind("::");
    return colon == name.npos ? name : name.substr(colon + 2);
}

}
