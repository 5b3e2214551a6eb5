/*
 * Checks fading and blinking of an image's alpha over frames of 0.1 seconds.
 */
#include "game/data/helpers/fades.h"

#include <gtest/gtest.h>

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "game/data/helpers/object_blinker.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

// Members are built in the order they are declared, so stage has to come before entity, and entity
// before image.
struct FadingImage : testing::Test {
    void Pass(int tenths)
    {
        for (int i = 0; i < tenths; ++i) stage.Frame(0.1);
    }
    TestStage stage;
    Entity& entity = stage.World().NewEntity("cover");
    Ref<Image> image = entity.Add<Image>();
    int ended = 0;
};

}

TEST_F(FadingImage, EndsOnceAndStaysWhereASkipLeftIt)
{
    const auto count = [this](Unit) { ++ended; };
    SkipAlphaTo(*image, 0, 1, 0.5f).Subscribe(count).AddTo(stage);
    EXPECT_EQ(image->Alpha(), 0);
    Pass(7);
    EXPECT_EQ(image->Alpha(), 1);
    EXPECT_EQ(ended, 1);

    const auto skipped = SkipAlphaTo(*image, 1, 0, 0.5f).Subscribe(count);
    Pass(2);
    skipped.Dispose();
    // The fade was dropped after 0.2 of its 0.5 seconds, so in the seven frames that follow
    // nothing may move the alpha from 0.25 or count another end.
    Skip(*image, 0.25f);
    Pass(7);
    EXPECT_EQ(image->Alpha(), 0.25f);
    EXPECT_EQ(ended, 1);
}

TEST_F(FadingImage, BlinksOnlyWhileItIsSwitchedOn)
{
    const auto group = entity.Add<CanvasGroup>();
    entity.Add<ObjectBlinker>();
    float lowest = 1;
    for (int i = 0; i < 40; ++i) {
        stage.Frame(0.1);
        lowest = std::min(lowest, group->Alpha());
    }
    EXPECT_LT(lowest, 0.05f);
    // One more frame makes sure the alpha is below 1 before switching off has to restore it.
    Pass(1);
    EXPECT_LT(group->Alpha(), 1);
    entity.SetActive(false);
    EXPECT_EQ(group->Alpha(), 1);
}
