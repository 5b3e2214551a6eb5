/*
 * Follows the game from its start through logo and notice to the title, with and without taps, and
 * with things going wrong on the way. Await moves the stage frame by frame and returns the seconds
 * that took on the game's own clock, so no real waiting is involved. Start has to come first,
 * since it creates the stage and the services.
 */
#include "engine/core/log.h"
#include "engine/web/http.h"
#include "framework/prefs/player_prefs.h"
#include "game/server/tracking_manager.h"
#include "game/sound/stored_volumes.h"
#include "tests/support/log_lines.h"
#include "tests/title/way_in.h"

using namespace Orvane;

namespace {

struct CautionTest : WayIn {
    // Seconds until the title is there.
    double Await(Function<void()> eachFrame)
    {
        const double start = Time().real;
        // After 30 seconds it gives up and returns about that number, which is beyond the limits
        // the tests set.
        while (stage->World().ActiveScene().Name() != "Title" && Time().real < start + 30) {
            stage->Frame();
            eachFrame();
        }
        return Time().real - start;
    }
    bool IsThere(const char* name) { return bool(stage->World().FindByName(name)); }
};

}

TEST_F(CautionTest, LeadsToTheTitleInTimeAndFasterWithTaps)
{
    Start();
    constexpr double fade = 0.3;
    const double waits = fade + 0.5 + 2 * fade + 2 + fade;  // logo and notice, with what lies between
    // 0.3 + 0.5 + 0.6 + 2 + 0.3 = 3.7 seconds.
    EXPECT_NEAR(Await([] {}), waits, 0.5);

    namespace Prefs = PlayerPrefsStaticInstance;  // the first scene has long ended when these are stored
    EXPECT_EQ(Prefs::GetFloat(StoredVolumes::BGM_Volume), 4);
    EXPECT_TRUE(Prefs::GetBool(StoredVolumes::VOICE_Toggle));

    // Taps count only when the player is logged in, which takes two replies.
    LoadSceneFile("Caution");
    services->Trouble.Delay = 1;
    const double loggedIn = Time().real + 0.5 + 2 * 1;
    int taps = 0;
    const double time = Await([&] {
        // Early taps must not skip the logo before the login is through.
        if (Time().real < loggedIn) EXPECT_TRUE(IsThere("LogoObject"));
        if (IsThere("TapToSkip")) stage->hand.Tap("TapToSkip"), ++taps;
    });
    EXPECT_GT(taps, 5);
    // 2.5 seconds, against 3.7 without taps.
    EXPECT_NEAR(time, 0.5 + 2 * 1, 0.5);
}

TEST_F(CautionTest, ComesWhetherOrNotAnybodyCountsThePlayers)
{
    struct Broken : TrackingService {
        Stream<bool> Start() override { return Throw<bool>(TimeoutException("nobody there")); }
    };
    const LogLines expected;
    Start();
    // Start runs no frame, so the replacement is in place before the game's first one.
    TrackingManager::Instance().Analytics = std::make_unique<Broken>();
    stage->hand.WaitFor("LogoObject");
}

TEST_F(CautionTest, SaysWhenTheGameCantStartAndTriesAgain)
{
    const LogLines expected;
    Start(ContentWith("scenes/Caution.json", std::nullopt));
    // Closing the first message makes the game try again and meet the same failure, hence a second
    // one.
    for (int i = 0; i < 2; ++i) Read("もう一度試します");
}

TEST_F(CautionTest, BeginsAnewAfterAFailure)
{
    Start();
    const auto accounts = Own<ServerSettings>().Address + "/Account";
    net::Serve(accounts, [](const auto&, const auto&) { return net::LocalReply{400, R"({"Number": 1199})"}; });
    stage->hand.WaitFor("MessageBox");
    // Withdrawn before the tap on OK, so that the new attempt reaches the real services.
    net::Serve(accounts, {});
    stage->hand.Tap("OK");
    EXPECT_LT(Await([] {}), 10);
}
