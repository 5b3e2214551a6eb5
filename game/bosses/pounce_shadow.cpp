#include "game/bosses/pounce_shadow.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(PounceShadow, Eyes, Least)

void PounceShadow::Grow(const Vector3& at, float width, float seconds, float redTime, float wander)
{
    Place().SetWorldPosition(at);
    _half = width / 2;
    _seconds = seconds;
    _red = 1 - redTime / seconds;
    _wander = wander;
    _since = Time().game + wander;
    SortingOrder = 8;  // over the red
    Self().SetActive(true);
}

// From one edge of the road to the other, and back to its place.
float PounceShadow::Aside() const
{
    const auto left = static_cast<float>(_since - Time().game);
    if (left <= 0 || _wander <= 0) return 0;
    constexpr float turns = 1.5f, road = 2 * LaneWidth;  // half of it
    const float at = ShownAt().x, edge = std::max(0.0f, road - _half);
    return std::clamp(at + road * std::sin(turns * std::numbers::pi_v<float> * left / _wander), -edge, edge) - at;
}

void PounceShadow::DrawMark(Scenery& scenery)
{
    constexpr int corners = 48;
    constexpr float apart = 26, wide = 13;  // degrees, from straight ahead
    const float share = Clamp01(static_cast<float>(Time().game - _since) / _seconds);
    constexpr float ahead = 1.25f;
    const float inside = Lerp(Least, 1, share);
    Vector3 middle = ShownAt() + Vector3(Aside(), 0, 0);
    middle.z = std::max(middle.z, WarningArea::SeenFrom() + ahead * _half);  // beside whoever runs there
    constexpr Color light{0.97f, 0.98f, 1, 0.95f};                           // the evening is as dark as he
    std::vector<Vector2> outline, grown;
    std::vector<Ink::Point> rim;
    const auto add = [&](float x, float z) {
        const auto spot = scenery.SpotOnGround(middle.x + x, middle.z + z);
        if (!spot) return;
        outline.push_back(spot->at);
        rim.push_back({spot->at, 0.1f * spot->scale, light});
        const auto within = scenery.SpotOnGround(middle.x + inside * x, middle.z + inside * z);
        if (within) grown.push_back(within->at);
    };
    add(0, 0);
    for (int i = 0; i <= corners; ++i) {
        const float angle = 360.0f * static_cast<float>(i) / corners;
        const float fromEye = (std::abs(angle - 90) - apart) / wide;
        const float across = std::cos(angle * DegreesToRadians), along = std::sin(angle * DegreesToRadians);
        // Nearly a square: whoever stands anywhere on a lane that he strikes stands in it.
        const float corner = std::pow(std::pow(std::abs(across), 6.0f) + std::pow(std::abs(along), 6.0f), -1 / 6.0f);
        const float radius = _half * corner * (1 + Eyes * std::exp(-fromEye * fromEye));
        add(radius * across, ahead * radius * along);
    }
    const float dark = share < _red ? 0.45f + 0.25f * share : 0.22f;  // what stands on the red has to be read
    scenery.Marks().Area(outline, {0.05f, 0.07f, 0.2f, 0.3f * dark});
    scenery.Marks().Area(grown, {0.05f, 0.07f, 0.2f, dark});
    if (!rim.empty()) scenery.Marks().Line(std::span(rim).subspan(1));
}

}
