/*
 * Compares Sweep, Penetration and Overlaps with a slow reference on a thousand random pairs of
 * shapes each. Shapes draws the pairs, Solid restates them in doubles, and Meet says whether two
 * solids share any space. Pass moves one solid along a way and asks Meet again and again to find
 * when they first touch. Tolerances and skipped cases allow for the float arithmetic of the code
 * under test and for touches too brief for the sampling.
 */
#include "engine/physics/shape.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "engine/core/random.h"

using namespace engine;

// What is asked here, worked out once more in doubles and in another way: boxes are cut by each other's sides, and the
// moment of a touch is halved in until it is exact. Slow, but it shares no idea with the code.
namespace {

// Doubles keep the reference's own rounding far below the tolerances of the tests.
struct Point {
    double x, y, z;
    Point operator+(const Point& o) const { return {x + o.x, y + o.y, z + o.z}; }
    Point operator-(const Point& o) const { return {x - o.x, y - o.y, z - o.z}; }
    Point operator*(double f) const { return {x * f, y * f, z * f}; }
};
double Dot(const Point& a, const Point& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Point Exact(const Vector3& v) { return {v.x, v.y, v.z}; }

struct Solid {
    explicit Solid(const Shape& shape)
        : center(Exact(shape.center)),
          axes{Exact(shape.axes[0]), Exact(shape.axes[1]), Exact(shape.axes[2])},
          half{shape.half.x, shape.half.y, shape.half.z},
          radius(shape.isBall ? shape.half.x : 0)
    {
        // A ball becomes a box without size that has a radius, so DistanceTo measures from its
        // centre and Meet adds the radius.
        if (shape.isBall) half = {};
    }

    double DistanceTo(const Point& point) const  // of a ball's centre
    {
        const Point away = point - center;
        double square = 0;
        for (int i = 0; i < 3; ++i) {
            // Along each axis only what sticks out beyond the half size counts, so a point inside
            // gives 0. With half sizes of 1, a point at (4, 5, 0) is 3 and 4 beyond, hence 5 away.
            const double beyond = std::max(0.0, std::abs(Dot(away, axes[i])) - half[i]);
            square += beyond * beyond;
        }
        return std::sqrt(square);
    }

    Point center;
    std::array<Point, 3> axes;
    std::array<double, 3> half;
    double radius;
};

// Is anything left of a's sides between those of b?
bool CutsInto(const Solid& a, const Solid& b)
{
    for (int side = 0; side < 6; ++side) {
        const int i = side / 2, j = (i + 1) % 3, k = (i + 2) % 3;
        const Point middle = a.center + a.axes[i] * (side % 2 ? a.half[i] : -a.half[i]);
        const Point u = a.axes[j] * a.half[j], v = a.axes[k] * a.half[k];
        // The corners must go round the face in order, since the clipping takes neighbours in the
        // list as the ends of an edge.
        std::vector<Point> face = {middle + u + v, middle + u - v, middle - u - v, middle - u + v};
        for (int plane = 0; plane < 6 && !face.empty(); ++plane) {
            const Point normal = b.axes[plane / 2] * (plane % 2 ? 1 : -1);
            std::vector<Point> rest;
            for (std::size_t n = 0; n < face.size(); ++n) {
                const Point &from = face[n], &to = face[(n + 1) % face.size()];
                const double before = Dot(from - b.center, normal) - b.half[plane / 2];
                const double after = Dot(to - b.center, normal) - b.half[plane / 2];
                if (before <= 0) rest.push_back(from);
                // The signs differ here, so the divisor can't be zero. With before = -1 and after
                // = 3 the edge is cut at -1 / -4, a quarter of the way.
                if ((before < 0) != (after < 0)) rest.push_back(from + (to - from) * (before / (before - after)));
            }
            face = std::move(rest);
        }
        if (!face.empty()) return true;
    }
    return false;
}

bool Meet(const Solid& a, const Solid& b)
{
    // Comparisons with a ball are strict, so a ball that just touches doesn't meet yet. A ball is
    // handled before the boxes are clipped, since it has no faces of its own.
    if (a.radius > 0) return b.DistanceTo(a.center) < a.radius + b.radius;
    if (b.radius > 0) return a.DistanceTo(b.center) < b.radius;
    return CutsInto(a, b) || CutsInto(b, a);
}

// The first share of the way at which they meet, or -1; and for how much of the way they do.
struct Passage {
    double first = -1, length = 0;
};
// Takes a by value because it is moved along the way. A meeting that begins and ends between two
// of the 61 samples goes unnoticed.
Passage Pass(Solid a, const Point& way, const Solid& b)
{
    constexpr int parts = 60;
    const Point start = a.center;
    const auto meet = [&](double share) {
        a.center = start + way * share;
        return Meet(a, b);
    };
    Passage passage;
    for (int i = 0; i <= parts; ++i) {
        if (!meet(double(i) / parts)) continue;
        passage.length += 1.0 / parts;
        if (passage.first >= 0) continue;
        // Between the last sample apart and the first one together lies the touch. Halving keeps
        // apart on the free side and together on the meeting side, and 25 rounds shrink a sixtieth
        // of the way to less than a billionth.
        double apart = std::max(0.0, double(i - 1) / parts), together = double(i) / parts;
        for (int round = 0; i > 0 && round < 25; ++round) {
            const double middle = (apart + together) / 2;
            (meet(middle) ? together : apart) = middle;
        }
        // If they already meet at the start there is no earlier sample to search from, and the
        // share is 0.
        passage.first = i > 0 ? together : 0;
    }
    return passage;
}

struct Shapes {
    // The seed is fixed, so a failing case can be found again by the index in the trace. An
    // additional draw anywhere changes all cases after it.
    RandomSource random{7};
    float In(float low, float high) { return random.Range(low, high); }
    Vector3 Somewhere(float reach) { return {In(-reach, reach), In(-reach, reach), In(-reach, reach)}; }
    Shape Any(float reach)
    {
        const Vector3 at = Somewhere(reach);
        // A ball, an upright box, one turned about the vertical axis or one turned freely, so that
        // both the simple and the skewed cases are drawn.
        const int kind = random.Range(0, 4);
        if (kind == 0) return Shape::Ball(at, In(0.2f, 1.5f));
        const Vector3 half(In(0.1f, 2), In(0.1f, 2), In(0.1f, 2));
        if (kind == 1) return Shape::Of(at, half);
        if (kind == 2) return Shape::Of(at, half, Quaternion::Euler(0, In(0, 360), 0));
        return Shape::Of(at, half, Quaternion::Euler(In(0, 360), In(0, 360), In(0, 360)));
    }
};

}

TEST(Shape, SweepsAgreeWithASlowExactSearch)
{
    Shapes shapes;
    int hits = 0, misses = 0;
    for (int i = 0; i < 1000; ++i) {
        const auto a = shapes.Any(3), b = shapes.Any(1);
        // The way leads from a towards b, between half and twice the distance, and is then
        // scattered by up to 2 on each axis. That gives hits as well as misses.
        const Vector3 way = (b.center - a.center) * shapes.In(0.5f, 2) + shapes.Somewhere(2);
        const auto exact = Pass(Solid(a), Exact(way), Solid(b));
        const auto contact = Sweep(a, way, b);
        SCOPED_TRACE(i);
        if (exact.first < 0) {  // a brush that the search stepped over counts for neither
            if (!contact) ++misses;
            if (!contact) continue;
            Solid there(a);
            there.center = there.center + Exact(way) * (contact->share + 1e-4);
            // A contact the search didn't see is accepted at the very end of the way, at its
            // start, or if the two really meet a ten-thousandth further on.
            ASSERT_TRUE(contact->share > 0.999f || Meet(there, Solid(b)) || contact->share == 0);
            continue;
        }
        // Each sample counts for about 0.017, so meetings seen in one or two samples are left out.
        // They are too brief for the two methods to be held to the same answer.
        if (exact.length < 0.04) continue;
        ASSERT_TRUE(contact);
        ASSERT_NEAR(contact->share, exact.first, 2e-4);
        if (contact->share == 0) {
            // Shapes that overlap from the start have no side that was struck, as with a cast.
            ASSERT_EQ(contact->normal, Vector3::Zero);
            continue;
        }
        ++hits;
        // Where they touch lies on both, and b's side faces what comes.
        const Vector3 at = a.center + way * contact->share;
        Shape there = a;
        there.center = at;
        ASSERT_LT(Distance(there.Closest(contact->point), contact->point), 0.01f);
        ASSERT_LT(Distance(b.Closest(contact->point), contact->point), 0.01f);
        ASSERT_LT(Dot(contact->normal, way), 0);
        ASSERT_NEAR(contact->normal.Length(), 1, 1e-4);
    }
    // Without these counts the test could pass although nearly every case had been skipped.
    EXPECT_GT(hits, 100);
    EXPECT_GT(misses, 100);
}

TEST(Shape, ThePenetrationIsTheShortestWayOut)
{
    Shapes shapes;
    int found = 0;
    for (int i = 0; i < 1000; ++i) {
        const auto a = shapes.Any(1.5f), b = shapes.Any(1);
        const auto way = Penetration(a, b);
        SCOPED_TRACE(i);
        ASSERT_EQ(way.has_value(), Overlaps(a, b));
        if (!way) continue;
        ++found;
        Solid out(a);
        // The way is stretched by a thousandth and a little more, so that rounding can't leave the
        // two still touching.
        out.center = out.center + Exact(*way) * 1.001 + Exact(way->Normalized()) * 1e-4;
        ASSERT_FALSE(Meet(out, Solid(b)));
        for (int k = 0; k < 30; ++k) {  // no other direction leads out sooner
            // Random directions are tried with just under the same length, and each must leave the
            // shapes overlapping.
            out.center = Exact(a.center) + Exact(shapes.Somewhere(1).Normalized()) * (way->Length() * 0.99 - 1e-4);
            // For tiny ways the reduced length means nothing: 0.0001 * 0.99 - 0.0001 is already
            // below zero.
            if (way->Length() > 1e-3f) ASSERT_TRUE(Meet(out, Solid(b)));
        }
    }
    EXPECT_GT(found, 500);
}
