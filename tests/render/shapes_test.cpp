/*
 * Checks that WithUsed puts the drawing named by a use element in its place, under its transform,
 * and that DrawShapes paints it.
 */
#include "engine/render/shapes.h"

#include <gtest/gtest.h>

#include "engine/render/bitmap.h"

using namespace engine;

TEST(Shapes, ADrawingShowsAFigureOnItsFeet)
{
    const std::string svg =
        WithUsed(R"(<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200" viewBox="0 0 200 200">)"
                 R"svg(<use href="figures/puff" transform="translate(100 150)"/></svg>)svg");
    // The feet are at y = 150, so row 120 lies above them and row 170 below.
    const Bitmap drawn = DrawShapes(svg, 200, 200);
    EXPECT_NE(drawn.Row(120)[100], 0u) << "its body";
    EXPECT_EQ(drawn.Row(170)[100], 0u) << "nothing below its feet";
}

TEST(Shapes, WhatIsMissingLeavesAGap)
{
    EXPECT_EQ(WithUsed("<svg><use href=\"pictures/no/such.svg\"/><path/></svg>"),
              "<svg><g transform=\"\"></g><path/></svg>");
}
