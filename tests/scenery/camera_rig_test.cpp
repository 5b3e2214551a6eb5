/*
 * Checks which camera the brain shows and what eye it computes from it. Cameras are entities in a
 * test world; the brain sits on the main camera, and a change to a priority, target, weight or
 * active state shows in Now() after the next frame. The tests therefore change something, run
 * frames and then read the brain.
 */
#include "engine/scenery/camera_rig.h"

#include <gtest/gtest.h>

#include "engine/scenery/impulse.h"
#include "engine/ui/camera.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

struct CameraRig : testing::Test {
    // Comes first because the members below are created in its world as they are initialised, in
    // the order of declaration.
    TestStage stage;
    Entity& main = stage.World().NewEntity("MainCamera");
    Ref<CameraBrain> brain = main.Add<CameraBrain>();
    Ref<VirtualCamera> run = Make("run");

    Ref<VirtualCamera> Make(const char* name, int priority = 10)
    {
        const auto camera = stage.World().NewEntity(name).Add<VirtualCamera>();
        camera->Priority = priority;
        return camera;
    }
    void Run(int frames)
    {
        for (int i = 0; i < frames; ++i) stage.Frame(0.1);
    }
};

}

TEST_F(CameraRig, TheMostImportantCameraShowsAfterABlend)
{
    run->Eye.scale = 80;
    Run(1);
    EXPECT_EQ(brain->Active(), run);
    EXPECT_EQ(brain->Now().scale, 80);  // the first is there at once

    const auto rush = Make("rush", 100);
    rush->Eye.scale = 180;
    brain->DefaultStyle = BlendStyle::Linear;
    brain->DefaultTime = 1;
    // Half of the one-second blend: 80 + (180 - 80) * 0.5 = 130.
    Run(5);
    EXPECT_EQ(brain->Active(), rush);
    EXPECT_NEAR(brain->Now().scale, 130, 0.1f);
    rush->Priority = 5;  // back before it has arrived: it turns where it is
    Run(1);
    EXPECT_LT(brain->Now().scale, 130);
    EXPECT_GT(brain->Now().scale, 115);
    Run(10);
    EXPECT_EQ(brain->Now().scale, 80);
    EXPECT_FALSE(brain->IsBlending());

    brain->DefaultStyle = BlendStyle::Cut;
    rush->Self().SetActive(false);
    rush->Priority = run->Priority;
    rush->Self().SetActive(true);  // among equals the last one switched on
    Run(1);
    EXPECT_EQ(brain->Now().scale, 180);
}

TEST_F(CameraRig, FollowsAPartOfTheWayAndBringsWhatItLooksAtToTheMiddle)
{
    auto& hero = stage.World().NewEntity("hero");
    hero.place.position = {2, 5, 2};
    run->Follow = &hero;
    // The eye goes 0.3 of the way across, 0.4 of the way forward, and 0.3 of the height above this
    // ground: 4 + 0.3 * (5 - 4) = 4.3.
    brain->GroundHeight = 4;
    Run(1);
    EXPECT_NEAR(brain->Now().at.x, 0.6f, 0.001f);
    EXPECT_NEAR(brain->Now().at.y, 4.3f, 0.001f);
    EXPECT_NEAR(brain->Now().at.z, 0.8f, 0.001f);

    auto& boss = stage.World().NewEntity("boss");
    boss.place.position = {1, 5, 12};
    run->LookAt = &boss;
    Run(1);
    const Vector2 shown = View(brain->Now(), {}, 375)(boss.place.position).at;
    EXPECT_NEAR(shown.x, 375, 0.1f);
    EXPECT_NEAR(shown.y, 560, 0.1f);
    const Vector3 onScreen = brain->ToScreen(boss.place.position);  // where a sign for it belongs
    EXPECT_NEAR(onScreen.x, 375, 0.1f);
    // ToScreen counts y from the other edge of a height of 1334, so 560 becomes 774.
    EXPECT_NEAR(onScreen.y, 1334 - 560, 0.1f);
    boss.DestroyNow();
    hero.DestroyNow();
    Run(1);  // and it needs neither
}

TEST_F(CameraRig, MixesTheCamerasBelowByTheirWeights)
{
    auto& mixer = stage.World().NewEntity("mixed");
    const auto mixed = mixer.Add<MixingCamera>();
    mixed->Priority = 20;
    float scale = 100;
    for (const char* name : {"a", "b"}) {
        const auto child = stage.World().NewEntity(name, &mixer).Add<VirtualCamera>();
        // The exchange hands 100 to a and leaves 200 for b.
        child->Eye.scale = std::exchange(scale, 200.0f);
        child->Priority = 1000;  // speaks only through the mixer
    }
    brain->DefaultStyle = BlendStyle::Cut;
    Run(1);
    EXPECT_EQ(brain->Active(), mixed);
    // Before weights are set the first child counts alone; with 0.25 and 0.75 the mix is 25 + 150
    // = 175.
    EXPECT_EQ(brain->Now().scale, 100);
    mixed->SetWeight(0, 0.25f);
    mixed->SetWeight(1, 0.75f);
    Run(1);
    EXPECT_NEAR(brain->Now().scale, 175, 0.01f);
}

TEST_F(CameraRig, ImpulsesShakeWhoeverListensAndEnd)
{
    const auto source = stage.World().NewEntity("source").Add<ImpulseSource>();
    const auto listener = main.Add<ImpulseListener>();
    source->Sustain = 0.3f;
    source->Decay = 0.2f;
    const auto shake = [&] {
        source->Fire({1, 0, 0});
        float most = 0;
        // 30 frames of 1/60 second cover 0.5 seconds, exactly Sustain plus Decay, so the frame
        // after them must find the eye at rest.
        for (int i = 0; i < 30; ++i) {
            stage.Frame(1.0 / 60);
            most = std::max(most, std::abs(brain->Now().at.x));
        }
        return most;
    };
    EXPECT_GT(shake(), 0.7f);
    Run(1);
    EXPECT_EQ(brain->Now().at.x, 0);
    listener->Gain = 0;
    EXPECT_EQ(shake(), 0);
}
