#include "engine/scenery/world_text.h"

#include <algorithm>
#include <cmath>

#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"

namespace engine {

FIELDS(WorldText, Text, Style, Size, Color, IsSaidOnce, SortingOrder)

void WorldText::OnShow()
{
    _since = Time().game;
    _isSilent = false;
}

float WorldText::LetterSize() const
{
    constexpr float letter = 0.64f;
    return letter * Size;
}

float WorldText::HalfWidth() const
{
    const auto letters = std::ranges::count_if(Text, [](char c) { return (c & 0xc0) != 0x80; });  // of UTF-8
    return LetterSize() * static_cast<float>(letters) / 2;
}

// By one that was there before it.
bool WorldText::IsSaidAlready() const
{
    const Vector3 at = ShownAt();
    for (const auto& other : World::Current().FindAll<WorldText>(false)) {
        if (other.Get() == this) return false;
        const Vector3 way = other->ShownAt() - at;
        const bool isNear = std::abs(way.x) < 2 * HalfWidth() && std::abs(way.y) < Size;
        if (isNear && other->Text == Text) return true;
    }
    return false;
}

void WorldText::DrawAbove(Scenery& scenery)
{
    if (_isSilent || (IsSaidOnce && IsSaidAlready())) return;
    scenery.Letters(Text, Style, ShownAt(),
                    {.size = Size, .alpha = Color.a, .tint = Color.WithAlpha(1), .glows = true});
}

}
