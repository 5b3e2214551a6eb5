/*
 * Plays journeys, lists of steps in JSON, on the sample screen of widgets, and checks both that
 * good ones pass and how bad ones fail. The steps reach the screen through the stage's hand, whose
 * own messages are tested last. Most files are written into a temporary folder right before they
 * are read, so each test shows its steps itself.
 */
#include "tools/journey/journey.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/files.h"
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
    // Besides passing, the journey must have left its picture; the size tells a drawn screen from
    // an empty file.
    EXPECT_GT(std::filesystem::file_size(shots.path + "/widgets-dialog.png"), 10000u);
}

TEST(Journey, FailsWithAStepThatItCantUnderstandOrPass)
{
    // Each step is paired with the end of the message it must cause. The first ones are wrong in
    // themselves; those with "Nobody" or "OptionTab" and 0.1 seconds are well formed but can't
    // come true, and the short time keeps the test quick.
    const struct {
        const char* step;
        const char* says;
    } steps[] = {
        {R"({"tpa": "OptionTab", "seconds": 1})", R"("seconds" doesn't go with "tpa")"},
        {R"({"tap": "OptionTab", "wait": "OptionPage"})", R"("wait" doesn't go with "tap")"},
        {R"({"push": "OptionTab"})", "no known verb"},
        {R"({"tap": 3})", R"("tap" must be a text)"},
        {R"({"expect": "5"})", R"("in" must be a text)"},
        {R"({"wait": "Nobody", "seconds": "long"})", R"("seconds" must be a number)"},
        {R"({"wait": "Nobody", "seconds": 0.1})", R"(there is no active object "Nobody")"},
        {R"({"gone": "OptionTab", "seconds": 0.1})", R"("OptionTab" is still there)"},
        {R"({"tap": "OptionTab", "until": "Nobody", "seconds": 0.1})", R"("OptionTab" doesn't lead to "Nobody")"},
        {R"({"expect": "5", "in": "Nobody", "seconds": 0.1})", R"("Nobody" isn't there)"},
        {R"({"expect": "5", "in": "Title", "seconds": 0.1})", R"("Title" says "ともだち")"},
        {R"({"swipe": "north"})", R"(no direction: "north")"},
        {R"({"key": "home"})", R"(no key: "home")"},
    };
    const TemporaryFolder folder;
    TestStage stage;
    LoadSceneFile("Samples/Widgets");
    const auto play = [&](const std::string& text) {
        WriteFile(folder.path + "/steps.json", text);
        tools::Journey journey(folder.path + "/steps.json", folder.path);
        // Begins after the file has been read. The three broken files at the end must throw before
        // this, in the constructor: an exception out of Play would leave the capture on, and
        // GoogleTest allows just one at a time.
        testing::internal::CaptureStdout();
        const bool passed = journey.Play(stage.hand);
        const auto said = testing::internal::GetCapturedStdout();
        EXPECT_FALSE(passed) << text;
        return said;
    };
    for (const auto& [step, says] : steps) {
        // An idle step goes first and passes, so the bad one is step 2 and the sum is "1 passed, 1
        // failed".
        const auto said = play("[{\"seconds\": 0}, " + std::string(step) + "]");
        EXPECT_TRUE(said.starts_with("step 2 ")) << said;
        EXPECT_TRUE(said.ends_with(std::string(says) + "\n1 passed, 1 failed\n")) << said;
    }
    EXPECT_THROW(play("{}"), FormatException);
    // The file names itself as its beginning; this must be refused when reading, or it would never
    // end.
    EXPECT_THROW(play(R"([{"journey": "steps.json"}])"), FormatException);
    EXPECT_THROW(play(R"([{"journey": "steps.json", "times": 0}])"), ArgumentException);
}

// "search.json" is named without a folder and found beside the file that names it. Its step has to
// run first: the name is expected in the list that the search leaves.
TEST(Journey, BeginsWithAnother)
{
    const TemporaryFolder folder;
    WriteFile(folder.path + "/search.json", R"([{"type": "ミオ", "in": "SearchField"}])");
    WriteFile(folder.path + "/found.json",
              R"([{"journey": "search.json"}, {"expect": "ミオ", "in": "Rows/FriendName"}])");
    TestStage stage;
    LoadSceneFile("Samples/Widgets");
    EXPECT_TRUE(tools::Journey(folder.path + "/found.json", folder.path).Play(stage.hand));
}

TEST(Journey, SaysWhatWasInTheWay)
{
    TestStage stage;
    LoadSceneFile("Samples/Widgets");
    // Gives the message of a failed tap, or an empty text if the tap went through, so that the
    // lines below can tell both in one form.
    const auto failure = [&](const char* name) {
        try {
            stage.hand.Tap(name, 0.5);
            return std::string();
        } catch (const std::exception& error) {
            return std::string(error.what());
        }
    };
    // These go in order, as each tap changes the screen: InviteButton opens the dialog whose Blind
    // covers the rest, and NoButton closes it, which is why a second tap no longer finds that
    // button.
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
