#pragma once

#include <memory>
#include <vector>

namespace engine {

// Finds room for small pictures on large ones that they share: a graphics chip draws what lies on one sheet in one go.
// They stand side by side on shelves; a sheet is cleared when its last picture has gone.
class Sheets {
public:
    static constexpr int Size = 1024;
    static constexpr int Largest = 384;  // what is larger gets a texture of its own

    struct Sheet {
        int number = 0;
        int pictures = 0;
        struct Shelf {
            int top, height, used;
        };
        std::vector<Shelf> shelves;
    };
    struct Place {
        std::shared_ptr<Sheet> sheet;
        int x = 0, y = 0;
    };

    static bool Fits(int width, int height) { return width <= Largest && height <= Largest; }
    Place Put(int width, int height);
    static void Remove(const Place& place);

private:
    std::vector<std::shared_ptr<Sheet>> _all;
};

}
