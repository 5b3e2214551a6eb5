#pragma once

#include <string>
#include <vector>

#include "engine/object/component.h"

namespace engine {

// A field for which the template has no object. It may be meant so, and then the template says null; it may be bound by
// who uses the template; or the object has another name, and the game will miss it.
struct OpenReference {
    const Component* owner;
    const Field* field;
};
const std::vector<OpenReference>& OpenReferencesOf(const std::string& address);

}
