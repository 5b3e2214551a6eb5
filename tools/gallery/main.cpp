#include <cstdio>

#include "tools/gallery/gallery.h"

int main(int count, char** arguments)
{
    if (count != 2) {
        std::puts("Usage: gallery FILE.png   draws all that the theme knows onto one sheet");
        return 1;
    }
    engine::DrawGallery(arguments[1]);
}
