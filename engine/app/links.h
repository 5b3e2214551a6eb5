#pragma once

#include <string>

#include "engine/rx/subject.h"

namespace engine {

// Addresses of the game's own kind, with which pages and other apps open it: Own<Links>().
struct Links {
    std::string launch;           // the one that started the game, if any
    Subject<std::string> opened;  // while it runs
};

}
