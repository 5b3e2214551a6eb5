/*
 * These tests let time pass in large steps and check where the moving parts of a backdrop end up:
 * tiles that follow each other, a picture that scrolls inside its frame, and a sign that turns.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "game/ui/backdrop_motions.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(Backdrop, TilesMoveOnWithoutGaps)
{
    TestStage stage;
    const auto clouds = stage.Clone<CommonBg>("Templates/UI/Backdrop");
    stage.Frame();
    const auto& tiles = clouds->Self().Find("Children")->Children();
    const float end = clouds->Get<Rectangle>()->Width() - 400;
    for (int i = 0; i < 20; ++i) {
        // Such a long frame carries tiles far past the edge, so whatever they overshoot has to be
        // kept when they wrap, or gaps would open.
        stage.Frame(9.7);
        std::vector<float> places;
        for (const auto* tile : tiles) places.push_back(tile->place.position.x);
        // Wrapping changes which tile comes first, so neighbours are found by position.
        std::ranges::sort(places);
        EXPECT_LT(places.back(), end);
        for (std::size_t next = 1; next < places.size(); ++next) {
            EXPECT_NEAR(places[next] - places[next - 1], 400, 0.01);
        }
    }
}

TEST(Backdrop, PicturesScrollAndAreLeftWhereTheyBegan)
{
    TestStage stage;
    const auto pattern = stage.Clone<MascotScroller>("Templates/UI/Backdrop");
    const auto image = pattern->Get<Image>();
    stage.Frame(5);
    EXPECT_FLOAT_EQ(image->Part().x, -0.1f);
    EXPECT_FLOAT_EQ(image->Part().width, 2.5f);
    pattern->Self().SetActive(false);
    stage.Frame(5);
    // Switched off, the picture neither scrolls on nor jumps back: another 5 s leave it at -0.1.
    EXPECT_FLOAT_EQ(image->Part().x, -0.1f);
}

TEST(Backdrop, WhatRotatesTurnsAboutTheUprightAxis)
{
    TestStage stage;
    auto& sign = stage.World().NewEntity("sign");
    sign.Add<Rotate>();
    stage.Frame(0.5);
    stage.Frame(0.5);
    // Two frames of half a second add up to 100 degrees about y.
    EXPECT_NEAR(sign.place.WorldRotation().EulerAngles().y, 100, 0.1);
}
