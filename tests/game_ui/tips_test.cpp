#include <gtest/gtest.h>

#include "game/ui/tips_ui.h"
#include "tests/support/game_stage.h"

using namespace Orvane;
using Models::TipsSceneID;

TEST(Tips, ExplainAScreenUntilThePlayerClosesThem)
{
    GameStage stage;
    stage.Run(TipsUI::ShowTips(TipsSceneID::Mission));
    stage.Pass(0.5s);
    stage.hand.Shoot("build/shots/tips.png");
    stage.hand.Expect("ミッション", "TipsDescription");
    stage.hand.Tap("CloseButton");
    stage.Frame();
    EXPECT_FALSE(stage.World().FindByName("Tips"));
    EXPECT_THROW(stage.Run(TipsUI::ShowTips(TipsSceneID(1))), Exception);
}

TEST(Tips, ComeByThemselvesOnce)
{
    GameStage stage;
    for (const bool isFirst : {true, false}) {
        stage.Run(TipsUI::ShowTipsAtFirstVisit(TipsSceneID::Mission));
        const auto shown = stage.World().FindByName("Tips");
        EXPECT_EQ(bool(shown), isFirst);
        if (shown) shown->DestroyNow();
    }
}
