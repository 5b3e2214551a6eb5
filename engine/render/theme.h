#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/color.h"

namespace engine {

// How one kind of thing looks: its panel and the text on it. Colours are names of the theme, or "#FF6B57".
struct Style {
    std::string shape = "panel";  // with round corners; or "ribbon", whose ends are cut in
    std::string fill;             // none: there is no panel
    std::string below;            // the fill runs down to this colour
    float radius = 0;
    float shadow = 0;  // how far below the panel its soft shadow lies
    float edge = 0;    // height of the darker lower edge, which goes while it is pressed
    float shine = 0;   // how much lighter the upper half is, from 0 to 1
    float sunk = 0;    // depth of a soft shade inside, as of something cut out
    std::string border;
    float borderWidth = 0;
    std::string scenery;  // a picture that stands on the lower edge, as wide as the panel

    std::string text = "ink";
    float size = 28;
    bool bold = false;
    float outline = 0;  // in the colour "ink"

    bool IsPlain() const;  // one colour from edge to edge
};

// The look of the game, said once in content/theme/theme.json. Widgets name a style; a look of a style that differs
// in more than the usual way has an entry of its own: "tab:selected".
class Theme {
public:
    static const Theme& Instance();

    Color ColorOf(std::string_view name) const;  // an unknown one is magenta and logged once
    bool HasStyle(std::string_view name) const { return _styles.contains(name); }
    const std::map<std::string, Style, std::less<>>& Styles() const { return _styles; }
    const Style& StyleOf(std::string_view name) const;  // an unknown one is plain and logged once
    float Spacing() const { return _spacing; }          // distances are steps of this
    float LineHeight() const { return _lineHeight; }    // for type of size 1
    const std::string& FontFile(bool bold) const { return _fonts[bold]; }

private:
    Theme();

    std::map<std::string, Color, std::less<>> _colors;
    std::map<std::string, Style, std::less<>> _styles;
    float _spacing = 8;
    float _lineHeight = 1.35f;
    std::string _fonts[2];
};

}
