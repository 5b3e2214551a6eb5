#pragma once

#include <string>
#include <vector>

#include "engine/object/entity.h"

// What a player sees of a menu or a dialog, from top to bottom. A button, a row of a list or a tile is one line, with
// its texts, pictures and marks. What can't be pressed stands in brackets.
struct SeenScreen {
    engine::Ref<engine::Entity> Self;
    std::string Name;
    std::vector<std::string> Lines;

    bool IsDialog() const { return !Name.starts_with("Menu_"); }
    bool operator==(const SeenScreen& other) const { return Name == other.Name && Lines == other.Lines; }
};

// All that are open, in the order in which they lie upon each other.
std::vector<SeenScreen> ReadScreens();

// Buttons, switches and tabs of a screen in the order in which they are read, each with what it shows.
struct SeenButton {
    engine::Ref<engine::Entity> Self;
    std::string Look;
};
std::vector<SeenButton> ButtonsOf(const engine::Entity& screen);
