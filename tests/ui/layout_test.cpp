#include <gtest/gtest.h>

#include "engine/ui/display.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/rectangle.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

struct Layouts : testing::Test {
    TestStage stage{EngineSettings{.content = "tests/ui/content"}};
    Entity& board = Instantiate("Board");
    Layouts() { stage.Frame(); }

    Rectangle& Of(const char* name) { return *board.Find(name)->Get<Rectangle>(); }
    Rect On(const char* name) { return Of(name).ScreenArea(); }  // from the lower left corner
};

}

TEST_F(Layouts, PutThingsWhereTheyAreDocked)
{
    struct {
        const char* name;
        Rect area;
    } const cases[] = {{"Top", {10, 1214, 710, 100}},
                       {"Corner", {682, 13, 60, 40}},
                       {"Middle", {275, 617, 200, 100}},
                       {"Inner", {295, 627, 160, 80}},
                       // A column: its own height, or a share of what is left.
                       {"One", {10, 330, 280, 50}},
                       {"Two", {10, 250, 100, 70}},
                       {"Rest", {10, 20, 280, 220}},
                       {"Left", {10, 20, 69, 220}},
                       {"Right", {83, 20, 207, 220}},
                       {"Cells", {0, 944, 330, 90}},
                       {"D", {0, 944, 100, 40}}};
    for (const auto& [name, area] : cases) EXPECT_EQ(On(name), area) << name;
}

TEST_F(Layouts, FollowTheScreen)
{
    Display::Current().SetDevice({1500, 3000}, {0, 0, 1500, 3000});  // twice as fine, and longer
    stage.Frame();
    EXPECT_EQ(On("Top"), (Rect{20, 2760, 1420, 200}));
    EXPECT_EQ(On("Middle"), (Rect{550, 1400, 400, 200}));
    EXPECT_TRUE(Of("Middle").Contains({551, 1401}));
    EXPECT_FALSE(Of("Middle").Contains({549, 1401}));
}

TEST_F(Layouts, CloseTheGapOfWhatGoesInTheSameFrame)
{
    board.Find("One")->Destroy();
    stage.Frame();
    EXPECT_EQ(On("Two").YMax(), 380);
    board.Find("Hidden")->SetActive(true);
    board.Find("Two")->SetSiblingIndex(0);
    stage.Frame();
    EXPECT_EQ(On("Two").YMax(), 380);
    EXPECT_EQ(On("Hidden").YMax(), 300);

    // Forced, the sizes are there at once.
    Of("Two").SetHeight(100);
    RebuildLayout(Of("List"));
    EXPECT_EQ(On("Hidden").YMax(), 270);
}

TEST_F(Layouts, GiveATextTheHeightThatItNeeds)
{
    const float before = On("Note").height;
    EXPECT_GT(before, 3 * 28);  // it doesn't fit on two lines
    EXPECT_EQ(On("Note").YMax(), 1334);
    board.Find("Note")->Get<Label>()->SetText("短い");
    stage.Frame();
    EXPECT_LT(On("Note").height, before / 2);
    EXPECT_EQ(On("Note").YMax(), 1334);
}

// Whoever moves an object by its local position moves the anchored one, and both survive a change of the screen.
TEST_F(Layouts, KeepWhatOthersMoved)
{
    auto& corner = Of("Corner");
    const auto before = corner.AnchoredPosition();
    corner.Place().position.x -= 100;
    EXPECT_EQ(corner.AnchoredPosition(), before - Vector2(100, 0));
    Display::Current().SetDevice({750, 1400}, {0, 0, 750, 1400});
    stage.Frame();
    EXPECT_EQ(On("Corner"), (Rect{582, 13, 60, 40}));

    corner.SetShift({0, 50});  // a motion, on top of the place
    EXPECT_EQ(On("Corner").y, 63);
    corner.SetAnchoredPosition(before);
    corner.SetShift({});
    EXPECT_EQ(On("Corner"), (Rect{682, 13, 60, 40}));

    // In another parent without keeping its place on the screen, the same anchored position counts from there.
    corner.Self().SetParent(board.Find("Middle").Get(), false);
    stage.Frame();
    EXPECT_EQ(On("Corner"), (Rect{407, 663, 60, 40}));
}
