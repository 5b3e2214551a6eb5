#pragma once

#include <string>

#include "engine/core/json.h"
#include "framework/names.h"

namespace Brindle::Host {

// Records as JSON and back. Damaged text, or a value that doesn't fit, throws.
struct LibraryJsonSerializer {
    template<class T> static std::string Serialize(const T& content) { return ToJson(content); }
    template<class T> static T Deserialize(const std::string& json) { return FromJson<T>(json); }
};

using JsonStaticSerializer = LibraryJsonSerializer;  // for the traffic with the servers

}
