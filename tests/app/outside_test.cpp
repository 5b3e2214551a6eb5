/*
 * Tests how the engine calls programs of the desktop, with shell scripts in their place. The
 * fixture points PATH at an empty temporary folder, so a program exists just when Install has
 * written it. Programs run beside the test, so ComesTrue keeps the frames going until their effect
 * shows in a counter or a file.
 */
#include "engine/app/outside.h"

#include <filesystem>
#include <thread>

#include <gtest/gtest.h>

#include "engine/app/notifications.h"
#include "engine/app/open_address.h"
#include "engine/core/files.h"
#include "engine/core/process.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

// A device whose programs the test has written.
class Outside : public testing::Test {
protected:
    Outside() { SetVariable("PATH", folder.path); }
    // Runs while the members still live. before was filled by its initializer ahead of the
    // constructor's body, so it holds the PATH from before the change.
    ~Outside() override { SetVariable("PATH", before); }

    void Install(const std::string& program, const std::string& does)
    {
        const auto path = folder.path + "/" + program;
        // The shell is named by its full path, and the scripts keep to what it has built in, such
        // as echo and exit: PATH leads to nothing else.
        WriteFile(path, "#!/bin/sh\n" + does + "\n");
        std::filesystem::permissions(path, std::filesystem::perms::owner_all);
    }
    // Programs take time of their own.
    template<class F> bool ComesTrue(F condition)
    {
        // Gives up after 1000 rounds of 5 ms, so after five seconds at the least. The condition is
        // asked once more at the end and must bear being asked often.
        for (int i = 0; i < 1000 && !condition(); ++i) {
            stage.Frame();
            std::this_thread::sleep_for(5ms);
        }
        return condition();
    }

    TestStage stage;
    TemporaryFolder folder;
    std::optional<std::string> before = GetVariable("PATH");
};

}

TEST_F(Outside, AnAddressThatNothingOpensIsTold)
{
    int failures = 0;
    const auto open = [&] { OpenAddress("market://details?id=game", [&] { ++failures; }); };
    open();  // there is no such program at all
    // A missing program is told within the call itself, while an exit status such as 3 comes some
    // frames later.
    EXPECT_EQ(failures, 1);
    Install("xdg-open", "exit 3");  // it knows nothing for this kind
    open();
    EXPECT_TRUE(ComesTrue([&] { return failures == 2; }));
    Install("xdg-open", "echo \"$1\" > " + folder.path + "/opened");
    open();
    EXPECT_TRUE(ComesTrue([&] { return FileExists(folder.path + "/opened"); }));
    stage.Pass(1s);
    EXPECT_EQ(failures, 2);
}

TEST_F(Outside, TheDesktopShowsWhatIsDueWhileTheGameIsInTheBackground)
{
    const auto shown = folder.path + "/shown";
    Install("notify-send", "echo \"$3\" >> " + shown);
    Notifications notifications;
    notifications.Schedule(0, {"Token", "game", "later", 3600});
    notifications.Schedule(1, {"Token", "game", "seen", 0});
    // "seen" is due while the flag is true and must never reach the desktop; "now" then takes over
    // its id, 1.
    notifications.ShowDue(true);
    notifications.Schedule(1, {"Token", "game", "now", 0});
    notifications.Schedule(2, {"Token", "game", "never", 0});
    notifications.Cancel(2);
    notifications.ShowDue(false);
    // The second call must not show "now" again.
    notifications.ShowDue(false);
    // The redirection creates the file before echo writes to it, so being there is not enough.
    ASSERT_TRUE(ComesTrue([&] { return FileExists(shown) && !ReadFile(shown).empty(); }));
    std::this_thread::sleep_for(50ms);
    EXPECT_EQ(ReadFile(shown), "now\n");
    // What is left is "later", due in an hour.
    EXPECT_EQ(notifications.Scheduled().size(), 1u);
}
