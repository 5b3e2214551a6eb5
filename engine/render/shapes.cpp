#include "engine/render/shapes.h"

#include <cstdlib>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/log.h"

namespace engine {

namespace {

constexpr int DeepestUse = 8;  // drawings that show each other end here

std::string Attribute(std::string_view element, std::string_view name)
{
    const std::string start = " " + std::string(name) + "=\"";
    const std::size_t found = element.find(start);
    if (found == element.npos) return {};
    const std::size_t from = found + start.size();
    return std::string(element.substr(from, element.find('"', from) - from));
}

std::string Expanded(std::string svg, int depth);

std::string Used(std::string_view element, int depth)
{
    const std::string what = Attribute(element, "href");
    if (what.starts_with("figures/")) {
        const std::string motion = Attribute(element, "motion");
        return FigureShapes(std::string_view(what).substr(8), motion.empty() ? "idle" : motion,
                            std::strtof(Attribute(element, "at").c_str(), nullptr));
    }
    try {
        if (depth < DeepestUse) return Expanded(WithinSvg(ReadFile("content/" + what)), depth + 1);
    } catch (const Exception& error) {
        LogOnce(LogLevel::Warning, "A drawing can't show " + what + ": " + error.Message());
    }
    return {};
}

std::string Expanded(std::string svg, int depth)
{
    for (std::size_t at = svg.find("<use "); at != svg.npos; at = svg.find("<use ", at)) {
        const std::size_t end = svg.find("/>", at);
        if (end == svg.npos) break;
        const std::string element = svg.substr(at, end - at);
        const std::string drawn =
            "<g transform=\"" + Attribute(element, "transform") + "\">" + Used(element, depth) + "</g>";
        svg.replace(at, end + 2 - at, drawn);
        at += drawn.size();
    }
    return svg;
}

}

std::string WithinSvg(std::string_view file)
{
    const std::size_t begin = file.find('>', file.find("<svg")), end = file.rfind("</svg>");
    if (begin == file.npos || end == file.npos || begin > end) return {};
    return std::string(file.substr(begin + 1, end - begin - 1));
}

std::string WithUsed(std::string svg) { return Expanded(std::move(svg), 0); }

}
