#include "engine/physics/physics.h"

#include <algorithm>

#include "engine/app/engine.h"

// What must hold: whoever asks finds everything where it is. Within a physics step only bodies move, so their few
// transforms are compared with what was seen last; between steps anything may have moved, and each question looks up
// all. Pointers to colliders and bodies stay good within a step, since memory is freed at the end of the frame alone.

namespace engine {

namespace {

constexpr float skin = 0.0101f;  // a little more than the hundredth, which rounding would lose

}

Physics& Physics::Instance() { return Own<Physics>(); }

Physics::Physics()
{
    for (int layer = 0; layer < 32; ++layer) _touches[layer] = TouchedBy(layer);
}

// ---- Where everything is ----

void Physics::Enter(Collider& collider)
{
    _colliders.push_back(&collider);
    if (!_isInStep || _isStale) return;
    Put(collider);
    _fresh.push_back(&collider);
}

void Physics::Leave(Collider& collider)
{
    std::erase(_colliders, &collider);
    std::erase(_fresh, &collider);
    if (collider._layer == Collider::nowhere) return;
    _rows[collider._layer].entries[collider._place].who = nullptr;
    collider._layer = Collider::nowhere;
}

void Physics::Enter(Body& body)
{
    _bodies.push_back(&body);
    body._start.reset();
    body._way = {};
    _isStale = true;
}

void Physics::Leave(Body& body)
{
    std::erase(_bodies, &body);
    _isStale = true;
}

Physics::Bounds Physics::Around(const Shape& shape)
{
    const Vector3 extents = shape.Extents();
    return {shape.center - extents, shape.center + extents};
}

void Physics::LookUp()
{
    _isStale = false;
    for (auto& row : _rows) {
        row.bounds.clear();
        row.entries.clear();
    }
    for (auto* body : _bodies) {
        body->_colliders.clear();
        body->_carried.clear();
        body->See();
    }
    for (auto* body : _bodies) {
        if (body->_above && body->_above->IsActiveAndEnabled()) body->_above->_carried.push_back(body);
    }
    for (auto* collider : _colliders) Put(*collider);
}

void Physics::Put(Collider& collider)
{
    const Shape shape = collider.Pose();
    collider._layer = collider.Self().layer & 31;
    auto& row = _rows[collider._layer];
    collider._place = static_cast<std::uint32_t>(row.entries.size());
    row.bounds.push_back(Around(shape));
    row.entries.push_back({shape, &collider});
    auto* body = collider._body.Get();
    if (body && body->IsActiveAndEnabled()) body->_colliders.push_back(&collider);
}

void Physics::Follow()
{
    if (!_isInStep || _isStale) return LookUp();
    for (auto* body : _bodies) {
        if (!body->IsWhereSeen()) Refit(*body);
    }
    for (auto* collider : _fresh) Refit(*collider);
}

void Physics::Refit(Collider& collider)
{
    if (collider._layer == Collider::nowhere) return;
    auto& row = _rows[collider._layer];
    const Shape shape = collider.Pose();
    row.bounds[collider._place] = Around(shape);
    row.entries[collider._place].shape = shape;
}

void Physics::Refit(Body& body)
{
    body.See();
    for (auto* collider : body._colliders) Refit(*collider);
    for (auto* carried : body._carried) Refit(*carried);
}

void Physics::Shift(Body& body, const Vector3& way)
{
    for (auto* collider : body._colliders) {
        if (collider->_layer == Collider::nowhere) continue;
        auto& row = _rows[collider->_layer];
        auto& bounds = row.bounds[collider->_place];
        bounds.low += way;
        bounds.high += way;
        row.entries[collider->_place].shape.center += way;
    }
    for (auto* carried : body._carried) Shift(*carried, way);
}

// ---- Questions ----

template<class F> void Physics::ForEach(const Bounds& bounds, std::uint32_t layers, Triggers triggers, F call) const
{
    for (int layer = 0; layers >> layer; ++layer) {
        if (!(layers >> layer & 1)) continue;
        const auto& row = _rows[layer];
        for (std::size_t i = 0; i < row.bounds.size(); ++i) {
            if (!row.bounds[i].Meets(bounds)) continue;
            const auto& entry = row.entries[i];
            if (entry.who && (triggers == Triggers::Found || !entry.who->isTrigger)) call(entry);
        }
        if (layer == 31) break;
    }
}

std::vector<Physics::Hit> Physics::Cast(const Shape& shape, const Vector3& direction, float length,
                                        std::uint32_t layers, Triggers triggers)
{
    if (!(length >= 0)) return {};
    Follow();
    const float reach = length + skin;
    const Vector3 way = direction * reach;
    Bounds bounds = Around(shape);
    const auto stretch = [](float& low, float& high, float by) { (by < 0 ? low : high) += by; };
    stretch(bounds.low.x, bounds.high.x, way.x);
    stretch(bounds.low.y, bounds.high.y, way.y);
    stretch(bounds.low.z, bounds.high.z, way.z);
    _hits.clear();
    ForEach(bounds, layers, triggers, [&](const Entry& entry) {
        const auto contact = Sweep(shape, way, entry.shape);
        if (contact) _hits.push_back({entry.who, contact->point, contact->normal, contact->share * reach});
    });
    // A handful, nearly in order; equals stay in the order in which they were switched on.
    for (std::size_t i = 1; i < _hits.size(); ++i) {
        for (auto j = i; j > 0 && _hits[j].distance < _hits[j - 1].distance; --j) std::swap(_hits[j], _hits[j - 1]);
    }
    return _hits;
}

std::vector<Ref<Collider>> Physics::Overlap(const Shape& shape, std::uint32_t layers, Triggers triggers)
{
    Follow();
    std::vector<Ref<Collider>> found;
    ForEach(Around(shape), layers, triggers, [&](const Entry& entry) {
        if (Overlaps(shape, entry.shape)) found.push_back(entry.who);
    });
    return found;
}

// ---- The step ----

void Physics::BeginStep()
{
    _isInStep = true;
    _fresh.clear();
    LookUp();
    for (auto* body : _bodies) body->_start = body->Place().WorldPosition();
}

void Physics::EndStep()
{
    MoveBodies();
    Follow();
    const auto before = std::exchange(_pairs, FindPairs());
    const auto now = _pairs;  // a hook may end the engine's scene, but not this list
    std::size_t old = 0;
    const auto leaveUntil = [&](const Pair* next) {
        for (; old < before.size() && (!next || before[old] < *next); ++old) {
            if (before[old].IsWhole()) Tell(before[old], TouchPhase::Exit);
        }
    };
    for (const auto& pair : now) {
        leaveUntil(&pair);
        const bool isNew = old == before.size() || pair < before[old];
        if (isNew) Tell(pair, TouchPhase::Enter);
        if (!isNew) ++old;
        Tell(pair, TouchPhase::Stay);
    }
    leaveUntil(nullptr);
    _isInStep = false;
}

void Physics::MoveBodies()
{
    for (auto* body : _bodies) {
        if (std::exchange(body->_hasMoved, false)) continue;
        if (body->isKinematic) {
            body->velocity = {};
        } else {
            body->Fly();
            body->_hasMoved = false;
        }
    }
    for (auto* body : _bodies) {
        body->_way = body->_start ? body->Place().WorldPosition() - *body->_start : Vector3();
    }
}

// ---- Touches ----

// Along the course, so that only neighbours are compared.
std::vector<Physics::Pair> Physics::FindPairs() const
{
    struct Candidate {
        const Bounds* bounds;
        const Entry* entry;
        int layer;
    };
    std::vector<Candidate> all;
    for (int layer = 0; layer < 32; ++layer) {
        if (!_touches[layer]) continue;
        const auto& row = _rows[layer];
        for (std::size_t i = 0; i < row.entries.size(); ++i) {
            if (row.entries[i].who) all.push_back({&row.bounds[i], &row.entries[i], layer});
        }
    }
    std::ranges::sort(all, {}, [](const Candidate& one) { return one.bounds->low.z; });

    std::vector<Pair> pairs;
    for (std::size_t i = 0; i < all.size(); ++i) {
        const auto& a = all[i];
        for (std::size_t j = i + 1; j < all.size() && all[j].bounds->low.z <= a.bounds->high.z; ++j) {
            const auto& b = all[j];
            if (!(_touches[a.layer] & LayerBit(b.layer)) || !(a.entry->who->isTrigger || b.entry->who->isTrigger) ||
                !a.bounds->Meets(*b.bounds) || !Overlaps(a.entry->shape, b.entry->shape))
                continue;
            pairs.emplace_back(*a.entry->who, *b.entry->who);
        }
    }
    std::ranges::sort(pairs, std::less());
    return pairs;
}

Physics::Pair::Pair(Collider& one, Collider& other)
    : a(one.InstanceID() < other.InstanceID() ? &one : &other),
      b(one.InstanceID() < other.InstanceID() ? &other : &one),
      startOfA(a->_starts),
      startOfB(b->_starts),
      idOfA(a->InstanceID()),
      idOfB(b->InstanceID())
{
}

bool Physics::Pair::IsWhole() const
{
    return a && b && a->IsActiveAndEnabled() && b->IsActiveAndEnabled() && a->_starts == startOfA &&
           b->_starts == startOfB;
}

void Physics::Tell(const Pair&, TouchPhase) {}  // until objects have hooks for it

}
