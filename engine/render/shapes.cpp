/*
 * Treats SVG drawings as plain text: it looks up attributes, replaces use elements by what they
 * show, and puts a new root around a drawing to render it at a wanted size. Expanded and Used call
 * each other for nested files, whose insides ReadShapes fetches. DrawShapes does no expanding
 * itself. Elements and attributes are found by exact strings, not by an XML parser.
 */
#include "engine/render/shapes.h"

#include <algorithm>
#include <cstdlib>
#include <future>
#include <sstream>
#include <thread>
#include <vector>

#include "engine/app/content.h"
#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/render/figure_sheet.h"

namespace engine {

namespace {

constexpr int DeepestUse = 8;  // drawings that show each other end here

// The space before the name keeps "at" from matching the tail of a longer name. An absent
// attribute gives an empty string, as an empty one does.
std::string Attribute(std::string_view element, std::string_view name)
{
    const std::string start = " " + std::string(name) + "=\"";
    const std::size_t found = element.find(start);
    if (found == element.npos) return {};
    const std::size_t from = found + start.size();
    return std::string(element.substr(from, element.find('"', from) - from));
}

std::string_view RootOf(std::string_view svg)
{
    const std::size_t begin = std::min(svg.find("<svg"), svg.size());
    return svg.substr(begin, svg.find('>', begin) - begin);
}

std::string Expanded(std::string svg, int depth);

std::string Used(std::string_view element, int depth)
{
    const std::string what = Attribute(element, "href");
    if (what.starts_with("figures/")) {
        const std::string motion = Attribute(element, "motion");
        return FigureShapes(std::string_view(what).substr(8), motion.empty() ? "idle" : motion,
                            std::strtof(Attribute(element, "at").c_str(), nullptr), Attribute(element, "joints"));
    }
    // The depth counts nested files: a drawing that shows itself is read eight levels deep and
    // then left empty, which ends the recursion.
    return depth < DeepestUse ? Expanded(ReadShapes(what), depth + 1) : "";
}

std::string Expanded(std::string svg, int depth)
{
    for (std::size_t at = svg.find("<use "); at != svg.npos; at = svg.find("<use ", at)) {
        const std::size_t end = svg.find("/>", at);
        // An element that isn't closed this way ends the search and stays in the text.
        if (end == svg.npos) break;
        const std::string element = svg.substr(at, end - at);
        const std::string drawn =
            "<g transform=\"" + Attribute(element, "transform") + "\">" + Used(element, depth) + "</g>";
        svg.replace(at, end + 2 - at, drawn);
        // Goes on behind the inserted text, so that is not searched a second time.
        at += drawn.size();
    }
    return svg;
}

}

Vector2 SizeOfShapes(std::string_view svg)
{
    const std::string_view root = RootOf(svg);
    return {std::strtof(Attribute(root, "width").c_str(), nullptr),
            std::strtof(Attribute(root, "height").c_str(), nullptr)};
}

namespace {

// Stretched to this size; `part` is what is shown of it.
std::string WithSize(std::string_view svg, int width, int height, const Rect& part)
{
    const std::string_view root = RootOf(svg);
    Rect shown;
    std::istringstream(Attribute(root, "viewBox")) >> shown.x >> shown.y >> shown.width >> shown.height;
    // The part is a share of the viewBox: with "0 0 200 400" and part {0, 0.5, 1, 0.5} the lower
    // half, 0 200 200 200, is shown.
    shown = {shown.x + part.x * shown.width, shown.y + part.y * shown.height, part.width * shown.width,
             part.height * shown.height};
    std::ostringstream sized;
    // This root takes the place of the old one, whose other attributes are dropped; the text goes
    // on from the old tag's end.
    sized << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" << width << "\" height=\"" << height
          << "\" viewBox=\"" << shown.x << ' ' << shown.y << ' ' << shown.width << ' ' << shown.height
          << "\" preserveAspectRatio=\"none\"" << svg.substr(root.end() - svg.begin());
    return sized.str();
}

}

// The backdrop of a screen takes longer than a frame, so the processor's cores share a large drawing.
Bitmap DrawShapes(std::string_view svg, int width, int height, const Rect& part)
{
    constexpr int worthACore = 100'000;  // pixels
    static const int cores = std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, 4);
    // 400 x 600 pixels are 240000 and make two strips; 750 x 1334 would make ten but is held to
    // the number of cores, at most four.
    const int count = std::clamp(width * height / worthACore, 1, cores);
    if (count == 1) return DecodeShapes(WithSize(svg, width, height, part));

    const auto draw = [&](int i) {
        // Neighbouring strips share one rounded border, so no row is missed or doubled: height
        // 1001 in four has borders 0, 250, 500, 750 and 1001.
        const int top = height * i / count, bottom = height * (i + 1) / count;
        const float row = part.height / static_cast<float>(height);
        const Rect strip{part.x, part.y + row * static_cast<float>(top), part.width,
                         row * static_cast<float>(bottom - top)};
        return DecodeShapes(WithSize(svg, width, bottom - top, strip));
    };
    std::vector<std::future<Bitmap>> others;
    // Futures from std::async wait when destroyed, so the locals that draw refers to outlive the
    // threads even if a strip throws.
    for (int i = 1; i < count; ++i) others.push_back(std::async(std::launch::async, draw, i));
    Bitmap result(width, height);
    auto to = std::ranges::copy(draw(0).pixels, result.pixels.begin()).out;
    for (auto& other : others) to = std::ranges::copy(other.get().pixels, to).out;
    return result;
}

std::string ReadShapes(std::string_view file)
{
    try {
        const std::size_t slash = std::min(file.find('/'), file.size() - 1);
        const std::string svg = ReadContent(file.substr(0, slash), file.substr(slash + 1));
        // Searching the last closing tag keeps nested svg elements whole. A file without a root
        // gives an empty string and no log entry.
        const std::size_t begin = svg.find('>', svg.find("<svg")), end = svg.rfind("</svg>");
        if (begin != svg.npos && end != svg.npos && begin < end) return svg.substr(begin + 1, end - begin - 1);
    } catch (const Exception& error) {
        LogOnce(LogLevel::Warning, "A drawing can't show " + std::string(file) + ": " + error.Message());
    }
    return {};
}

std::string WithUsed(std::string svg) { return Expanded(std::move(svg), 0); }

}
