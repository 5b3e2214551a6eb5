#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>

#include "game/data/server/home_stage.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

// The services run in a process that is killed in the middle of its work. It says each result aloud as soon as it has
// it; afterwards everything that was said has to be there, and the one call that may have been cut off as a whole or
// not at all.
TEST(Crash, LosesNothingThatWasAcknowledgedAndKeepsNoHalf)
{
    const TemporaryFolder folder;
    for (int round = 0; round < 5; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t process = fork();
        if (process == 0) {
            service::Services services(TestSettings(folder.path));
            Device device{services};
            device.Start("device");
            const auto start = testTime.AddHours(round * 1000);
            for (int i = 0;; ++i) {  // every hour on the stroll pays into the purse and moves the time of the claim
                testTime = start.AddHours(i);
                const auto reply = device.Call<Server::UpdateHomeStageResponse>(
                    "UpdateHomeStage", Server::UpdateHomeStageRequest{"HST1000001", 0, 0});
                const std::int64_t said[] = {reply.Status->G, reply.HomeStageInfo->LastRewardAcquisitionTime.Ticks()};
                if (write(ends[1], said, sizeof said) != sizeof said) _exit(1);
            }
        }
        close(ends[1]);
        std::int64_t said[2] = {};
        std::int64_t heard[2];
        for (int i = 0; read(ends[0], heard, sizeof heard) == sizeof heard; ++i) {
            std::copy_n(heard, 2, said);
            if (i == 20 + round * 7) kill(process, SIGKILL);
        }
        close(ends[0]);
        waitpid(process, nullptr, 0);

        service::Services services(TestSettings(folder.path));
        Device device{services};
        device.LogInToAccount("device", false);
        testTime = DateTime(said[1], DateTimeKind::Utc).AddHours(1 - 9);  // a later claim isn't of the future
        const auto data = *device.LogIn().Data;
        const auto hours = (data.HomeStage.LastRewardAcquisitionTime.Ticks() - said[1]) / TimeSpan::TicksPerHour;
        EXPECT_TRUE(hours == 0 || hours == 1) << hours;
        EXPECT_EQ(data.Status.G, said[0] + hours * 350);
    }
}
