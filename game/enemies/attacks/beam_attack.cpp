/*
 * Runs an attack that lies along a lane, and draws bands of light on the ground. Once its start
 * delay is over, each physics step lengthens the attack towards smaller z while launch time is
 * left, by its own speed and by the way the ground has moved, and Grow fits collider and band to
 * the new length. In the last part of its life Drain switches the collider off and narrows the
 * band. Drawing reads the width, length and end flag that these steps leave behind, and lays
 * strips over the spots that the scenery finds on the ground.
 */
#include "game/enemies/attacks/beam_attack.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/enemies/attacks/marked_attack.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(Beam, Width, Length, Color, Border, Edge, Streaks, IsExact, IsGood)
FIELDS(StayLaneAttackObject, BASE(EnemyAttackable), Collider, Beam, MoveTransform, Way, Trail, StartMoveTime, DrainTime)

void StayLaneAttackObject::Initialize(const Vector3& origin, float width, float speed, float launchTime, float lifeTime)
{
    _origin = origin;
    _speed = speed;
    _remainLaunchTime = launchTime;
    _lifeTime = lifeTime;
    Place().SetWorldPosition(origin);
    // The depth starts at zero because Grow derives it from the length. The width isn't changed
    // after this, so Drain can take it as the full width.
    Collider->size = {width, Collider->size.y, 0};
    Beam->Width = width;
    if (Way) Way->Width = width;
    PlaySFX(SpawnSFXParam, life);
    Destroy(lifeTime);
}

void StayLaneAttackObject::OnPhysicsStep()
{
    const float delta = Time().delta;
    _elapsed += delta;
    // Waiting uses up life, but no launch time: a later start leaves the reach alone and shortens
    // the time it lies there.
    if (_elapsed < StartMoveTime) return;
    if (_elapsed > _lifeTime - DrainTime) Drain();
    const float ground = -RunCoordinator::Instance().PaceMakerManager().Movement().z;  // which comes towards the party
    // The last launch step takes only what is left: with 0.05 s to go and steps of 0.02 s it grows
    // for 0.02, 0.02 and 0.01 s. Then the length stays, while the head below still moves on.
    const float launched = std::min(_remainLaunchTime, delta);
    _remainLaunchTime -= launched;
    if (launched > 0) Grow(launched * _speed + ground);
    if (!MoveTransform) return;
    MoveTransform->place.position.z -= _speed * delta + ground;
}

void StayLaneAttackObject::Drain()
{
    Collider->SetEnabled(false);
    if (Way) Way->Self().SetActive(false);
    Beam->IsOver = true;
    // Measured from the collider's width and not from the band's own, or the shrinking would
    // compound. With a life of 4 s and a DrainTime of 0.5 s, the band has half its width at 3.75
    // s. The lower bound keeps a DrainTime of 0 from dividing by zero.
    Beam->Width = Collider->size.x * Clamp01((_lifeTime - _elapsed) / std::max(DrainTime, 1e-3f));
}

void StayLaneAttackObject::Grow(float way)
{
    _length += way;
    // The collider ends at the head, which is at -_length. With a length of 10 and a Trail of 4 it
    // is 4 deep around -8, so it covers -10 to -6; with a Trail of 0 it covers -10 to 0.
    Collider->size.z = Trail > 0 ? std::min(Trail, _length) : _length;
    Collider->center.z = Collider->size.z / 2 - _length;
    // The band stops at Last_Seen, though the collider may reach beyond: from z = 20 at most 24
    // are drawn. The band's place is its near end, from which it is drawn back to the origin.
    const float seen = Place().WorldPosition().z - Last_Seen;
    Beam->Length = std::min(_length, seen);
    if (Way && _length >= seen) Way->Self().SetActive(false);
    Beam->Place().position.z = -Beam->Length;
}

// Bright between white rims, so that it is no meadow.
void Beam::DrawGood(Scenery& scenery) const
{
    constexpr engine::Color fill = engine::Color::FromBytes(0x5F, 0xF0, 0xB4), white = engine::Color::White;
    constexpr float behind = -5, step = 1.5f, rim = 0.15f;
    const Vector3 start = ShownAt();
    const float near = std::max(behind, start.z), far = start.z + Length, half = Width / 2;
    const auto at = [&](float x, float z) { return scenery.SpotOnGround(start.x + x, z); };
    const auto line = [&](const auto& from, const auto& to) {
        if (from && to) {
            scenery.Marks().Line({{from->at, rim * from->scale, white}, {to->at, rim * to->scale, white}});
        }
    };
    // Cut into short strips, each with its own spots on the ground. One with a missing corner is
    // left out, and the others are still drawn.
    for (float z = near; z < far; z += step) {
        const float end = std::min(far, z + step);
        const auto a = at(-half, z), b = at(-half, end), c = at(half, end), d = at(half, z);
        if (!a || !b || !c || !d) continue;
        scenery.Marks().Area({a->at, b->at, c->at, d->at}, fill.WithAlpha(0.82f));
        line(a, b);
        line(d, c);
    }
    if (near >= far) return;
    for (const float z : {near, far}) line(at(-half, z), at(half, z));
}

// A bright core in a softer border that breathes.
void Beam::DrawMark(Scenery& scenery)
{
    if (IsGood) return DrawGood(scenery);
    constexpr float behind = -5, step = 1.5f;
    const Vector3 start = ShownAt();
    const float near = std::max(behind, start.z), far = start.z + Length;
    // Wrapped at 1000 s, so that the float still resolves small steps of time in the waves below.
    const auto seconds = static_cast<float>(std::fmod(Time().game, 1000.0));
    const auto at = [&](float x, float z) { return scenery.SpotOnGround(start.x + x, z); };
    // Half the width at z: unless exact, it swings between 0.88 and 1 of its share, so 1.5 wide
    // gives 0.66 to 0.75 on each side.
    const auto half = [&](float z, float share) {
        return Width / 2 * share * (IsExact ? 1 : 0.94f + 0.06f * std::sin(2.2f * z + 9 * seconds));
    };
    auto& ink = scenery.Marks();
    const bool isEdged = Edge.a > 0 && !IsOver;
    const float soft = IsExact ? 0.88f + 0.12f * std::sin(9 * seconds) : 0.5f;
    const auto edge = isEdged ? Edge : Color.WithAlpha(soft * Color.a);
    const auto core = Color.WithAlpha((isEdged ? 0.95f : 0.75f) * Color.a);
    // The full width goes first and the narrower core on top of it. An exact band has no core, and
    // the loop ends after its first pass.
    for (const auto& [share, color] : {std::pair(1.0f, edge), std::pair(isEdged ? 0.7f : 0.62f, core)}) {
        if (IsExact && share < 1) break;
        for (float z = near; z < far; z += step) {
            const float end = std::min(far, z + step), a = half(z, share), b = half(end, share);
            const auto p = at(-a, z), q = at(-b, end), r = at(b, end), s = at(a, z);
            if (!p || !q || !r || !s) continue;
            ink.Area({p->at, q->at, r->at, s->at}, color);
            if (share < 1 || Border.a <= 0) continue;
            for (const auto& [from, to] : {std::pair(p, q), std::pair(s, r)}) {
                ink.Line({{from->at, 0.08f * from->scale, Border}, {to->at, 0.08f * to->scale, Border}});
            }
        }
    }
    if (IsExact && Border.a > 0) {
        for (const float z : {near, far}) {
            const auto from = at(-Width / 2, z), to = at(Width / 2, z);
            if (from && to) ink.Line({{from->at, 0.08f * from->scale, Border}, {to->at, 0.08f * to->scale, Border}});
        }
    }
    if (Streaks.a <= 0) return;
    constexpr float speed = 15, apart = 4.2f, length = 2.8f, thick = 0.13f;
    constexpr int parts = 6;
    for (const float side : {-0.56f, 0.02f, 0.58f}) {
        // The remainder grows with time, so the streaks run from far to near at 15 a second. They
        // are 4.2 apart and 2.8 long, which leaves gaps of 1.4; the term with side shifts the
        // three rows against each other.
        for (float z = far - std::fmod(seconds * speed + 9 * side + apart, apart); z > near; z -= apart) {
            std::vector<Ink::Point> points;
            for (int i = 0; i <= parts; ++i) {
                const float share = static_cast<float>(i) / parts, there = std::min(far, z + length * share);
                const auto spot = at(Width / 2 * (side + 0.2f * std::sin(2.4f * there + 5 * side)), there);
                // Where the ground ends the streak ends too. What was gathered up to there is
                // still drawn, if it has at least two points.
                if (!spot) break;
                points.push_back({spot->at, thick * (1 - share) * spot->scale, Streaks});
            }
            if (points.size() > 1) ink.Line(points);
        }
    }
}

}
