/*
 * Checks that preferences reach the disk and come back, plain and secret ones alike. A TestStage
 * on a folder stands for one run of the game: a second stage on the same folder, made after the
 * first has ended, reads what the first one left. The tests go through the moments of saving,
 * through damaged files and through a place where nothing can be written.
 */
#include "engine/app/preferences.h"

#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_stage.h"

using namespace engine;

TEST(Preferences, OutliveTheProcessAndHideWhatIsSecret)
{
    const TemporaryFolder folder;
    {
        TestStage stage({.data = folder.path});
        PlainPreferences().Set("quest", Json("QST1"));
        SecurePreferences().Set("password", Json("SECRET77"));
        SecurePreferences().Set("volume", 0.5);
        // Losing the focus comes before "late" is set, so that value depends on the save at the
        // end of the stage.
        stage.Engine().focusChanged.OnNext(false);
        PlainPreferences().Set("late", 7);  // goes with the end
    }
    // Looks at the raw bytes of each file, whichever store wrote it.
    for (const auto& file : ListFiles(folder.path))
        EXPECT_EQ(ReadFile(file).find("SECRET77"), std::string::npos) << file;

    TestStage stage({.data = folder.path});
    EXPECT_EQ(PlainPreferences().GetString("quest"), "QST1");
    EXPECT_EQ(PlainPreferences().GetInt("late"), 7);
    EXPECT_EQ(SecurePreferences().GetString("password"), "SECRET77");
    EXPECT_EQ(SecurePreferences().GetFloat("volume"), 0.5f);
    // "quest" holds a text, so asking for a number gives the fallback 3.
    EXPECT_EQ(PlainPreferences().GetInt("quest", 3), 3);  // of another kind
}

TEST(Preferences, SetADamagedFileAside)
{
    const TemporaryFolder folder;
    // JSON that breaks off after the colon, and plain text where the secret store keeps its own:
    // neither can be read.
    for (const char* name : {"preferences.json", "preferences.dat"}) WriteFile(folder.path + "/" + name, "{\"a\":");
    {
        TestStage stage({.data = folder.path});
        EXPECT_FALSE(PlainPreferences().Has("a"));
        SecurePreferences().Set("b", 1);
    }
    int aside = 0;
    for (const auto& file : ListFiles(folder.path)) aside += file.find(".damaged-") != std::string::npos;
    // One file set aside for each store. "b" must then survive in a new file.
    EXPECT_EQ(aside, 2);

    TestStage stage({.data = folder.path});
    EXPECT_EQ(SecurePreferences().GetInt("b"), 1);
}

TEST(Preferences, AreKeptWithEachScene)
{
    const TemporaryFolder folder;
    TestStage stage({.data = folder.path});
    PlainPreferences().Set("quest", 7);
    stage.World().LoadScene("Next", LoadMode::Single, [] {});
    stage.Pass(1s);
    // A second object reads the file while the stage still lives, so neither its end nor a lost
    // focus can have saved the 7.
    EXPECT_EQ(Preferences(folder.path + "/preferences.json").GetInt("quest"), 7);
}

TEST(Preferences, StayInMemoryWhereNothingCanBeKept)
{
    const TemporaryFolder folder;
    WriteFile(folder.path + "/taken", "");
    // The data path names an ordinary file, so nothing can be created beneath it.
    TestStage stage({.data = folder.path + "/taken"});
    PlainPreferences().Set("quest", Json("QST1"));
    SecurePreferences().Set("volume", 0.5);
    EXPECT_EQ(PlainPreferences().GetString("quest"), "QST1");
    EXPECT_EQ(SecurePreferences().GetFloat("volume"), 0.5f);
}
