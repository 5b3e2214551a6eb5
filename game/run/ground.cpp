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

bool IsAbove(const Stretch& one, const Stretch& other)
{
    constexpr float step = 0.05f;
    return one.from > other.from && one.from < other.to && one.height > other.HeightAt(one.from) + step;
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
            .thickness = 2 * box.half.y,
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
        one.liesAbove = std::ranges::any_of(all, [&](const auto& other) { return IsAbove(one, other); });
    }
    std::ranges::stable_sort(all, {}, [](const auto& one) { return std::pair(one.liesAbove, -one.from); });
    return all;
}

}
