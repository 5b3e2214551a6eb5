#include "game/player/leap_ahead.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/physics/physics.h"
#include "game/player/player_controller.h"
#include "game/player/player_movement.h"
#include "game/run/layer.h"
#include "game/run/objects/harmful_touch.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

namespace {

constexpr float Far = 16;
constexpr float Half = 0.3f;                      // of a party's body
constexpr float Jump_Time = 0.7f, Height = 1.9f;  // as it jumps on flat ground

// How long before and after its top a jump is higher than that.
float TimeAbove(float height) { return Jump_Time / 2 * std::sqrt(std::max(0.0f, 1 - height / Height)); }

std::vector<Box> OnLane(const PlayerController& party, std::uint32_t layers, float width)
{
    const Vector3 at = party.Place().WorldPosition();
    const float lane = party.Movement().LaneCoord().x;
    std::vector<Box> boxes;
    const auto space = Shape::Of({lane, at.y, at.z + Far / 2 - 1}, {width, 1.5f, Far / 2 + 1});
    for (const auto& one : Physics::Instance().Overlap(space, layers)) {
        if (one->Self().layer == Layer::Ground || one->Get<HarmfulTouch>()) boxes.push_back(one->Bounds());
    }
    std::ranges::sort(boxes, {}, [](const Box& box) { return box.center.z - box.Extents().z; });
    return boxes;
}

std::optional<LeapAhead> OverThorns(const PlayerController& party, float speed)
{
    constexpr float highest = 1.3f;  // that one gets over
    const Vector3 at = party.Place().WorldPosition();
    for (const auto& box : OnLane(party, LayerBit(Layer::Obstacle), Half)) {
        const float away = box.center.z - at.z, height = box.center.y + box.Extents().y - at.y;
        if (away < 0 || height > highest) continue;
        const float above = TimeAbove(height);
        return LeapAhead{away / speed - Jump_Time / 2 - above,
                         (away - box.Extents().z - Half) / speed - Jump_Time / 2 + above};
    }
    return {};
}

std::optional<LeapAhead> OverDitch(const PlayerController& party, float speed)
{
    constexpr float crack = 0.3f;
    const float from = party.Place().WorldPosition().z;
    float edge = from;
    for (const auto& box : OnLane(party, LayerBit(Layer::Ground), 0.1f)) {
        const float near = box.center.z - box.Extents().z, far = box.center.z + box.Extents().z;
        if (near > edge + crack) {
            return LeapAhead{(near - Half - from) / speed - Jump_Time, (edge + Half - from) / speed};
        }
        edge = std::max(edge, far);
    }
    return {};
}

// Where the ground goes on higher up, and no stairs lead there.
std::optional<LeapAhead> OverLedge(const PlayerController& party, float speed)
{
    constexpr float step = 0.4f;  // that nobody stumbles over
    const Vector3 at = party.Place().WorldPosition();
    const Vector3 lane{party.Movement().LaneCoord().x, at.y, at.z + Far / 2};
    std::optional<Box> next;
    const auto begins = [](const Box& box) { return box.center.z - box.Extents().z; };
    for (const auto& one :
         Physics::Instance().Overlap(Shape::Of(lane, {0.1f, 1.5f, Far / 2}), LayerBit(Layer::Ground))) {
        if (one->Self().place.WorldRotation() != Quaternion::Identity) return {};
        const Box box = one->Bounds();
        const bool isAhead = begins(box) > at.z && box.center.y + box.Extents().y > at.y + step;
        if (isAhead && (!next || begins(box) < begins(*next))) next = box;
    }
    if (!next) return {};
    const float above = TimeAbove(next->center.y + next->Extents().y - at.y);
    const float middle = (begins(*next) - Half - at.z) / speed - Jump_Time / 2;
    return LeapAhead{middle - above, middle + above};
}

// Whoever is in the air gets away, however low.
std::optional<LeapAhead> OverWave()
{
    const auto left = WarningArea::UntilLeap();
    return left ? std::optional(LeapAhead{*left - Jump_Time, *left}) : std::nullopt;
}

}

float LeapAhead::Best() const
{
    constexpr float early = 0.17f;
    return std::min(From + early, Until - early / 2);
}

std::optional<LeapAhead> FindLeap(const PlayerController& party)
{
    constexpr float sure = 0.04f;  // a step or two of the run
    const float speed = RunCoordinator::Instance().BaseSpeed();
    std::optional<LeapAhead> next;
    if (speed <= 0) return next;
    for (auto one : {OverWave(), OverThorns(party, speed), OverDitch(party, speed), OverLedge(party, speed)}) {
        if (!one) continue;
        one->From += sure;
        one->Until -= sure;
        if (one->Until > 0 && (!next || one->Until < next->Until)) next = one;
    }
    return next;
}

}
