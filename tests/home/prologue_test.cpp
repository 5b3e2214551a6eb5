/*
 * Starts the game as a player without a name and follows the hints of the prologue while the name
 * grows, until home is reached with the name in place.
 */
#include "engine/ui/label.h"
#include "game/server/backend_auth_service.h"
#include "tests/title/way_in.h"

TEST_F(WayIn, LeadsThroughTheQuestionForANewPlayersName)
{
    hasName = false;
    Start();
    auto& hand = stage->hand;
    hand.Tap("TapToStart", 20);
    const auto asks = [&](const char* name) { return hand.WaitFor(name).Get<engine::Label>()->Text(); };
    hand.Type("も", "Prologue/UserName");
    EXPECT_EQ(asks("Prologue/OK"), "あと2文字");
    hand.Tap("Prologue/OK");
    Read("ERROR=ユーザー名は3文字以上25文字以下にしてください。");

    hand.Type("も", "Prologue/UserName");
    EXPECT_EQ(asks("Prologue/Words"), "3文字からです。\n「ももちゃん」で、いいですか？");
    // Typing adds to what is there: the third character makes it "ももた", just long enough.
    hand.Type("た", "Prologue/UserName");
    EXPECT_EQ(asks("Prologue/OK"), "決定");
    hand.Tap("Prologue/OK");
    hand.WaitFor("Menu_Home", 20);
    EXPECT_EQ(Orvane::BackendAuthService::Instance().DisplayName, "ももた");
}
