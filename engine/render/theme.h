#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/color.h"

namespace engine {

// The look of the game, said once in content/theme/theme.json: colours, type, radii and spacing under names.
// Widgets name a style of it; the painter and the texts read the rest.
class Theme {
public:
    static const Theme& Instance();

    Color ColorOf(std::string_view name) const;  // "coral", "#FF6B57" or "#FF6B5780"
    float Spacing() const;                       // all distances are steps of this
    bool HasStyle(std::string_view name) const;

    struct Styles;
    const Styles& All() const { return *_styles; }

private:
    Theme();

    std::shared_ptr<const Styles> _styles;
};

}
