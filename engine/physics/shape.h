#pragma once

#include <optional>

#include "engine/core/geometry.h"

namespace engine {

// A box in the world, perhaps turned, or a ball. What follows is made of sums, products, quotients and square roots
// alone, so every compiler and processor finds the same.
struct Shape {
    Vector3 center;
    Vector3 half;  // a ball's radius, three times
    Vector3 axes[3] = {Vector3::Right, Vector3::Up, Vector3::Forward};
    bool isTurned = false;
    bool isBall = false;

    static Shape Of(const Vector3& center, const Vector3& half, const Quaternion& rotation = Quaternion::Identity);
    static Shape Ball(const Vector3& center, float radius);

    Vector3 Extents() const;                      // half of the upright box around it
    Vector3 Closest(const Vector3& point) const;  // the point itself if it lies inside
};

bool Overlaps(const Shape& a, const Shape& b);  // not if they only touch

// Where `a` meets `b` on its way. If they overlap from the start, the share of the way and the normal are zero.
struct Contact {
    float share = 0;
    Vector3 point;   // of b
    Vector3 normal;  // from b towards a
};
std::optional<Contact> Sweep(const Shape& a, const Vector3& way, const Shape& b);

std::optional<Vector3> Penetration(const Shape& a, const Shape& b);  // the shortest way for a to leave b

}
