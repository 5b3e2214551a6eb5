/*
 * Checks that the game's clock runs with the service's time and that the background state is told
 * once for each change.
 */
#include <gtest/gtest.h>

#include "framework/clock/backend_chrono.h"
#include "game/data/helpers/background_observer.h"
#include "game/data/helpers/orvane_date_time.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(OrvaneDateTime, FollowsTheServiceAndShowsJapansTime)
{
    TestStage stage;
    EXPECT_EQ(OrvaneDateTime::Now().Year(), 1);

    BackendChrono::Reset(DateTime(2024, 1, 1, 15, 30, 0, DateTimeKind::Utc));
    // Nine hours ahead of 15:30 UTC is 00:30 on the next day, though the text still ends in Z.
    EXPECT_EQ(OrvaneDateTime::Now().ToIso(), "2024-01-02T00:30:00Z");
    stage.Frame(90);
    EXPECT_EQ(OrvaneDateTime::Now().ToIso(), "2024-01-02T00:31:30Z");
}

TEST(BackgroundObserver, TellsEachChangeOnce)
{
    TestStage stage;
    std::vector<bool> told;
    BackgroundObserver::Instance().IsBackGround().Subscribe([&](bool is) { told.push_back(is); }).AddTo(stage);

    auto& engine = stage.Engine();
    engine.focusChanged.OnNext(false);
    engine.pauseChanged.OnNext(true);
    // Focus is back but the pause still holds, so nothing new is told until that ends too.
    engine.focusChanged.OnNext(true);
    EXPECT_EQ(told, std::vector({false, true}));
    engine.pauseChanged.OnNext(false);
    EXPECT_EQ(told, std::vector({false, true, false}));
}
