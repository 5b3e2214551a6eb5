#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/environment.h"
#include "tests/support/temporary_folder.h"

// Journeys that go through the whole game, as a player's device runs it: a process for each start, one folder for all.

namespace {

struct Device {
    TemporaryFolder folder;

    bool Play(const std::string& journey, const std::string& date) const
    {
        const auto command = engine::ProgramFolder() + "/skyvault --journey tests/journeys/" + journey +
                             ".json --now " + date + " --data " + folder.path + "/data --shots " + folder.path +
                             "/shots";
        return std::system(command.c_str()) == 0;
    }
};

}

TEST(Journeys, ANewPlayerComesHomeAndIsWelcomedAnewEachDay)
{
    const Device device;
    ASSERT_TRUE(device.Play("first_start", "2024-04-01T03:00:00Z"));
    EXPECT_TRUE(device.Play("second_start", "2024-04-01T10:00:00Z"));
    EXPECT_TRUE(device.Play("next_day", "2024-04-02T03:00:00Z"));
}
