#include "game/server/backend_auth_service.h"
#include "tests/title/way_in.h"

TEST_F(WayIn, LeadsThroughTheQuestionForANewPlayersName)
{
    hasName = false;
    Start();
    auto& hand = stage->hand;
    hand.Tap("TapToStart", 20);
    hand.Type("も", "Prologue/UserName");
    hand.Tap("Prologue/OK");
    Read("ERROR=ユーザー名は3文字以上25文字以下にしてください。");

    hand.Type("もた", "Prologue/UserName");
    hand.Tap("Prologue/OK");
    hand.WaitFor("Menu_Home", 20);
    EXPECT_EQ(Orvane::BackendAuthService::Instance().DisplayName, "ももた");
}
