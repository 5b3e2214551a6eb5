/*
 * Opens the sample scene of the growth board and turns its two dropdowns, one for what the player
 * owns and one for how far the board is released. After each choice it reads the made-up player
 * from gv, where the scene puts him.
 */
#include <gtest/gtest.h>

#include "engine/ui/dropdown.h"
#include "game/state/gv.h"
#include "tests/support/test_stage.h"
#include "tools/scenes/growth_board_debug.h"

using namespace Orvane;

TEST(GrowthBoardDebug, MakesUpAPlayerForAnyCharacter)
{
    TestStage stage;
    const auto scene = stage.Clone<GrowthBoardDebug>("Samples/GrowBoard");
    stage.hand.WaitFor("CGB100800123");
    const auto choose = [&](const char* dropdown, int option) {
        scene->Self().Find(dropdown)->Get<engine::Dropdown>()->SetValue(option);
        stage.Frame();
    };
    auto& user = gv::Instance().CurrentUser;

    // The order 2, 1, 0 matters: the full amounts are the measure for the halves, which are
    // rounded down, and mode 0 empties the materials but leaves the coins at the half from before.
    choose("UserItemModeDropdown", 2);
    const int coins = user.Status.G;
    const int bells = user.GetMaterial("ITM41008001")->Count;
    EXPECT_GT(coins, 1000);
    choose("UserItemModeDropdown", 1);
    EXPECT_EQ(user.Status.G, coins / 2);
    EXPECT_EQ(user.GetMaterial("ITM41008001")->Count, bells / 2);
    choose("UserItemModeDropdown", 0);
    EXPECT_EQ(user.Status.G, coins / 2);
    EXPECT_TRUE(user.Materials.empty());

    choose("UserDataModeDropdown", 1);
    EXPECT_TRUE(user.GrowthBoards.at(0).IsReleased("CGB100800123"));
    EXPECT_FALSE(user.GrowthBoards.at(0).IsReleased("CGB100800106"));
    choose("UserDataModeDropdown", 2);
    stage.hand.Expect("53", "ProgressText");
}
