/*
 * Runs whole engines inside the test process to show that neither a neighbour nor earlier frames
 * change what comes of them. Wanderers owns one engine, and its constructor and Places take an
 * Engine::Turn first, so that World::Current() means that engine. Its boxes let random steps and
 * touches feed into each other, so a number drawn out of turn ends in other places. The tests
 * after it count physics steps on a TestStage.
 */
#include <gtest/gtest.h>

#include "engine/core/random.h"
#include "tests/support/physics_stage.h"

using namespace engine;

namespace {

class Fickle final : public Component {
protected:
    void OnTriggerEnter(const Touch&) override
    {
        auto& body = *Get<Body>();
        body.useGravity = !body.useGravity;
    }
};

}

FIELDS(Fickle)

namespace {

// A world in which chance moves everything: boxes wander, touch and turn back. The same seed must give the same.
struct Wanderers {
    explicit Wanderers(std::uint64_t seed) : engine({.seed = seed})
    {
        const Engine::Turn turn(engine);
        World::Current().LoadScene("Wanderers", LoadMode::Single, [&] {
            for (int i = 0; i < 12; ++i) Add();
        });
        Physics::Instance().LetTouch(party, party);
    }
    void Add()
    {
        auto& entity = World::Current().NewEntity("one");
        entity.layer = party;
        entity.Add<BoxCollider>()->isTrigger = true;
        const auto body = entity.Add<Body>();
        entity.Add<Fickle>();
        entity.Add<StepProbe>()->act = [body] {
            const auto step = [] { return SharedRandom().Range(-0.3f, 0.3f); };
            const float x = step(), z = step();
            // The flag that Fickle flips on a touch decides the height here, so touches in another
            // order show in the places. x and z are drawn before this line because arguments of
            // one call may be evaluated in either order.
            body->MoveTo(body->Place().position + Vector3(x, body->useGravity ? 0.01f : 0, z));
        };
    }
    std::vector<Vector3> Places()
    {
        const Engine::Turn turn(engine);
        std::vector<Vector3> places;
        for (const auto& body : World::Current().FindAll<Body>()) places.push_back(body->Place().position);
        return places;
    }
    Engine engine;
};

}

TEST(Engines, SeveralInOneProcessDoNotDisturbEachOther)
{
    Wanderers alone(5);
    for (int i = 0; i < 300; ++i) alone.engine.Tick(1.0 / 60);
    const auto expected = alone.Places();

    Wanderers a(5), b(6);
    auto c = std::make_unique<Wanderers>(5);
    for (int i = 0; i < 300; ++i) {
        a.engine.Tick(1.0 / 60);
        b.engine.Tick(1.0 / 60);
        if (c) c->engine.Tick(1.0 / 60);
        // c goes after its 101st tick, while a and b still have 199 before them: the end of an
        // engine must not reach the others either.
        if (i == 100) c.reset();
    }
    EXPECT_EQ(a.Places(), expected);
    EXPECT_NE(b.Places(), expected);
}

TEST(Engines, ASceneTakesItsStepsInTheSameFramesWhateverCameBefore)
{
    for (const double before : {0.0, 0.013, 0.031}) {
        TestStage stage;
        stage.Frame(before);
        stage.World().LoadScene("Run", LoadMode::Single, [] {});
        std::string steps;
        EveryPhysicsStep().Subscribe([&](Unit) { steps += "s"; }).AddTo(stage.life);
        for (int i = 0; i < 6; ++i) {
            stage.Frame();
            steps += "|";
        }
        // The first frame after the load takes no step and the five that follow take one each,
        // however much time was spent before.
        EXPECT_EQ(steps, "|s|s|s|s|s|") << before;
    }
}

TEST(Engines, TheTimeScaleThinsOutTheStepsAndLeavesTheirLength)
{
    TestStage stage;
    std::vector<float> steps;
    EveryPhysicsStep().Subscribe([&](Unit) { steps.push_back(Time().delta); }).AddTo(stage.life);
    SetTimeScale(0.5f);
    stage.Frames(60);
    EXPECT_EQ(steps, std::vector<float>(25, physicsStep));
}
