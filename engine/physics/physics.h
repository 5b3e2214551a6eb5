#pragma once

#include <tuple>
#include <vector>

#include "engine/physics/body.h"
#include "engine/physics/layers.h"

// Finds colliders and tells of their touches. Nothing pushes anything: code moves bodies and asks what is in the way.
//
//     const auto ground = physics.Cast(box->PoseAt(start), -Vector3::Up, 20, LayerBit(Layer::Ground));
//     if (!ground.empty()) height = start.y - ground.front().distance;
//
// A step: colliders are looked up, components move, bodies fly, touches are told.
namespace engine {

enum class Triggers : std::uint8_t { Found, Ignored };

class Physics {
public:
    static Physics& Instance();  // of the current engine

    Vector3 gravity{0, -9.81f, 0};

    struct Hit {
        Ref<Collider> collider;
        Vector3 point;       // where it is hit
        Vector3 normal;      // of its side; zero, as the distance, if the two overlap from the start
        float distance = 0;  // that the shape moved
    };

    // What a shape meets on its way, the nearest first. It looks a hundredth further than it is told, so that what
    // stands a hundredth above the ground still finds it. With a negative length it finds nothing.
    std::vector<Hit> Cast(const Shape& shape, const Vector3& direction, float length, std::uint32_t layers,
                          Triggers triggers = Triggers::Found);
    std::vector<Ref<Collider>> Overlap(const Shape& shape, std::uint32_t layers, Triggers triggers = Triggers::Found);

    // Colliders of the two layers tell of touches. What the game's layers say holds from the start.
    void LetTouch(int layer, int other) { _touches[layer] |= LayerBit(other), _touches[other] |= LayerBit(layer); }

    // ---- The loop's calls ----

    Physics();
    void BeginStep();
    void EndStep();

private:
    friend class Body;
    friend class Collider;

    struct Bounds {
        Vector3 low, high;
        bool Meets(const Bounds& other) const
        {
            return low.z <= other.high.z && high.z >= other.low.z && low.x <= other.high.x && high.x >= other.low.x &&
                   low.y <= other.high.y && high.y >= other.low.y;
        }
    };
    struct Entry {
        Shape shape;
        Collider* who;
    };
    struct Row {  // of one layer
        std::vector<Bounds> bounds;
        std::vector<Entry> entries;
    };
    struct Pair {  // the older one first
        Pair(Collider& one, Collider& other);
        bool IsWhole() const;  // neither has been switched off since
        auto Key() const { return std::tie(idOfA, idOfB, startOfA, startOfB); }
        bool operator<(const Pair& other) const { return Key() < other.Key(); }

        Ref<Collider> a, b;
        std::uint32_t startOfA, startOfB;
        std::int32_t idOfA, idOfB;
    };
    void Enter(Collider& collider);
    void Leave(Collider& collider);
    void Enter(Body& body);
    void Leave(Body& body);

    void LookUp();  // all colliders anew
    void Follow();  // those that have moved since
    void Put(Collider& collider);
    void Refit(Collider& collider);
    void Refit(Body& body);
    void Shift(Body& body, const Vector3& way);
    static Bounds Around(const Shape& shape);
    template<class F> void ForEach(const Bounds& bounds, std::uint32_t layers, Triggers triggers, F call) const;

    void MoveBodies();
    std::vector<Pair> FindPairs() const;
    static void Tell(const Pair& pair, TouchPhase phase);

    bool _isInStep = false;             // else everything may have moved
    bool _isStale = false;              // the tree has changed within a step
    std::vector<Collider*> _colliders;  // that are switched on, in the order in which they were
    std::vector<Body*> _bodies;
    std::vector<Collider*> _fresh;  // switched on in this step, perhaps before they were put in place
    Row _rows[32];
    std::uint32_t _touches[32] = {};
    std::vector<Pair> _pairs;  // that touched in the last step
    std::vector<Hit> _hits;
};

}
