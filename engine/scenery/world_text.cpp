#include "engine/scenery/world_text.h"

#include <algorithm>
#include <cmath>

#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "engine/ui/display.h"

namespace engine {

FIELDS(WorldText, Text, Style, Size, Color, IsSaidOnce, StaysWhole, SortingOrder)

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

namespace {

// So that one can read it. It goes out with its place.
Vector3 KeptWhole(const Vector3& at, float halfWidth, const View& view)
{
    const auto spot = view(at);
    const float half = halfWidth * spot.scale, width = Display::Current().Size().x;
    const float inwards = std::clamp(half - spot.at.x, 0.0f, half) - std::clamp(half - (width - spot.at.x), 0.0f, half);
    return at + Vector3{inwards / spot.scale, 0, 0};
}

}

void WorldText::DrawAbove(Scenery& scenery)
{
    if (_isSilent || (IsSaidOnce && IsSaidAlready())) return;
    const Vector3 at = StaysWhole ? KeptWhole(ShownAt(), HalfWidth(), scenery.Eye()) : ShownAt();
    scenery.Letters(Text, Style, at, {.size = Size, .alpha = Color.a, .tint = Color.WithAlpha(1), .glows = true});
}

}
