#include "engine/render/pictures.h"

#include <map>
#include <optional>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/drawn_picture.h"

namespace engine {

namespace {

// Pixels, shapes or a list of what is on it, whichever the content holds.
struct Source {
    Bitmap pixels;
    std::string shapes;
    std::optional<DrawnPicture> drawn;

    Bitmap Draw(int width, int height) const
    {
        if (drawn) return drawn->Draw(width, height);
        return shapes.empty() ? Resized(pixels, width, height) : DrawShapes(shapes, width, height);
    }
    Vector2 Size() const
    {
        if (drawn) return {drawn->width, drawn->height};
        return shapes.empty() ? Vector2{float(pixels.width), float(pixels.height)} : SizeOfShapes(shapes);
    }
};

constexpr std::string_view Missing =
    "<svg xmlns='http://www.w3.org/2000/svg' width='96' height='96' viewBox='0 0 96 96'>"
    "<rect x='4' y='4' width='88' height='88' rx='20' fill='#E3F1FA' stroke='#8FA6BF' stroke-width='4'/>"
    "<path d='M34 38c0-18 28-18 28 0c0 10-14 10-14 22' fill='none' stroke='#8FA6BF' stroke-width='8' "
    "stroke-linecap='round'/>"
    "<circle cx='48' cy='74' r='5' fill='#8FA6BF'/></svg>";

std::string ShapesOf(const std::string& path)
{
    const std::string file = path.substr(0, path.rfind('.')) + ".svg";
    return FileExists(file) ? ReadFile(file) : "";
}

Source Load(std::string_view address)
{
    const std::string path = "content/pictures/" + std::string(address);
    try {
        if (FileExists(path) && !path.ends_with(".svg")) {
            if (Bitmap pixels = ReadPicture(path); !pixels.pixels.empty()) return {std::move(pixels), {}, {}};
        }
        if (std::string shapes = ShapesOf(path); !shapes.empty()) return {{}, std::move(shapes), {}};
        if (auto drawn = FindDrawnPicture(address)) return {{}, {}, std::move(drawn)};
    } catch (const Exception& error) {
        LogOnce(LogLevel::Warning, error.Message());
    }
    LogOnce(LogLevel::Warning, "There is no picture " + path);
    return {{}, std::string(Missing), {}};
}

}

Vector2 PictureSize(std::string_view address)
{
    static std::map<std::string, Vector2, std::less<>> known;
    if (const auto found = known.find(address); found != known.end()) return found->second;
    return known[std::string(address)] = Load(address).Size();
}

Bitmap DrawPicture(std::string_view address, int width, int height) { return Load(address).Draw(width, height); }

Bitmap DrawIcon(std::string_view name, int width, int height)
{
    const std::string path = "content/theme/icons/" + std::string(name) + ".svg";
    const std::string shapes = ShapesOf(path);
    if (shapes.empty()) LogOnce(LogLevel::Warning, "There is no icon " + path);
    return DrawShapes(shapes.empty() ? Missing : shapes, width, height);
}

}
