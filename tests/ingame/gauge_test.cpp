/*
 * Feeds a gauge from two properties and checks that its value glides to the new share, that the
 * lost part follows later, and that a disposed binding moves nothing.
 */
#include "game/ingame/gauge.h"

#include <gtest/gtest.h>

#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(Gauge, MovesToItsValueAndLetsWhatWasLostLinger)
{
    TestStage stage;
    auto& gauge = *stage.World().NewEntity("gauge").Add<Gauge>();
    Property<int> life{100}, most{100};
    auto binding = gauge.Initialize(life, most, 1, 1);
    stage.Pass(0.5s);
    EXPECT_EQ(gauge.Value(), 1);

    life.Set(50);
    stage.Pass(0.25s);
    // Halfway from 1 to 0.5 after a quarter of a second, so the glide takes about half a second.
    EXPECT_NEAR(gauge.Value(), 0.75, 0.03);
    EXPECT_EQ(gauge.LostValue(), 1);
    stage.Pass(0.3s);
    EXPECT_EQ(gauge.Value(), 0.5f);
    stage.Pass(0.25s);
    EXPECT_NEAR(gauge.LostValue(), 0.75, 0.05);
    stage.Pass(0.3s);
    EXPECT_EQ(gauge.LostValue(), 0.5f);

    life.Set(300);  // it never shows more than all
    stage.Pass(1s);
    EXPECT_EQ(gauge.Value(), 1);
    binding.Dispose();
    life.Set(0);
    stage.Pass(1s);
    EXPECT_EQ(gauge.Value(), 1);
}
