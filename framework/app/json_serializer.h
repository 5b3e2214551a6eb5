#pragma once

#include <string>

#include "engine/core/json.h"
#include "framework/names.h"

// JSON for the traffic with the servers.
namespace Brindle::Host::JsonStaticSerializer {

template<class T> std::string Serialize(const T& content) { return ToJson(content); }
template<class T> T Deserialize(const std::string& json) { return FromJson<T>(json); }

}

namespace Brindle {
namespace JsonStaticSerializer = Host::JsonStaticSerializer;
}
