#pragma once

#include <string>

namespace tools {

// Draws each template that shows something to FOLDER/ADDRESS.png, with sample texts where code would fill them. None of
// the game's own code runs.
void DrawScreens(const std::string& folder);

}
