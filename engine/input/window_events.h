#pragma once

namespace engine {

class Screen;

// Hands on what the window reports since the last call: fingers, the mouse, keys, and the application's own events.
void ReadWindowEvents(const Screen& screen);

// Whether the screen under the window may go dark when nobody touches it. When, the device decides.
void LetScreenSleep(bool may);

}
