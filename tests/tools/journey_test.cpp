#include "tools/journey/journey.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/ui/button.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_stage.h"

using namespace engine;

TEST(Journey, GoesThroughTheScreenOfAllWidgets)
{
    const TemporaryFolder shots;
    TestStage stage;
    LoadSceneFile("Samples/Widgets");
    EXPECT_TRUE(tools::Journey("tests/journeys/widgets.json", shots.path).Play(stage.hand));
    EXPECT_GT(std::filesystem::file_size(shots.path + "/widgets-dialog.png"), 10000u);
}

TEST(Journey, SaysWhatWasInTheWay)
{
    TestStage stage;
    LoadSceneFile("Samples/Widgets");
    const auto failure = [&](const char* name) {
        try {
            stage.hand.Tap(name, 0.5);
            return std::string();
        } catch (const std::exception& error) {
            return std::string(error.what());
        }
    };
    EXPECT_EQ(failure("InviteButton"), "");
    EXPECT_EQ(failure("BackButton"), "can't touch \"BackButton\": it is covered by WidgetSample/InviteDialog/Blind");
    EXPECT_EQ(failure("FriendRow/SendButton"),
              "can't touch \"FriendRow/SendButton\": it is covered by "
              "WidgetSample/InviteDialog/Blind");
    EXPECT_EQ(failure("NoButton"), "");
    EXPECT_EQ(failure("NoButton"), "can't touch \"NoButton\": there is no such active object");
    stage.World().FindByName("BackButton")->Get<Button>()->SetInteractable(false);
    EXPECT_EQ(failure("BackButton"), "can't touch \"BackButton\": it is not interactable");
    EXPECT_EQ(failure("FriendRow/SendButton"), "");  // of all that are called so, one that can be touched
    EXPECT_EQ(failure("FriendRow/SendButton"), "");
}
