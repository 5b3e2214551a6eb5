/*
 * Calculates with vectors, quaternions and boxes. Angles go in and come out in degrees; radians
 * appear only inside. Input without a direction or length yields a default value instead of a
 * division by zero, and the helpers Direction and Across carry much of that. Quaternion products
 * apply the right factor first, which Euler builds on and EulerAngles takes apart again, so these
 * have to change together.
 */
#include "engine/core/geometry.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/core/fields.h"
#include "engine/core/numbers.h"

namespace engine {

FIELDS(Vector2, x, y)
FIELDS(Vector3, x, y, z)
FIELDS(Quaternion, x, y, z, w)
FIELDS(Box, center, size)
FIELDS(Rect, x, y, width, height)

namespace {

// A vector no longer than this has no direction: Direction returns the default vector, which
// callers such as FromTo test for.
constexpr float ShortestDirection = 1e-5f;

template<class V> V Direction(const V& vector)
{
    const float length = vector.Length();
    return length > ShortestDirection ? vector / length : V();
}

template<class V> V Toward(const V& current, const V& target, float step)
{
    const V way = target - current;
    const float distance = way.Length();
    // The last step lands exactly on the target instead of near it. Distance 0 is checked by
    // itself because a negative step, which moves away, would otherwise divide by it.
    if (distance == 0 || distance <= step) return target;
    return current + way * (step / distance);
}

// Some direction across the given one.
Vector3 Across(const Vector3& direction)
{
    // The cross product vanishes for parallel vectors, so the helper axis is Right unless the
    // direction itself lies close to it. Expects a direction of length one.
    return Cross(direction, std::abs(direction.x) < 0.8f ? Vector3::Right : Vector3::Up).Normalized();
}

// Rounding can push a cosine slightly past 1, where acos gives NaN.
float Arc(float cosine) { return std::acos(Clamp(cosine, -1.0f, 1.0f)) * RadiansToDegrees; }

// 0..360; what only rounding has put below zero is zero.
float FullCircle(double radians)
{
    // One added turn is enough, as the callers pass results of asin and atan2: -90 degrees becomes
    // 270, while -0.001 becomes 0 and not 359.999.
    const double degrees = radians * 180 / M_PI;
    return static_cast<float>(degrees >= 0 ? degrees : degrees > -0.005 ? 0 : degrees + 360);
}

}

Vector2 Vector2::Normalized() const { return Direction(*this); }
Vector3 Vector3::Normalized() const { return Direction(*this); }

float Angle(const Vector3& a, const Vector3& b)
{
    const float lengths = a.Length() * b.Length();
    return lengths > 0 ? Arc(Dot(a, b) / lengths) : 0;
}

Vector2 Lerp(const Vector2& from, const Vector2& to, float share) { return LerpUnclamped(from, to, Clamp01(share)); }
Vector3 Lerp(const Vector3& from, const Vector3& to, float share) { return LerpUnclamped(from, to, Clamp01(share)); }

Vector3 MoveTowards(const Vector3& current, const Vector3& target, float step) { return Toward(current, target, step); }

Vector3 Project(const Vector3& vector, const Vector3& onto)
{
    // Dividing by the squared length spares normalizing onto: (3, 4, 0) onto (2, 0, 0) is 6 / 4
    // times (2, 0, 0), so (3, 0, 0).
    const float squared = onto.SquaredLength();
    return squared > 0 ? onto * (Dot(vector, onto) / squared) : Vector3();
}

Vector3 Bezier(const Vector3& from, const Vector3& control, const Vector3& to, float share)
{
    // Mixes the points on both legs by the same share. The curve is only drawn toward the control
    // point: from 0 over 10 back to 0 it reaches 5 halfway. The share isn't clamped, so values
    // outside 0..1 run past the ends.
    return LerpUnclamped(LerpUnclamped(from, control, share), LerpUnclamped(control, to, share), share);
}

Vector3 Bezier(const Vector3& from, const Vector3& control1, const Vector3& control2, const Vector3& to, float share)
{
    return LerpUnclamped(Bezier(from, control1, control2, share), Bezier(control1, control2, to, share), share);
}

Quaternion Quaternion::AngleAxis(float angle, const Vector3& axis)
{
    const Vector3 unit = axis.Normalized();
    if (unit == Vector3()) return {};
    // A quaternion holds the half angle: a turn by 90 degrees stores the sine and cosine of 45.
    const float half = angle * DegreesToRadians / 2;
    const Vector3 part = unit * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

Quaternion Quaternion::Euler(float x, float y, float z)
{
    // Turns about z first, then x, then y, since the right factor acts first.
    return AngleAxis(y, Vector3::Up) * AngleAxis(x, Vector3::Right) * AngleAxis(z, Vector3::Forward);
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to)
{
    const Vector3 a = from.Normalized();
    const Vector3 b = to.Normalized();
    if (a == Vector3() || b == Vector3()) return {};
    const float cosine = Dot(a, b);
    // For opposite directions the cross product below is almost zero and names no axis, but half a
    // turn about any line across fits.
    if (cosine < -0.999999f) return AngleAxis(180, Across(a));
    const Vector3 axis = Cross(a, b);
    // Normalizing halves the angle without trigonometry: at 90 degrees the axis has length 1 and w
    // is 1, which becomes 0.707 each, the sine and cosine of 45.
    return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up)
{
    const Vector3 z = forward.Normalized();
    if (z == Vector3()) return {};
    Vector3 x = Cross(up, z).Normalized();
    // If up runs along forward, their cross product gives no side, so any direction across is
    // taken.
    if (x == Vector3()) x = Across(z);
    const Vector3 y = Cross(z, x);

    // Of the four parts the largest is taken from the diagonal, so that the others divide by it safely.
    const float parts[] = {1 + x.x - y.y - z.z, 1 - x.x + y.y - z.z, 1 - x.x - y.y + z.z, 1 + x.x + y.y + z.z};
    const auto largest = std::max_element(std::begin(parts), std::end(parts));
    // Each part is four times the square of one component, and together they make 4, so the
    // largest is at least 1. Times f it gives its component: without any turn the last part is 4,
    // f is 0.25 and w is 1.
    const float f = 0.5f / std::sqrt(*largest);
    switch (largest - std::begin(parts)) {
        case 0:
            return {*largest * f, (x.y + y.x) * f, (z.x + x.z) * f, (y.z - z.y) * f};
        case 1:
            return {(x.y + y.x) * f, *largest * f, (y.z + z.y) * f, (z.x - x.z) * f};
        case 2:
            return {(z.x + x.z) * f, (y.z + z.y) * f, *largest * f, (x.y - y.x) * f};
        default:
            return {(y.z - z.y) * f, (z.x - x.z) * f, (x.y - y.x) * f, *largest * f};
    }
}

Vector3 Quaternion::EulerAngles() const
{
    const double a = x, b = y, c = z, d = w;
    const double square = a * a + b * b + c * c + d * d;
    if (square == 0) return {};
    // Dividing by the squared length makes this work for quaternions that aren't normalized.
    const double s = 2 / square;
    const double sine = s * (a * d - b * c);  // of the turn about x
    // Within about 0.08 degrees of straight up or down, both arguments of the other two atan2
    // calls shrink toward zero and their angles become noise.
    if (std::abs(sine) > 0.999999) {
        // Looking straight up or down, the other two turn about the same line: all of it counts as y.
        return {FullCircle(std::copysign(M_PI / 2, sine)),
                FullCircle(std::atan2(s * (b * d - a * c), 1 - s * (b * b + c * c))), 0};
    }
    return {FullCircle(std::asin(sine)), FullCircle(std::atan2(s * (a * c + b * d), 1 - s * (a * a + b * b))),
            FullCircle(std::atan2(s * (a * b + c * d), 1 - s * (a * a + c * c)))};
}

Quaternion Quaternion::Inverse() const
{
    const float square = Dot(*this, *this);
    return square > 0 ? Quaternion{-x / square, -y / square, -z / square, w / square} : Quaternion();
}

Quaternion Quaternion::Normalized() const
{
    const float length = std::sqrt(Dot(*this, *this));
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion();
}

Quaternion Quaternion::operator*(const Quaternion& o) const
{
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vector3 Quaternion::operator*(const Vector3& v) const
{
    if (x == 0 && y == 0 && z == 0) return v;  // most things aren't turned at all
    const Vector3 axis(x, y, z);
    // Turns the vector without a matrix. The quaternion must have length one, or the result is
    // distorted. A quarter turn about z takes (1, 0, 0) to (1, 0, 0) + (0, 1, 0) + (-1, 0, 0),
    // which is (0, 1, 0).
    const Vector3 across = Cross(axis, v) * 2;
    return v + across * w + Cross(axis, across);
}

// The dot product is the cosine of half the angle. Its sign is dropped because a quaternion and
// its negative are the same turn. Both must have length one.
float Angle(const Quaternion& a, const Quaternion& b) { return 2 * Arc(std::abs(Dot(a, b))); }

Quaternion Slerp(const Quaternion& from, const Quaternion& to, float share)
{
    const float t = Clamp01(share);
    const float cosine = Dot(from, to);
    const float sign = cosine < 0 ? -1.0f : 1.0f;  // the shorter way round
    float a = 1 - t;
    float b = t;
    // For nearly equal turns the sine is close to zero and no good as a divisor; the plain shares
    // are kept, and normalizing at the end makes up for the length.
    if (const float angle = std::acos(std::min(std::abs(cosine), 1.0f)); angle > 1e-3f) {
        a = std::sin(a * angle) / std::sin(angle);
        b = std::sin(b * angle) / std::sin(angle);
    }
    b *= sign;
    return Quaternion{from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b}
        .Normalized();
}

bool Box::Contains(const Vector3& point) const
{
    const Vector3 low = Min(), high = Max();
    return point.x >= low.x && point.x <= high.x && point.y >= low.y && point.y <= high.y && point.z >= low.z &&
           point.z <= high.z;
}

// A point is a box without size.
Box Box::Including(const Vector3& point) const { return Including(Box{point, {}}); }

Box Box::Including(const Box& other) const
{
    // A box holds center and size, which can't be merged directly, so the outermost corners are
    // found and turned back into a box.
    const Vector3 low = Min(), high = Max(), otherLow = other.Min(), otherHigh = other.Max();
    return Between({std::min(low.x, otherLow.x), std::min(low.y, otherLow.y), std::min(low.z, otherLow.z)},
                   {std::max(high.x, otherHigh.x), std::max(high.y, otherHigh.y), std::max(high.z, otherHigh.z)});
}

}
