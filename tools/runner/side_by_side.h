#pragma once

#include <string>

#include "engine/core/function.h"

namespace tools {

// Shares pieces of work out among processes and takes the line that each of them yields. A piece that ends its process
// costs only what this one still had before it, and is missed.
void SideBySide(int processes, int pieces, const engine::Function<std::string(int piece)>& work,
                const engine::Function<void(int piece, const std::string& line)>& take);

}
