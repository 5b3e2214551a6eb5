#pragma once

#include <string>

#include "engine/render/bitmap.h"

// A few small pictures of a run, side by side in one that is compared with tests/records/NAME.png. RECORD=1 writes it
// anew.
class Film {
public:
    explicit Film(std::string name) : _name(std::move(name)) {}
    ~Film();  // compares

    void Shoot();  // what the screen shows now

private:
    std::string _name;
    engine::Bitmap _strip;
};
