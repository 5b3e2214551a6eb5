#include "framework/app/screen_settings.h"

#include <cstdio>

#include "engine/core/text.h"

namespace Brindle::Host {

std::string Size::ToString(std::string_view) const { return Format("Width={0}, Height={1}", Width, Height); }

namespace ScreenSettings {

// Each group of devices ends with the member that is named for its size.
Size GetSizeCore(Pixels pixels)
{
    constexpr Size smallest{320, 480};
    const int device = static_cast<int>(pixels);
    if (device < 0) return smallest;
    for (const auto& member : NamesOf(engine::Tag<Pixels>{}).All()) {
        Size size;
        const std::string name(member.name);
        if (member.value >= device && std::sscanf(name.c_str(), "w%fx%f", &size.Width, &size.Height) == 2) return size;
    }
    return smallest;
}

Size GetSize(Pixels pixels, Orientation orientation)
{
    const auto upright = GetSizeCore(pixels);
    return orientation == Orientation::Portrait ? upright : Size{upright.Height, upright.Width};
}

}

}
