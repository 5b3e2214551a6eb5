#include "engine/scenery/world_text.h"

#include <algorithm>
#include <cmath>

#include "engine/object/world.h"
#include "engine/scenery/scenery.h"

namespace engine {

FIELDS(WorldText, Text, Style, Size, Color, IsSaidOnce, SortingOrder)

// By one that was there before it.
bool WorldText::IsSaidAlready() const
{
    constexpr float letter = 0.7f;
    const auto letters = std::ranges::count_if(Text, [](char c) { return (c & 0xc0) != 0x80; });  // of UTF-8
    const Vector3 at = ShownAt();
    for (const auto& other : World::Current().FindAll<WorldText>(false)) {
        if (other.Get() == this) return false;
        const Vector3 way = other->ShownAt() - at;
        const bool isNear = std::abs(way.x) < letter * Size * static_cast<float>(letters) && std::abs(way.y) < Size;
        if (isNear && other->Text == Text) return true;
    }
    return false;
}

void WorldText::DrawAbove(Scenery& scenery)
{
    if (IsSaidOnce && IsSaidAlready()) return;
    scenery.Letters(Text, Style, ShownAt(),
                    {.size = Size, .alpha = Color.a, .tint = Color.WithAlpha(1), .glows = true});
}

}
