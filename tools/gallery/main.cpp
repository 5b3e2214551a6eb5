#include <cstdio>
#include <filesystem>
#include <string>

#include "tools/gallery/gallery.h"
#include "tools/gallery/screens.h"

int main(int count, char** arguments)
{
    if (count != 2) {
        std::puts("Usage: gallery FOLDER   draws all that the theme knows, and every screen, to PNG files there");
        return 1;
    }
    const std::string folder = arguments[1];
    std::filesystem::create_directories(folder);
    engine::DrawGallery(folder + "/theme.png");
    tools::DrawScreens(folder);
}
