#include "engine/render/pictures.h"

#include <map>
#include <memory>
#include <utility>

#include "engine/app/content.h"
#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/shapes.h"

namespace engine {

namespace {

// Pixels or shapes, whichever the content holds.
struct Drawing {
    std::shared_ptr<const Bitmap> pixels;
    std::string shapes;

    Vector2 Size() const
    {
        return pixels ? Vector2{float(pixels->width), float(pixels->height)} : SizeOfShapes(shapes);
    }
    Bitmap Draw(int width, int height, const Rect& part = {0, 0, 1, 1}) const
    {
        if (!pixels) return DrawShapes(shapes, width, height, part);
        return part == Rect{0, 0, 1, 1} ? Resized(*pixels, width, height) : Resized(Cut(*pixels, part), width, height);
    }
};

constexpr std::string_view Missing = R"(
<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="0 0 96 96">
  <g stroke="#8FA6BF" stroke-linecap="round">
    <rect x="4" y="4" width="88" height="88" rx="20" fill="#E3F1FA" stroke-width="4"/>
    <path d="M34 38c0-18 28-18 28 0c0 10-14 10-14 22M48 74v1" fill="none" stroke-width="9"/>
  </g>
</svg>)";

std::map<std::string, std::shared_ptr<const Bitmap>, std::less<>>& Added()
{
    static std::map<std::string, std::shared_ptr<const Bitmap>, std::less<>> added;
    return added;
}

std::string ShapesFor(const std::string& path) { return path.substr(0, path.rfind('.')) + ".svg"; }

Drawing Load(std::string_view kind, std::string_view address)
{
    if (const auto added = Added().find(address); added != Added().end()) return {added->second, {}};
    try {
        const std::string path = ContentPath(kind, address), shapes = ShapesFor(path);
        Drawing found;
        if (path != shapes && FileExists(path)) {
            Bitmap pixels = ReadPicture(path);
            if (!pixels.pixels.empty()) found.pixels = std::make_shared<const Bitmap>(std::move(pixels));
        }
        if (!found.pixels && FileExists(shapes)) found.shapes = WithUsed(ReadFile(shapes));
        if (const Vector2 size = found.Size(); size.x > 0 && size.y > 0) return found;
    } catch (const Exception& error) {
        LogOnce(LogLevel::Warning, error.Message());
    }
    LogOnce(LogLevel::Warning, "There is no picture \"" + std::string(address) + "\" in " + std::string(kind));
    return {{}, std::string(Missing)};
}

}

bool HasPicture(std::string_view address)
{
    if (Added().contains(address)) return true;
    const std::string path = ContentPath("pictures", address);
    return FileExists(path) || FileExists(ShapesFor(path));
}

void AddPicture(const std::string& address, Bitmap picture)
{
    Added().try_emplace(address, std::make_shared<const Bitmap>(std::move(picture)));
}

void ForgetPicture(const std::string& address) { Added().erase(address); }

Vector2 PictureSize(std::string_view address)
{
    static std::map<std::string, Vector2, std::less<>> known;
    if (const auto found = known.find(address); found != known.end()) return found->second;
    return known[std::string(address)] = Load("pictures", address).Size();
}

Draft DraftPicture(std::string_view address, int width, int height, const Rect& part)
{
    return {[=, found = Load("pictures", address)] { return found.Draw(width, height, part); }, width, height};
}

Draft DraftIcon(std::string_view name, int width, int height)
{
    return {[=, found = Load("theme", "icons/" + std::string(name) + ".svg")] { return found.Draw(width, height); },
            width, height};
}

}
