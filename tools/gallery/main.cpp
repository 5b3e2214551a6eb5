/*
 * Picks one of three jobs by its arguments: drawing the theme, making a player rich or lengthening
 * names. Anything else prints the usage.
 */
#include <cstdio>
#include <filesystem>
#include <string_view>

#include "engine/core/process.h"
#include "tools/gallery/gallery.h"
#include "tools/gallery/players.h"

namespace {

constexpr const char* Usage = R"(gallery FOLDER        draws all that the theme knows to a PNG file there
gallery --rich DATA   whoever began to play with this folder of data now has everything, in numbers of nine digits
gallery --long DATA   he and all others now have names as long as they may be
)";

}

int main(int count, char** arguments)
{
    // Empty without arguments; the count then matches no branch.
    const std::string_view first = count > 1 ? arguments[1] : "";
    if (count == 3 && first == "--rich") {
        tools::MakeRich(std::filesystem::absolute(arguments[2]));
    } else if (count == 3 && first == "--long") {
        tools::GiveLongNames(std::filesystem::absolute(arguments[2]));
    } else if (count == 2 && !first.starts_with("-")) {
        // An existing folder is fine, and missing parents are made too.
        std::filesystem::create_directories(first);
        engine::DrawGallery(std::string(first) + "/theme.png");
    } else {
        std::fputs(Usage, stderr);
        // The other branches reach the end of main, which returns 0.
        return 1;
    }
}
