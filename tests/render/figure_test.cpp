/*
 * Checks where a figure's joints are placed at a moment of a motion, and that the figures in the
 * content can be drawn. The placing tests share a sheet of two joints built in code and look at
 * the hand, index 0, whose origin and axes show what its parent did to it. The last two tests load
 * figures by name and read the log, where trouble would leave a line.
 */
#include "engine/render/figure.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/files.h"
#include "engine/render/figure_sheet.h"
#include "tests/support/log_lines.h"

using namespace engine;

namespace {

FigureSheet Pendulum(bool loops)
{
    FigureSheet sheet;
    // The hand is listed before its parent, so placing can't lean on the order of the list. At
    // rest it lies at (5, 0) + (0, 10) = (5, 10).
    sheet.shape.joints = {{.name = "hand", .parent = "arm", .y = 10}, {.name = "arm", .x = 5}};
    sheet.shape.motions["swing"] = {.length = 2, .loops = loops, .joints = {{"arm", {.turn = {{0, 0}, {1, 90}}}}}};
    return sheet;
}

}

TEST(Figure, JointsFollowTheirParentsThroughTheMotion)
{
    const auto hand = [](bool loops, float seconds) {
        return PlaceJoints(Pendulum(loops), "swing", seconds)[0].origin;
    };
    // The arm turns from 0 to 90 degrees in the first second and takes (0, 10) to (-10, 0), so x
    // is 5 - 10 = -5. In a loop of 2, second 3 is second 1 again.
    EXPECT_EQ(hand(true, 0), Vector2(5, 10));
    EXPECT_NEAR(hand(true, 1).x, -5, 1e-4);  // a clockwise turn takes what hangs down to the left
    EXPECT_NEAR(hand(true, 3).x, -5, 1e-4);
    EXPECT_NEAR(hand(true, 1.5f).x, hand(true, 0.5f).x, 1e-4);  // glides back to where it began
    EXPECT_NEAR(hand(false, 9).x, -5, 1e-4);                    // or rests at its end
}

TEST(Figure, AChangedFaceIsThereInItsOwnMotionsAlone)
{
    auto sheet = Pendulum(true);
    sheet.shape.joints[0].only = {"swing"};
    sheet.shape.motions["idle"] = {};
    // A joint that isn't shown keeps its index but shrinks to nothing, so its right axis has
    // length 0.
    const auto size = [&](const char* motion) { return PlaceJoints(sheet, motion, 0)[0].right.x; };
    EXPECT_EQ(size("swing"), 1);
    EXPECT_EQ(size("idle"), 0);
}

TEST(Figure, WhatSitsLooseIsMovedBesidesItsMotion)
{
    const auto sheet = Pendulum(true);
    const auto& joint = sheet.shape.joints[0].name;
    const auto still = PlaceJoints(sheet, "swing", 0)[0].origin;
    EXPECT_EQ(PlaceJoints(sheet, "swing", 0, {.joint = joint, .x = 3, .y = 4})[0].origin, still + Vector2(3, 4));
    EXPECT_EQ(PlaceJoints(sheet, "swing", 0, {.joint = "another", .x = 3})[0].origin, still);
}

// A lamp on a rod, on whichever side he holds it.
TEST(Figure, WhatHangsStaysUprightWhenItsParentTurnsOver)
{
    auto sheet = Pendulum(true);
    sheet.shape.joints[0].x = 10;
    sheet.shape.joints[0].hangs = true;
    // Mirroring the arm takes the hand's (10, 10) to (-10, 10), and 5 - 10 = -5. The place follows
    // the parent, the axes don't.
    const auto over = PlaceJoints(sheet, "swing", 0, {.joint = "arm", .wide = -1})[0];
    EXPECT_EQ(over.origin, Vector2(-5, 10));
    EXPECT_EQ(over.right, Vector2(1, 0));
    const auto turned = PlaceJoints(sheet, "swing", 1)[0];
    EXPECT_NEAR(turned.right.x, 1, 1e-4);
    EXPECT_NEAR(turned.down.y, 1, 1e-4);
}

TEST(Figure, EveryOneInTheContentIsWhole)
{
    const LogLines log;
    for (const std::string& path : ListFiles("content/figures")) {
        const std::string name = std::filesystem::path(path).stem();
        const FigurePose pose(name, "idle", 0);
        for (const FigureJoint& joint : pose.Sheet().shape.joints) DraftPart(pose.Sheet(), joint, 20).Draw();
        for (const char* motion : {"idle", "run", "jump", "win", "damage"}) {
            EXPECT_TRUE(FigurePose::Has(name, motion)) << name << " " << motion;
        }
    }
    EXPECT_EQ(log.Text(), "");
}

TEST(Figure, APlainOneStandsInForOneThatIsMissing)
{
    static std::string nobody = "nobody";
    // A longer name makes the figure missing again; one loaded before would log nothing.
    nobody += "else";  // figures stay loaded, and the test may run again
    const LogLines log;
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(FigurePose(nobody, "idle", 0).Sheet().shape.joints.empty());
    EXPECT_EQ(log.lines.size(), 1);
}
