#include "game/run/ground.h"

#include <algorithm>
#include <cmath>

#include "engine/app/content.h"
#include "engine/physics/physics.h"
#include "engine/scenery/scenic.h"

namespace Orvane {

FIELDS(GroundPaint, Pattern, Tiles, Shoulder, Rim, Front, FrontDark, Light, Ink, ShoulderWidth)
FIELDS(Ground, Paint)

namespace {

bool Meets(const Stretch& near, const Stretch& far)
{
    const auto isSame = [](float a, float b) { return std::abs(a - b) < 0.02f; };
    return isSame(near.to, far.from) && isSame(near.height + near.rise, far.height) && isSame(near.left, far.left) &&
           isSame(near.right, far.right);
}

// A box or a ramp on other ground has sides that reach down to it.
void LieOn(Stretch& one, const Stretch& other)
{
    constexpr float step = 0.05f;
    const bool isBeside = one.left >= other.right || one.right <= other.left;
    if (isBeside || one.from <= other.from || one.from >= other.to) return;
    const float near = one.height - other.HeightAt(one.from), far = one.height + one.rise - other.HeightAt(one.to);
    if (near < -step || std::max(near, far) < step) return;
    one.liesAbove = true;
    one.nearWall = std::max(0.0f, near);
    one.farWall = std::max(0.0f, far);
}

// How far the ground before it ends.
float GapBefore(const Stretch& one, const std::vector<Stretch>& all)
{
    float end = -1e6f;
    for (const auto& other : all) {
        if (other.from < one.from && other.left < one.right && other.right > one.left) end = std::max(end, other.to);
    }
    return std::max(0.0f, one.from - end);
}

}

void Ground::SettleIn(const std::string& place)
{
    if (Paint.empty()) Paint = place;
}

Stretch Ground::Shape(float travelled) const
{
    const auto box = Get<Collider>()->Pose();
    const Vector3 gliding = ShownPlace(Self()) - Place().WorldPosition();
    const Vector3 top = box.center + box.axes[1] * box.half.y + gliding, ahead = box.axes[2] * box.half.z;
    const Vector3 near = top - ahead, far = top + ahead;
    return {.from = near.z + travelled,
            .to = far.z + travelled,
            .height = near.y,
            .rise = far.y - near.y,
            .left = top.x - box.half.x,
            .right = top.x + box.half.x,
            .paint = &Settings<GroundPaint>("Grounds/" + (Paint.empty() ? "prairie" : Paint))};
}

std::vector<Stretch> VisibleGround(float travelled, float from, float to)
{
    std::vector<Stretch> all;
    for (const auto& ground : World::Current().FindAll<Ground>(false)) {
        const auto stretch = ground->Shape(travelled);
        if (stretch.to > travelled + from && stretch.from < travelled + to) all.push_back(stretch);
    }
    for (auto& one : all) {
        one.goesOn = std::ranges::any_of(all, [&](const auto& next) { return Meets(one, next); });
        one.follows = std::ranges::any_of(all, [&](const auto& before) { return Meets(before, one); });
        one.gap = GapBefore(one, all);
        for (const auto& other : all) LieOn(one, other);
    }
    std::ranges::stable_sort(all, {}, [](const auto& one) { return std::pair(one.liesAbove, -one.from); });
    return all;
}

}
