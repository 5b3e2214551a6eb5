#include "framework/app/screen_settings.h"

#include <cstdio>

#include "engine/core/text.h"

namespace Brindle::Host {

std::string Size::ToString(std::string_view) const { return Format("Width={0}, Height={1}", Width, Height); }

namespace ScreenSettings {

// Each group of devices ends with the member that is named for its size.
Size GetSizeCore(Pixels pixels)
{
    for (const auto& member : NamesOf(engine::Tag<Pixels>{}).All()) {
        int width = 0, height = 0;
        if (member.value < static_cast<int>(pixels)) continue;
        if (std::sscanf(std::string(member.name).c_str(), "w%dx%d", &width, &height) == 2) {
            const bool isKnown = static_cast<int>(pixels) >= 0;
            return isKnown ? Size{static_cast<float>(width), static_cast<float>(height)} : Size{320, 480};
        }
    }
    return {320, 480};
}

Size GetSize(Pixels pixels, Orientation orientation)
{
    const auto upright = GetSizeCore(pixels);
    return orientation == Orientation::Portrait ? upright : Size{upright.Height, upright.Width};
}

}

}
