/*
 * Turns errors and type names into readable text, following the chain of inner errors from the
 * outermost to the first cause.
 */
#include "engine/core/exception.h"

#include <cxxabi.h>

#include <cstdlib>
#include <typeinfo>

namespace engine {

std::string TypeName(const std::type_info& type)
{
    int status = 0;
    // The demangled name is allocated with malloc, so it must be released with free. If demangling
    // fails it is null and the raw name serves.
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                           &std::free);
    return name ? name.get() : type.name();
}

std::string Exception::TypeName() const
{
    const std::string full = engine::TypeName(typeid(*this));
    const auto colon = full.rfind("::");
    return colon == std::string::npos ? full : full.substr(colon + 2);
}

std::string MessageOf(const std::exception_ptr& error)
{
    const auto* known = As<std::exception>(error);
    return known ? known->what() : error ? "unknown error" : "";
}

std::string Describe(const std::exception_ptr& error)
{
    std::string text;
    // Only an engine Exception knows its cause; any other error adds its message without a type
    // and ends the chain.
    for (auto at = error; at;) {
        if (!text.empty()) text += " <- ";
        const auto* known = As<Exception>(at);
        text += (known ? known->TypeName() + ": " : "") + MessageOf(at);
        at = known ? known->Inner() : nullptr;
    }
    return text;
}

}
