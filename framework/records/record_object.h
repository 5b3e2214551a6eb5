#pragma once

#include <string>

#include "framework/names.h"

namespace Brindle::Host {

// The base of records that are content: tables, and things that have a file of their own.
struct RecordObject {
    std::string ID;
    bool Disable = false;  // counts as not there
};

}
