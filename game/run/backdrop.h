#pragma once

#include <string>

#include "engine/scenery/scenery.h"
#include "game/run/sky.h"

namespace Orvane {

// The sky of an area whose lowest part is as high as the design. What stands still in it is composed ahead, a little in
// each frame; then it is one picture. Until that is ready there is nothing to draw.
bool PrepareSky(const std::string& name, Vector2 size);
void DrawSky(Painter& painter, const Rect& area, const std::string& name);

// Islands and clouds that drift by beside and below the course.
void DrawAside(Scenery& scenery, const Sky& sky, float travelled);

// The bank of clouds out of which the course comes, and which hides where drawing ends.
void DrawFarEnd(Scenery& scenery, float z);

// What flies through the air before all that stands, and the air itself that rushes by.
void DrawAir(Scenery& scenery, const Sky& sky, float travelled, float wind);

// What hangs in from above.
void DrawFrame(Painter& painter, const Rect& area, const Sky& sky);

}
