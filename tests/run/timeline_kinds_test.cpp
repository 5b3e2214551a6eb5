#include "game/run/timeline_kinds.h"

#include <gtest/gtest.h>

#include "game/run/time_scaler.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(TimelineKinds, ASlowedTimeRunsAgainWhenItsClipIsOver)
{
    TestStage stage;
    TimeScaleClip clip;
    clip.End = 0.2f;
    clip.OnFrame({.share = 0.5f});
    EXPECT_NEAR(TimeScaler::InGameSpeed(), 0.6f, 1e-5);
    clip.OnEnd({.share = 0.7f});
    EXPECT_EQ(TimeScaler::InGameSpeed(), 1);
}

TEST(TimelineKinds, WhatIsPutSomewhereStaysOnlyIfItShould)
{
    TestStage stage;
    auto& one = stage.World().NewEntity("One");
    for (const auto afterwards : {PostPlaybackState::Revert, PostPlaybackState::Keep}) {
        {
            TransformMoveToClip clip;
            clip.LocalPosition = {3, 0, 0};
            clip.PlaybackState = afterwards;
            clip.OnStart({.object = &one});
            EXPECT_EQ(one.place.position.x, 3);
        }
        EXPECT_EQ(one.place.position.x, afterwards == PostPlaybackState::Keep ? 3 : 0);
    }
}
