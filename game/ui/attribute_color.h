#pragma once

#include <array>

#include "engine/render/theme.h"
#include "framework/names.h"
#include "game/data/master_types.h"

namespace Orvane {

// Of the theme; quiet for who has none.
inline Color ColorOf(Models::Attributes attribute)
{
    static constexpr std::array names{"fire", "water", "tree", "light", "darkness", "quiet"};
    return Theme::Instance().ColorOf(names.at(static_cast<std::size_t>(attribute)));
}

}
