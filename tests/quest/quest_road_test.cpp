#include "game/coop/session_manager.h"
#include "game/data/models/quest.h"
#include "game/quest/result/quest_result_params.h"
#include "tests/ingame/on_the_road.h"

using namespace Orvane;

TEST_F(OnTheRoad, ARefusedRunLeavesThePlayerWhereHeMayTryAgain)
{
    State().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount = 1;  // which the server doesn't know of
    OpenDeckFor("QST1001002");
    for (int attempt = 0; attempt < 2; ++attempt) {
        stage->hand.Tap("MatchmakingStart");
        Read("クエストの参加条件を満たしていない");
        stage->hand.WaitUntilGone("MatchingWindow");
        stage->Pass(1s);
        EXPECT_TRUE(Shows("QuestConfirmDialog"));
        EXPECT_FALSE(SessionManager::Instance().CurrentSession().Value());
    }
}

TEST_F(OnTheRoad, WithoutTokensOneIsAskedAndMayRunForNothing)
{
    State().CurrentUser.Status.Token = 0;
    State().CurrentUser.Status.TokenRecoverTime = State().CurrentUser.LastLoginDate;
    OpenDeckFor("QST1001001");
    stage->hand.Tap("MatchmakingStart");
    stage->hand.Tap("RecoverTokenConfirmDialog/CancelButton");
    stage->hand.WaitFor("ResultMenu", 240);
    EXPECT_TRUE(State().QuestResultParam->IsClear);
    EXPECT_EQ(State().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount, 1);
}
