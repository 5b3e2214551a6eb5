/*
 * Follows an error down its inner exceptions to the first cause and gives error types their short
 * names.
 */
#include "framework/core/exceptions.h"

namespace Brindle {

std::exception_ptr GetRootCauseException(const std::exception_ptr& error)
{
    std::exception_ptr root = error;
    // Ends at an error that has no inner one or isn't an Exception, since only that class is asked
    // for Inner.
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
    return known ? SimpleName(typeid(*known)) : "unknown";
}

std::string SimpleName(const std::type_info& type)
{
    const std::string name = TypeName(type);
    // "a::B<c::D>" is searched backwards from the "<" and gives "B<c::D>".
    const auto colon = name.rfind("::", name.find('<'));  // those behind it belong to arguments
    return colon == name.npos ? name : name.substr(colon + 2);
}

}
