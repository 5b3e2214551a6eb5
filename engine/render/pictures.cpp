#include "engine/render/pictures.h"

#include <map>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/shapes.h"

namespace engine {

namespace {

// Pixels or shapes, whichever the content holds.
struct Source {
    Bitmap pixels;
    std::string shapes;
};

constexpr std::string_view Missing =
    "<svg xmlns='http://www.w3.org/2000/svg' width='96' height='96' viewBox='0 0 96 96'>"
    "<rect x='4' y='4' width='88' height='88' rx='20' fill='#E3F1FA' stroke='#8FA6BF' stroke-width='4'/>"
    "<path d='M34 38c0-18 28-18 28 0c0 10-14 10-14 22' fill='none' stroke='#8FA6BF' stroke-width='8' "
    "stroke-linecap='round'/>"
    "<circle cx='48' cy='74' r='5' fill='#8FA6BF'/></svg>";

Source Load(const std::string& path)
{
    const std::string drawn = path.substr(0, path.rfind('.')) + ".svg";
    try {
        if (path != drawn && FileExists(path)) {
            if (Bitmap pixels = ReadPicture(path); !pixels.pixels.empty()) return {std::move(pixels), {}};
        }
        if (FileExists(drawn)) return {{}, WithUsed(ReadFile(drawn))};
    } catch (const Exception&) {
    }
    LogOnce(LogLevel::Warning, "The picture " + path + " can't be read");
    return {{}, std::string(Missing)};
}

Bitmap Draw(const std::string& path, int width, int height)
{
    const Source source = Load(path);
    return source.shapes.empty() ? Resized(source.pixels, width, height) : DrawShapes(source.shapes, width, height);
}

}

Vector2 PictureSize(std::string_view address)
{
    static std::map<std::string, Vector2, std::less<>> known;
    if (const auto found = known.find(address); found != known.end()) return found->second;
    const Source source = Load("content/pictures/" + std::string(address));
    const Vector2 size = source.shapes.empty() ? Vector2{float(source.pixels.width), float(source.pixels.height)}
                                               : SizeOfShapes(source.shapes);
    return known[std::string(address)] = size;
}

Bitmap DrawPicture(std::string_view address, int width, int height)
{
    return Draw("content/pictures/" + std::string(address), width, height);
}

Bitmap DrawIcon(std::string_view name, int width, int height)
{
    return Draw("content/theme/icons/" + std::string(name) + ".svg", width, height);
}

}
