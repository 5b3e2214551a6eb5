/*
 * Checks that the gold, orb and token bars follow the player's data. Each test writes into the
 * global current user, clones a bar's template onto the stage and compares its texts. A bar gets
 * no notice of later changes from the test, so frames must run before new values can be expected.
 */
#include <gtest/gtest.h>

#include "engine/ui/button.h"
#include "game/ui/currency_bars.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

struct CurrencyBars : testing::Test {
    GameStage stage;
    // A reference, not a copy: writing through it changes the very user that the bars read.
    UserData& player = gv::Instance().CurrentUser;
};

}

TEST_F(CurrencyBars, FollowWhatThePlayerHas)
{
    player.Status.G = 1234567;
    player.Orb.Free = 99999;
    stage.Clone<PlayerGoldUI>("Templates/UI/PlayerGoldUI");
    stage.Clone<PlayerOrbUI>("Templates/UI/PlayerOrbUI");
    stage.hand.Expect("1,234,567", "PlayerGoldUI/Count");
    stage.hand.Expect("99,999", "PlayerOrbUI/Count");
    player.Status.G = 5;
    // 99,999 free orbs and 1 paid one make 100,000, which the bar caps at 99,999 with a plus.
    player.Orb.Paid = 1;
    stage.Frames(2);
    stage.hand.Expect("5", "PlayerGoldUI/Count");
    stage.hand.Expect("99,999+", "PlayerOrbUI/Count");
}

TEST_F(CurrencyBars, TellWhenTheNextTokenComes)
{
    const auto bar = stage.Clone<PlayerTokenUI>("Templates/UI/PlayerTokenUI");
    const auto time = bar->Self().Find("TokenRecoverObject");
    const struct {
        int tokens;
        const char* text;
        bool grows;
    } cases[] = {{199, "199/200", true}, {200, "200/200", false}, {230, "<color=#ffaa00>230</color>/200", false}};
    for (const auto& c : cases) {
        player.Status.Token = c.tokens;
        // Set anew in each case, 65 seconds back from now, so time spent on earlier cases doesn't
        // shift the countdown.
        player.Status.TokenRecoverTime = BackendChrono::UtcNow() - TimeSpan(0, 1, 5);
        stage.Frames(2);
        stage.hand.Expect(c.text, "PlayerTokenUI/Count");
        EXPECT_EQ(time->IsActiveSelf(), c.grows);
        if (c.grows) stage.hand.Expect("00:5", "TokenRecoverCount");
    }
}
