#include <benchmark/benchmark.h>

#include "engine/physics/physics.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

constexpr int ground = 20, party = 21, enemy = 22, attack = 23;

// Runs over the ground: looks for it ahead, leaves it where it has sunk in, and goes there.
class Runner final : public Component {
public:
    Ref<Body> body;
    Ref<BoxCollider> box;
    Ref<Body> stage;

protected:
    void OnPhysicsStep() override
    {
        auto& physics = Physics::Instance();
        const Vector3 at = Place().WorldPosition(), start = at + Vector3(0, 0.01f, 0);
        Vector3 to = at + Vector3(0, -0.05f, 0);
        const Vector3 way = to - start;
        for (const auto& hit : physics.Cast(box->PoseAt(start), way.Normalized(), way.Length(), LayerBit(ground))) {
            if (const auto out = Penetration(box->PoseAt(to), hit.collider->Pose())) to += *out;
        }
        body->MoveTo(to);
    }
};

class Scroller final : public Component {
public:
    Ref<Body> body;

protected:
    void OnPhysicsStep() override
    {
        const float z = Place().position.z;
        body->MoveTo({0, 0, z < -50 ? 0 : z - 0.2f});
    }
};

}

FIELDS(Runner)
FIELDS(Scroller)

namespace {

struct Course {
    TestStage stage;
    Entity& root = stage.World().NewEntity("stage");
    Ref<Body> rootBody = root.Add<Body>();

    Course()
    {
        root.Add<Scroller>()->body = rootBody;
        for (int i = 0; i < 300; ++i) {
            if (i % 10 == 0) _block = &Make("block", {0, 0, static_cast<float>(i / 10) * 8 - 60}, ground, &root);
            auto& lane =
                Make("ground", {static_cast<float>(i % 5) * 1.5f - 3, -0.5f, static_cast<float>(i % 10 / 5) * 4},
                     ground, _block);
            lane.Add<BoxCollider>()->size = {1.5f, 1, 4};
        }
        for (int i = 0; i < 3; ++i) Run({static_cast<float>(i) * 1.5f - 1.5f, 0.1f, 0}, party, nullptr);
        for (int i = 0; i < 40; ++i) {
            Run({static_cast<float>(i % 4) * 1.5f - 1.5f, 0.1f, static_cast<float>(i)}, enemy, &root);
        }
        Physics::Instance().LetTouch(attack, enemy);
        Physics::Instance().LetTouch(party, enemy);
        stage.Frame(physicsStep);
    }
    Entity& Make(const char* name, Vector3 position, int layer, Entity* parent)
    {
        auto& entity = stage.World().NewEntity(name, parent);
        entity.place.position = position;
        entity.layer = layer;
        return entity;
    }
    void Run(Vector3 position, int layer, Entity* parent)
    {
        auto& entity = Make("runner", position, layer, parent);
        const auto runner = entity.Add<Runner>();
        runner->body = entity.Add<Body>();
        runner->box = entity.Add<BoxCollider>();
        runner->box->center = {0, 0.5f, 0};
        runner->box->isTrigger = true;
        runner->stage = rootBody;
        if (layer == party) Make("attack", {0, 0.5f, 1}, attack, &entity).Add<BoxCollider>()->isTrigger = true;
    }

private:
    Entity* _block = nullptr;
};

}

// Three parties, 40 enemies and 300 boxes of ground, all of which move.
static void PhysicsStep(benchmark::State& state)
{
    Course course;
    for (auto _ : state) course.stage.Frame(physicsStep);
}
BENCHMARK(PhysicsStep)->Unit(benchmark::kMicrosecond);
