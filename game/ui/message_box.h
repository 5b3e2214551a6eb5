#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// Short messages over everything else.
class MessageBox {
public:
    static Stream<Unit> Error(const std::string& message, const std::string& title);  // yields when it has been closed
};

}
