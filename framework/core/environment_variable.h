/*
 * Reads an environment variable, with the caller's default in place of one that has no value.
 */
#pragma once

#include <string>
#include <string_view>

#include "engine/core/process.h"
#include "framework/names.h"

namespace Brindle::EnvironmentVariable {

inline std::string Get(const std::string& key, std::string_view defaultValue)
{
    return GetVariable(key).value_or(std::string(defaultValue));
}

}
