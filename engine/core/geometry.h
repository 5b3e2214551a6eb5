/*
 * Small value types for points, turns and areas, with plain arithmetic defined in place so that
 * constants can be computed at compile time. The compound operators reuse the binary ones, and
 * lengths, distances and interpolation build on the same arithmetic. Corners, edges and centres
 * are derived from the stored fields on request, so changing a field leaves no cached result
 * behind. Equality compares components exactly, without a tolerance.
 */
#pragma once

// Vectors, rotations and boxes. x points right, y up, z forward; angles are degrees.
namespace engine {

struct Vector2 {
    float x = 0;
    float y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}

    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator+(const Vector2& o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(const Vector2& o) const { return {x - o.x, y - o.y}; }
    // Multiplies component by component: (2, 3) * (4, 5) gives (8, 15), while Dot gives 23.
    constexpr Vector2 operator*(const Vector2& o) const { return {x * o.x, y * o.y}; }
    constexpr Vector2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vector2 operator/(float f) const { return {x / f, y / f}; }
    friend constexpr Vector2 operator*(float f, const Vector2& v) { return v * f; }
    constexpr Vector2& operator+=(const Vector2& o) { return *this = *this + o; }
    constexpr Vector2& operator-=(const Vector2& o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float f) { return *this = *this * f; }
    constexpr Vector2& operator/=(float f) { return *this = *this / f; }
    constexpr bool operator==(const Vector2&) const = default;

    float Length() const { return __builtin_sqrtf(x * x + y * y); }
    // Saves the root when lengths are merely compared: (3, 4) gives 25, to be held against the
    // square of the limit, where Length gives 5.
    constexpr float SquaredLength() const { return x * x + y * y; }
    Vector2 Normalized() const;  // zero for a length up to 1e-5
};

struct Vector3 {
    float x = 0;
    float y = 0;
    float z = 0;

    // Only declared here, because the type is incomplete inside its own body; the values follow
    // the class.
    static const Vector3 Zero, One, Right, Up, Forward;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Widening is implicit and sets z to 0, but the way back drops z and must be spelled out. So
    // Vector3 + Vector2 compiles, and Vector2 + Vector3 doesn't.
    constexpr Vector3(const Vector2& v) : x(v.x), y(v.y) {}
    explicit constexpr operator Vector2() const { return {x, y}; }

    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator+(const Vector3& o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(const Vector3& o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator*(const Vector3& o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vector3 operator*(float f) const { return {x * f, y * f, z * f}; }
    constexpr Vector3 operator/(float f) const { return {x / f, y / f, z / f}; }
    friend constexpr Vector3 operator*(float f, const Vector3& v) { return v * f; }
    constexpr Vector3& operator+=(const Vector3& o) { return *this = *this + o; }
    constexpr Vector3& operator-=(const Vector3& o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float f) { return *this = *this * f; }
    constexpr Vector3& operator/=(float f) { return *this = *this / f; }
    constexpr bool operator==(const Vector3&) const = default;

    float Length() const { return __builtin_sqrtf(SquaredLength()); }
    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    Vector3 Normalized() const;  // zero for a length up to 1e-5
};

inline constexpr Vector3 Vector3::Zero{};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};

constexpr float Dot(const Vector2& a, const Vector2& b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The order of the operands decides the sign: Right with Up gives Forward, Up with Right gives its
// opposite. Parallel vectors and zero vectors give zero.
constexpr Vector3 Cross(const Vector3& a, const Vector3& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(const Vector2& a, const Vector2& b) { return (a - b).Length(); }
inline float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
float Angle(const Vector3& a, const Vector3& b);  // 0..180; 0 if one has no length

// The share isn't limited: from 10 to 20, a share of 1.5 gives 25 and -0.5 gives 5. Rounding in
// the difference means that a share of 1 need not hit the target to the last bit.
constexpr Vector2 LerpUnclamped(const Vector2& from, const Vector2& to, float share)
{
    return from + (to - from) * share;
}
constexpr Vector3 LerpUnclamped(const Vector3& from, const Vector3& to, float share)
{
    return from + (to - from) * share;
}
Vector2 Lerp(const Vector2& from, const Vector2& to, float share);
Vector3 Lerp(const Vector3& from, const Vector3& to, float share);
Vector3 MoveTowards(const Vector3& current, const Vector3& target, float step);

Vector3 Project(const Vector3& vector, const Vector3& onto);  // the share along another vector
Vector3 Bezier(const Vector3& from, const Vector3& control, const Vector3& to, float share);
Vector3 Bezier(const Vector3& from, const Vector3& control1, const Vector3& control2, const Vector3& to, float share);

// A rotation. a * b turns by b first, then by a.
struct Quaternion {
    // The defaults form the turn by nothing; four zeros would be no rotation at all.
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    static const Quaternion Identity;

    static Quaternion Euler(float x, float y, float z);  // about z, then x, then y
    static Quaternion Euler(const Vector3& angles) { return Euler(angles.x, angles.y, angles.z); }
    static Quaternion AngleAxis(float angle, const Vector3& axis);
    static Quaternion FromTo(const Vector3& from, const Vector3& to);
    static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::Up);  // no direction: no turn

    Vector3 EulerAngles() const;  // each 0..360
    Quaternion Inverse() const;
    Quaternion Normalized() const;

    // Because b turns first, (a * b) * v is the same turn as a * (b * v), up to rounding. Swapping
    // the operands generally gives another rotation.
    Quaternion operator*(const Quaternion& o) const;
    Vector3 operator*(const Vector3& v) const;
    // Compares the numbers, not the turns: a quaternion and its negation turn alike but are
    // unequal here.
    constexpr bool operator==(const Quaternion&) const = default;
};

inline constexpr Quaternion Quaternion::Identity{};

// For unit quaternions this is the cosine of half the angle between them, up to sign: the identity
// and a turn by 90 degrees give about 0.707.
constexpr float Dot(const Quaternion& a, const Quaternion& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
float Angle(const Quaternion& a, const Quaternion& b);  // 0..180
Quaternion Slerp(const Quaternion& from, const Quaternion& to, float share);

// A box along the axes.
struct Box {
    // The centre and the full size are stored, so moving the box means changing the centre alone.
    Vector3 center;
    Vector3 size;

    // Corners (0, 0, 0) and (4, 2, 6) give the centre (2, 1, 3) and the size (4, 2, 6). The
    // corners aren't sorted: min must be the lower one on each axis, or the size turns negative
    // and Min() lies above Max().
    static constexpr Box Between(const Vector3& min, const Vector3& max) { return {(min + max) * 0.5f, max - min}; }

    constexpr Vector3 Extents() const { return size * 0.5f; }
    constexpr Vector3 Min() const { return center - Extents(); }
    constexpr Vector3 Max() const { return center + Extents(); }
    bool Contains(const Vector3& point) const;
    Box Including(const Vector3& point) const;
    Box Including(const Box& other) const;
    constexpr bool operator==(const Box&) const = default;
};

// A rectangle on the screen or in a picture. The right and the upper edge lie outside.
struct Rect {
    // The stored point is the lower corner, unlike Box, which stores its centre.
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    constexpr Vector2 Position() const { return {x, y}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr float XMax() const { return x + width; }
    constexpr float YMax() const { return y + height; }
    // With x = 0 and width = 10, 0 is inside and 10 is outside, so a point on the shared edge of
    // two neighbours belongs to one of them. A rectangle without width or height contains nothing.
    constexpr bool Contains(const Vector2& p) const { return p.x >= x && p.x < XMax() && p.y >= y && p.y < YMax(); }
    // Strict comparisons let neighbours touch without overlapping: 0..10 and 10..20 fail at 10 <
    // 10. An empty rectangle strictly inside another still counts as overlapping.
    constexpr bool Overlaps(const Rect& o) const
    {
        return o.XMax() > x && o.x < XMax() && o.YMax() > y && o.y < YMax();
    }
    constexpr bool operator==(const Rect&) const = default;
};

}
