/*
 * Reads colours, styles, fonts and distances from the theme's JSON when Instance is first called,
 * and answers lookups by name from then on. A name that isn't there costs one line in the log and
 * gets a substitute, so callers need no check.
 */
#include "engine/render/theme.h"

#include "engine/app/content.h"
#include "engine/core/log.h"

namespace engine {

FIELDS(Style, shape, fill, below, radius, shadow, edge, shine, sunk, border, borderWidth, scenery, text, size, bold,
       outline)

bool Style::IsPlain() const
{
    // One sum tests all five lengths; it is zero just when each of them is, as long as none is
    // negative.
    return shape == "panel" && below.empty() && radius + shadow + edge + shine + sunk == 0 && border.empty() &&
           scenery.empty();
}

const Theme& Theme::Instance()
{
    static const Theme theme;
    return theme;
}

Theme::Theme()
{
    try {
        const Json file = Json::Parse(ReadContent("theme", "theme"), "theme");
        _spacing = float(file["spacing"].AsNumber(_spacing));
        _lineHeight = float(file["lineHeight"].AsNumber(_lineHeight));
        _fonts[false] = file["font"].AsString();
        _fonts[true] = file["boldFont"].AsString();
        for (const auto& [name, color] : file["colors"].Members())
            _colors[name] = Color::Parse(color.AsString(), Color::White);
        for (const auto& [name, fields] : file["styles"].Members()) {
            Style style;
            // The copy comes before the entry's own fields, so that these are laid over it.
            if (const Json* like = fields.Find("like")) style = StyleOf(like->AsString());  // it stands further up
            ReadJson(fields, "theme:" + name, TypeOf<Style>(), &style);
            _styles[name] = style;
        }
    } catch (...) {
        // What was read before the error stays, and the rest keeps the defaults of the members.
        LogError("The theme can't be read", std::current_exception());
    }
}

Color Theme::ColorOf(std::string_view name) const
{
    // Names of the theme come first; other text is then tried as a written colour.
    if (const auto found = _colors.find(name); found != _colors.end()) return found->second;
    Color color;
    if (Color::TryParse(name, color)) return color;
    LogOnce(LogLevel::Warning, "The theme has no colour \"" + std::string(name) + "\"");
    return {1, 0, 1, 1};
}

const Style& Theme::StyleOf(std::string_view name) const
{
    static const Style plain{.fill = "mist"};
    if (const auto found = _styles.find(name); found != _styles.end()) return found->second;
    LogOnce(LogLevel::Warning, "The theme has no style \"" + std::string(name) + "\"");
    return plain;
}

}
