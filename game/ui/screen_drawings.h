#pragma once

#include "engine/object/entity.h"
#include "framework/names.h"

namespace Orvane {

// Has the panels, pictures and texts of a screen drawn ahead, a few in each frame, so that it can open at any moment
// without a halt.
void PrepareScreen(const Entity& screen);
void PreparePicture(const std::string& address, Vector2 size);  // that the screen will show at this size

}
