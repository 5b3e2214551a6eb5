#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>

#include "engine/core/process.h"
#include "game/data/server/home_stage.h"
#include "tests/service/device.h"
#include "tests/support/own_postgres.h"

using namespace Orvane;

namespace {

struct Said {
    std::int64_t Gold = 0;
    std::int64_t Claimed = 0;
};

// Every hour on the stroll pays into the purse and moves the time of the claim.
[[noreturn]] void Earn(const service::Settings& settings, int to, DateTime start)
{
    testTime = start;
    service::Services services(settings);
    Device device{services};
    device.Start("device");
    for (int i = 0;; ++i) {
        testTime = start.AddHours(i);
        const auto request = device.Pack("/api/UpdateHomeStage", Server::UpdateHomeStageRequest{"HST1000001", 0, 0});
        auto answer = services.Answer(request);
        while (answer.Status == 0) answer = services.Answer(request);  // its database is away
        const auto reply = FromJson<Server::UpdateHomeStageResponse>(answer.Body);
        const Said said{reply.Status->G, reply.HomeStageInfo->LastRewardAcquisitionTime.Ticks()};
        if (write(to, &said, sizeof said) != sizeof said) _exit(1);
    }
}

// The services run in a process that is killed in the middle of its work. It says each result aloud as soon as it has
// it; afterwards everything that was said has to be there, and the one call that may have been cut off as a whole or
// not at all.
void Kill(int times, const std::function<void(int round)>& disturb = {})
{
    const TemporaryFolder folder;
    const auto settings = TestSettings(folder.path);
    const auto begin = testTime;
    for (int round = 0; round < times && !testing::Test::HasFailure(); ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t process = fork();
        if (process == 0) Earn(settings, ends[1], begin.AddHours(round * 100));
        close(ends[1]);
        Said said;
        Said heard;
        for (int i = 0; read(ends[0], &heard, sizeof heard) == sizeof heard; ++i) {
            said = heard;
            if (i == 5 && disturb) disturb(round);
            if (i == 10 + round % 5 * 7) kill(process, SIGKILL);
        }
        close(ends[0]);
        waitpid(process, nullptr, 0);

        service::Services services(settings);
        Device device{services};
        device.LogInToAccount("device", false);
        testTime = DateTime(said.Claimed, DateTimeKind::Utc).AddHours(1 - 9);  // a later claim isn't of the future
        const auto data = *device.LogIn().Data;
        const auto hours = (data.HomeStage.LastRewardAcquisitionTime.Ticks() - said.Claimed) / TimeSpan::TicksPerHour;
        EXPECT_TRUE(hours == 0 || hours == 1) << hours;
        EXPECT_EQ(data.Status.G, said.Gold + hours * 350);
    }
}

}

TEST(Crash, LosesNothingThatWasAcknowledgedAndKeepsNoHalf) { Kill(5); }

// These take some minutes: build/release/tests --gtest_also_run_disabled_tests --gtest_filter='Crash.*Thousand*'
TEST(Crash, DISABLED_OfAThousandProcessesLosesNothing) { Kill(1000); }

// Here each tenth time the database crashes too, and the process goes on when it is back.
TEST(Crash, DISABLED_OfAThousandProcessesLosesNothingOnPostgres)
{
    OwnPostgres postgres({"fsync=off"});  // the system stays, and keeps what they have written
    engine::SetVariable("STORE", postgres.Address());
    Kill(1000, [&](int round) {
        if (round % 10 != 9) return;
        postgres.Crash();
        postgres.Start();
    });
    engine::SetVariable("STORE", std::nullopt);
}
