/*
 * Checks when the streams returned by playing an animation or a timeline yield, and what becomes
 * of them when the object is switched off or destroyed, or the listener leaves. Frames of 0.1
 * seconds drive the time, and ended counts on through a whole test, so each expectation builds on
 * the steps before it.
 */
#include "game/data/helpers/animations.h"

#include <gtest/gtest.h>

#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(PlayOneShot, YieldsWhereTheStateIsToEnd)
{
    TestStage stage({.content = "tests/animation/content"});
    const auto animator = stage.Clone<Animator>("window");
    int ended = 0;
    const auto count = [&](const EtcHelper::AnimatorRef&) { ++ended; };

    EtcHelper::PlayOneShot(animator, "Open", 0, true).Subscribe(count).AddTo(stage);
    for (int i = 0; i < 3; ++i) stage.Frame(0.1);
    EXPECT_EQ(ended, 0);
    for (int i = 0; i < 3; ++i) stage.Frame(0.1);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(animator->Self().IsActiveSelf());

    // The previous run left the object switched off, so playing has to switch it on again. From
    // 0.25 to 0.6 is 0.35 of the state, done within two frames.
    EtcHelper::PlayOneShotByNormalizedTime(animator, "Open", 0, 0.25f, 0.6f).Subscribe(count).AddTo(stage);
    EXPECT_TRUE(animator->Self().IsActiveSelf());
    for (int i = 0; i < 2; ++i) stage.Frame(0.1);
    EXPECT_EQ(ended, 2);
    EXPECT_TRUE(animator->IsIn("Open"));

    EtcHelper::PlayOneShot(animator, "Open").Subscribe(count).AddTo(stage);
    stage.Frame(0.1);
    animator->Self().SetActive(false);
    stage.Frame(0.1);
    EXPECT_EQ(ended, 3);
    EXPECT_FALSE(animator->Self().IsActiveSelf()) << "who switched it off wants it off";

    EtcHelper::PlayOneShot(animator, "Open").Subscribe(count).AddTo(stage);
    animator->Self().Destroy();
    for (int i = 0; i < 6; ++i) stage.Frame(0.1);
    EXPECT_EQ(ended, 3);  // nobody is left to tell of
}

TEST(PlayAsObservable, YieldsWhenTheTimelineStopsAndStopsItWhenNobodyWaits)
{
    TestStage stage(EngineSettings{.content = "tests/animation/content"});
    const auto timeline = stage.Clone<Timeline>("Staged");
    int ended = 0;
    auto waiting = EtcHelper::PlayAsObservable(timeline).Subscribe([&](Unit) {
        // Only the first end starts the timeline again, from inside the callback that reports it.
        if (++ended == 1) timeline->Play();
    });
    stage.Frame(0.1);
    timeline->Stop();
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(timeline->IsPlaying()) << "playing it anew is up to who heard that it stopped";

    waiting = EtcHelper::PlayAsObservable(timeline).Subscribe([&](Unit) { ++ended; });
    // Leaving early stops the timeline but yields nothing, so ended stays at 1.
    waiting.Dispose();
    EXPECT_FALSE(timeline->IsPlaying());
    EXPECT_EQ(ended, 1);
}
