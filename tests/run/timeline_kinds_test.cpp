/*
 * Drives single timeline clips and a marker by hand, without a timeline, and checks what they
 * change in the world and what is left of it afterwards.
 */
#include "game/run/timeline_kinds.h"

#include <gtest/gtest.h>

#include "engine/animation/particle_system.h"
#include "engine/object/template.h"
#include "engine/scenery/scenic.h"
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
    // The speed returns to 1 although the clip ends at a share of 0.7, before its full length.
    clip.OnEnd({.share = 0.7f});
    EXPECT_EQ(TimeScaler::InGameSpeed(), 1);
}

TEST(TimelineKinds, WhatIsPutSomewhereStaysOnlyIfItShould)
{
    TestStage stage;
    auto& one = stage.World().NewEntity("One");
    for (const auto afterwards : {PostPlaybackState::Revert, PostPlaybackState::Keep}) {
        {
            // The clip lives only in this block, since its end is what puts the entity back.
            // Revert is tried first: after Keep the entity would already stand at 3.
            TransformMoveToClip clip;
            clip.LocalPosition = {3, 0, 0};
            clip.PlaybackState = afterwards;
            clip.OnStart({.object = &one});
            EXPECT_EQ(one.place.position.x, 3);
        }
        EXPECT_EQ(one.place.position.x, afterwards == PostPlaybackState::Keep ? 3 : 0);
    }
}

TEST(TimelineKinds, WhatBlowsOverTheCourseIsHiddenWithItsParties)
{
    TestStage stage;
    auto& staging = stage.World().NewEntity("Staging");
    staging.Add<RunMarkerReceiver>();
    const auto& wind = Instantiate("Run/Attacks/NorthWind", &staging);
    stage.Frame();
    const auto snow = wind.GetInChildren<ParticleSystem>();
    VisibilityMarker marker;
    // Hidden first, so that the second turn shows that the snow also comes back.
    for (const bool isVisible : {false, true}) {
        marker.IsVisible = isVisible;
        staging.Get<RunMarkerReceiver>()->OnNotify(marker);
        EXPECT_EQ(snow->IsPlaying(), isVisible);
        EXPECT_EQ(snow->Get<Scenic>()->IsEnabled(), isVisible);
    }
}
