#pragma once

namespace engine {

// What the last frame took: `Own<FrameFigures>()`.
struct FrameFigures {
    double TickMilliseconds = 0;  // all that happened in it
    double DrawMilliseconds = 0;
    int Missed = 0;  // frames in a row that lacked drawings; the one before was shown
    int Copies = 0;  // pictures on the screen
    int Triangles = 0;
    int TextureChanges = 0;  // from one picture to another
};

}
