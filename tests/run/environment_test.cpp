/*
 * Checks that an applier gives the sky, the sunlight and the bend of the world a normal look and
 * then a stormy sky, and that Dispose brings back what the scene had.
 */
#include <gtest/gtest.h>

#include "engine/app/content.h"
#include "game/run/stage_environment_settings.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
using namespace engine;

TEST(EnvironmentApplier, GivesTheSceneALookAndItsOwnBack)
{
    TestStage stage;
    auto& entity = stage.World().NewEntity("light");
    const auto sun = entity.Add<DirectionalLight>();
    const auto bend = entity.Add<WorldBendController>();
    // These values differ from the prairie's, and they have to be in place before the applier
    // replaces them.
    Environment::Current().Sky = "before";
    sun->Color = {1, 0, 0, 1};
    bend->VerticalSize = 7;
    const auto& settings = Settings<StageEnvironmentSettings>("environment_prairie.asset");

    StageEnvironmentSettings::EnvironmentApplier applier(settings, sun, bend);
    applier.ChangeNormalEnvironment();
    EXPECT_EQ(Environment::Current().Sky, "prairie");
    EXPECT_EQ(sun->Color, Color::White);
    EXPECT_FLOAT_EQ(bend->VerticalSize, -1.5f);
    applier.ChangeBossEnvironment();
    EXPECT_EQ(Environment::Current().Sky, "prairie_storm");
    applier.Dispose();
    EXPECT_EQ(Environment::Current().Sky, "before");
    EXPECT_EQ(sun->Color, Color(1, 0, 0, 1));
    EXPECT_EQ(bend->VerticalSize, 7);
}
