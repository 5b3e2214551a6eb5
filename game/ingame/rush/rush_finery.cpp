/*
 * Hangs copies of one picture around a boss, shows the places still empty as pale ones, and at the
 * end throws off what hangs. The length of _ages is the count of things hung, and each entry is
 * the clock of its own swing. Begin starts afresh, HangUpTo adds, FlyOff starts the flight, and
 * Draw works out each place anew from the boss's present foot, turn and stretch.
 */
#include "game/ingame/rush/rush_finery.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/render/drawings_ahead.h"
#include "engine/render/pictures.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/world_figure.h"

namespace Orvane {

FIELDS(RushFinery)

namespace {

// From his foot, in shares of his height, in the order in which they are filled: around his face, above who strikes,
// beside the count, and the last one on his head.
constexpr std::array<Vector2, RushFinery::Most> Places{
    {{-0.25f, 0.32f}, {0.25f, 0.32f}, {-0.31f, 0.5f}, {0.31f, 0.5f}, {-0.23f, 0.68f}, {0.03f, 0.82f}}};
constexpr float Wide = 1.6f;  // the longer side of a picture, in units

// At 90 degrees, {0, 1} above him becomes {1, 0} at his right.
Vector2 Turned(Vector2 at, float degrees)  // clockwise, with y up
{
    const float angle = degrees * DegreesToRadians, c = std::cos(angle), s = std::sin(angle);
    return {at.x * c + at.y * s, at.y * c - at.x * s};
}

}

void RushFinery::Begin(const Ref<engine::WorldFigure>& boss, const std::string& picture)
{
    Clear();
    _boss = boss;
    _picture = picture;
    if (!picture.empty()) DrawingsAhead::Current().Picture(picture);
}

void RushFinery::Clear()
{
    _boss = nullptr;
    _ages.clear();
    _waits = 0;
    _flies = -1;
}

// It never takes anything down: after 3, a call with 2 changes nothing and returns false. Counts
// beyond Most end at Most, so Places is never overrun.
bool RushFinery::HangUpTo(int count)
{
    const auto now = static_cast<std::size_t>(std::clamp(count, 0, Most));
    if (now <= _ages.size()) return false;
    _ages.resize(now, 0);
    return true;
}

void RushFinery::FlyOff() { _flies = 0; }

void RushFinery::OnUpdate()
{
    const float passed = Time().delta;
    _waits += passed;
    for (auto& age : _ages) age += passed;
    if (_flies >= 0) _flies += passed;
}

void RushFinery::Draw(Scenery& scenery)
{
    if (!_boss || _picture.empty()) return;
    const Vector2 natural = PictureSize(_picture);
    const float size = Wide * Scenery::PerUnit / std::max({natural.x, natural.y, 1.0f});
    const Vector3 foot = _boss->ShownAt();
    for (std::size_t i = 0; i < Places.size(); ++i) {
        const bool hangs = i < _ages.size();
        // Once they fly, the pale places go, since nothing more is to come.
        if (!hangs && _flies >= 0) continue;
        // Who is thin for a moment still shows his face between them.
        constexpr float thin = 0.85f;
        const Vector2 stretch{std::max(std::abs(_boss->Stretch.x), thin), _boss->Stretch.y};
        const Vector2 at = Turned(Places[i] * _boss->Height * stretch, _boss->Turn);
        const float side = Places[i].x < 0 ? -1.0f : 1.0f, own = 9 * side + 4 * static_cast<float>(i % 3);
        Vector3 place = foot + Vector3{at.x, at.y, -0.3f};
        Stance stance{.size = size, .turn = _boss->Turn + own, .pivot = {0.5f, 0.5f}, .glows = true};
        if (hangs) {
            // It bursts in at 1.9 times its size, dips to about 0.78 after 0.16 s, and settles at
            // 1.
            stance.size *= 1 + 0.9f * std::exp(-9 * _ages[i]) * std::cos(20 * _ages[i]);
        } else {
            const bool isNext = i == _ages.size();
            stance.alpha = isNext ? 0.5f + 0.15f * std::sin(12 * _waits) : 0.3f;
            stance.size *= 0.85f;
        }
        if (_flies >= 0) {
            constexpr float fall = 20;
            // The first has a rise of 9: it is about 2 units up after 0.45 s and back at its
            // height after 0.9 s. Later ones differ, so that they don't move as one.
            const float rise = 9 + 2 * static_cast<float>(i % 3);
            place += Vector3{(3 + static_cast<float>(i)) * side * _flies, (rise - fall / 2 * _flies) * _flies, -0.5f};
            stance.turn += 420 * side * _flies;
        }
        scenery.Picture(_picture, place, stance);
    }
}

}
