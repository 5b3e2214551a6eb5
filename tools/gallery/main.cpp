#include <cstdio>
#include <filesystem>
#include <string>

#include "tools/gallery/gallery.h"

int main(int count, char** arguments)
{
    if (count != 2) {
        std::puts("Usage: gallery FOLDER   draws all that the theme knows to a PNG file there");
        return 1;
    }
    const std::string folder = arguments[1];
    std::filesystem::create_directories(folder);
    engine::DrawGallery(folder + "/theme.png");
}
