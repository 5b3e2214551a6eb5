#pragma once

#include <string>

namespace engine {

// The text that one can paste elsewhere. Without a window it stays within the game.
void CopyText(const std::string& text);
std::string CopiedText();

}
