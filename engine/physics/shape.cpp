#include "engine/physics/shape.h"

#include <algorithm>
#include <cmath>

// Two boxes are apart if they are so along one of a few directions: those of their sides, and those across an edge of
// each. A box on its way is apart from another for a span of time along each direction, and meets it when the last span
// ends. A ball is its centre, and the other shape thicker by its radius.

namespace engine {

Shape Shape::Of(const Vector3& center, const Vector3& half, const Quaternion& rotation)
{
    Shape shape{center, half};
    if (rotation == Quaternion::Identity) return shape;
    shape.isTurned = true;
    shape.axes[0] = rotation * Vector3::Right;
    shape.axes[1] = rotation * Vector3::Up;
    shape.axes[2] = rotation * Vector3::Forward;
    return shape;
}

Shape Shape::Ball(const Vector3& center, float radius)
{
    Shape shape{center, {radius, radius, radius}};
    shape.isBall = true;
    return shape;
}

namespace {

// From the centre of a box to its end in a direction.
float Reach(const Shape& box, const Vector3& direction)
{
    return box.half.x * std::abs(Dot(box.axes[0], direction)) + box.half.y * std::abs(Dot(box.axes[1], direction)) +
           box.half.z * std::abs(Dot(box.axes[2], direction));
}

Vector3 ToLocal(const Shape& box, const Vector3& way)
{
    return box.isTurned ? Vector3(Dot(way, box.axes[0]), Dot(way, box.axes[1]), Dot(way, box.axes[2])) : way;
}

Vector3 ToWorld(const Shape& box, const Vector3& way)
{
    return box.isTurned ? box.axes[0] * way.x + box.axes[1] * way.y + box.axes[2] * way.z : way;
}

Vector3 Clamp(const Vector3& point, const Vector3& half)
{
    return {std::clamp(point.x, -half.x, half.x), std::clamp(point.y, -half.y, half.y),
            std::clamp(point.z, -half.z, half.z)};
}

}

Vector3 Shape::Extents() const
{
    if (isBall || !isTurned) return half;
    return {Reach(*this, Vector3::Right), Reach(*this, Vector3::Up), Reach(*this, Vector3::Forward)};
}

Vector3 Shape::Closest(const Vector3& point) const
{
    const Vector3 away = point - center;
    if (isBall) {
        const float distance = away.Length();
        return distance <= half.x ? point : center + away * (half.x / distance);
    }
    const Vector3 local = ToLocal(*this, away);
    const Vector3 closest = Clamp(local, half);
    return closest == local ? point : center + ToWorld(*this, closest);
}

namespace {

// Calls `test` with each direction along which the boxes could be apart, until it says no.
template<class F> bool ForEachDirection(const Shape& a, const Shape& b, F test)
{
    if (!a.isTurned && !b.isTurned) return test(Vector3::Up) && test(Vector3::Right) && test(Vector3::Forward);
    for (const auto& axis : a.axes) {
        if (!test(axis)) return false;
    }
    for (const auto& axis : b.axes) {
        if (!test(axis)) return false;
    }
    for (const auto& one : a.axes) {
        for (const auto& other : b.axes) {
            const Vector3 across = Cross(one, other);
            const float square = across.SquaredLength();
            // Of parallel edges the sides have told.
            if (square > 1e-6f && !test(across / std::sqrt(square))) return false;
        }
    }
    return true;
}

// From the nearest point of a box, or of a ball's centre, to a point outside.
Vector3 Away(const Shape& core, const Vector3& point)
{
    const Vector3 local = ToLocal(core, point - core.center);
    return core.isBall ? local : local - Clamp(local, core.half);
}

float RadiusOf(const Shape& shape) { return shape.isBall ? shape.half.x : 0; }

}

bool Overlaps(const Shape& a, const Shape& b)
{
    if (a.isBall || b.isBall) {
        const auto& ball = a.isBall ? a : b;
        const auto& other = a.isBall ? b : a;
        const float reach = ball.half.x + RadiusOf(other);
        return Away(other, ball.center).SquaredLength() < reach * reach;
    }
    const Vector3 apart = b.center - a.center;
    return ForEachDirection(
        a, b, [&](const Vector3& axis) { return std::abs(Dot(apart, axis)) < Reach(a, axis) + Reach(b, axis); });
}

namespace {

// When a point on its way comes as near as `radius` to a box or to the centre of a ball. Between the moments at which
// it passes the planes of the sides, the square of its distance is a plain parabola.
std::optional<float> Approach(const Vector3& from, const Vector3& way, const Shape& core, float radius)
{
    const Vector3 startAt = ToLocal(core, from - core.center), speedAt = ToLocal(core, way);
    const float start[] = {startAt.x, startAt.y, startAt.z}, speed[] = {speedAt.x, speedAt.y, speedAt.z};
    float half[] = {core.half.x, core.half.y, core.half.z};
    if (core.isBall) half[0] = half[1] = half[2] = 0;

    float moments[8] = {0};
    int count = 1;
    for (int i = 0; i < 3; ++i) {
        for (const float side : {-half[i], half[i]}) {
            const float moment = speed[i] != 0 ? (side - start[i]) / speed[i] : 0;
            if (moment > 0 && moment < 1) moments[count++] = moment;
        }
    }
    moments[count++] = 1;
    std::sort(moments, moments + count);

    for (int k = 0; k + 1 < count; ++k) {
        const float begin = moments[k], end = moments[k + 1], middle = (begin + end) / 2;
        float a = 0, b = 0, c = -radius * radius;  // a t² + 2 b t + c
        for (int i = 0; i < 3; ++i) {
            const float at = start[i] + speed[i] * middle;
            if (std::abs(at) <= half[i]) continue;
            const float beyond = start[i] - (at > 0 ? half[i] : -half[i]);
            a += speed[i] * speed[i];
            b += speed[i] * beyond;
            c += beyond * beyond;
        }
        if ((a * begin + 2 * b) * begin + c < 0) return begin;
        if (k == 0 && b >= 0) return {};  // it moves along or away, and never comes nearer again
        const float square = b * b - a * c;
        if (a <= 0 || square < 0) continue;
        const float moment = (-b - std::sqrt(square)) / a;
        if (moment >= begin && moment <= end) return moment;
    }
    return {};
}

std::optional<Contact> SweepBall(const Shape& ball, const Vector3& way, const Shape& other)
{
    const auto share = Approach(ball.center, way, other, ball.half.x + RadiusOf(other));
    if (!share) return {};
    const Vector3 at = ball.center + way * *share;
    if (*share == 0) return Contact{0, other.Closest(at), {}};
    const Vector3 normal = ToWorld(other, Away(other, at)).Normalized();
    return Contact{*share, at - normal * ball.half.x, normal};
}

// The point nearest to another on the side, edge or corner that reaches furthest in a direction.
Vector3 ClosestAtEnd(const Shape& box, const Vector3& direction, const Vector3& point)
{
    const Vector3 towards = ToLocal(box, direction);
    Vector3 closest = Clamp(ToLocal(box, point - box.center), box.half);
    const auto choose = [](float& at, float half, float way) {
        if (std::abs(way) > 1e-3f) at = way > 0 ? half : -half;
    };
    choose(closest.x, box.half.x, towards.x);
    choose(closest.y, box.half.y, towards.y);
    choose(closest.z, box.half.z, towards.z);
    return box.center + ToWorld(box, closest);
}

// Where two boxes touch, given b's side: back and forth between the two until they agree.
Vector3 MeetingPoint(const Shape& a, const Shape& b, const Vector3& normal)
{
    Vector3 point = ClosestAtEnd(b, normal, a.center);
    if (!a.isTurned && !b.isTurned) return point;
    for (int i = 0; i < 50; ++i) {
        const Vector3 other = ClosestAtEnd(a, -normal, point);
        if ((other - point).SquaredLength() < 1e-6f) break;
        point = ClosestAtEnd(b, normal, other);
    }
    return point;
}

}

std::optional<Contact> Sweep(const Shape& a, const Vector3& way, const Shape& b)
{
    if (a.isBall) return SweepBall(a, way, b);
    if (b.isBall) {
        auto contact = SweepBall(b, -way, a);
        if (!contact) return {};
        contact->normal = -contact->normal;
        contact->point = contact->share == 0 ? b.Closest(a.center) : b.center + contact->normal * b.half.x;
        return contact;
    }
    const Vector3 apart = b.center - a.center;
    float begin = -1, end = 1;
    Vector3 normal;
    const bool meets = ForEachDirection(a, b, [&](const Vector3& axis) {
        const float gap = Dot(apart, axis), reach = Reach(a, axis) + Reach(b, axis), speed = Dot(way, axis);
        if (speed == 0) return std::abs(gap) < reach;
        const float enter = (speed > 0 ? gap - reach : gap + reach) / speed;
        const float leave = (speed > 0 ? gap + reach : gap - reach) / speed;
        if (enter > begin) {
            begin = enter;
            normal = speed > 0 ? -axis : axis;
        }
        end = std::min(end, leave);
        return begin < end;
    });
    if (!meets || end <= 0) return {};
    if (begin <= 0) return Contact{0, b.Closest(a.center), {}};
    Shape there = a;
    there.center += way * begin;
    return Contact{begin, MeetingPoint(there, b, normal), normal};
}

namespace {

std::optional<Vector3> PushBall(const Shape& ball, const Shape& other)
{
    const float reach = ball.half.x + RadiusOf(other);
    const Vector3 away = Away(other, ball.center);
    const float distance = away.Length();
    if (distance >= reach) return {};
    if (distance > 0) return ToWorld(other, away * ((reach - distance) / distance));
    if (other.isBall) return Vector3::Up * reach;
    // Its centre is inside: out through the nearest side.
    const Vector3 at = ToLocal(other, ball.center - other.center);
    const Vector3 left = other.half - Vector3(std::abs(at.x), std::abs(at.y), std::abs(at.z));
    const auto out = [&](float place, float rest) { return place < 0 ? -rest - reach : rest + reach; };
    if (left.y <= left.x && left.y <= left.z) return ToWorld(other, {0, out(at.y, left.y), 0});
    return ToWorld(other, left.x <= left.z ? Vector3(out(at.x, left.x), 0, 0) : Vector3(0, 0, out(at.z, left.z)));
}

}

std::optional<Vector3> Penetration(const Shape& a, const Shape& b)
{
    if (a.isBall) return PushBall(a, b);
    if (b.isBall) {
        const auto way = PushBall(b, a);
        return way ? std::optional(-*way) : way;
    }
    const Vector3 apart = b.center - a.center;
    float least = 0;
    Vector3 way;
    const bool overlap = ForEachDirection(a, b, [&](const Vector3& axis) {
        const float gap = Dot(apart, axis), depth = Reach(a, axis) + Reach(b, axis) - std::abs(gap);
        if (depth <= 0) return false;
        if (least == 0 || depth < least) {
            least = depth;
            way = axis * (gap > 0 ? -depth : depth);
        }
        return true;
    });
    return overlap ? std::optional(way) : std::nullopt;
}

}
