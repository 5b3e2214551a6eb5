#include <gtest/gtest.h>

#include "game/run/losses.h"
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

TEST(Tips, AfterADefeatAreAboutWhatItWasLostBy)
{
    GameStage stage;
    const std::tuple<TipsSceneID, std::vector<std::string>, const char*> cases[] = {
        {TipsSceneID::DefeatAtBoss, {"", "EMY9006002"}, "キタムキ"},
        {TipsSceneID::DefeatAtBoss, {"SpecialAttack", "EMY9006002"}, "大わざの合図"},
        {TipsSceneID::DefeatAtBoss, {"Time"}, "時間があるうちに"},
        {TipsSceneID::DefeatAtBoss, {"", "EMY1"}, "苦手な属性"},
        {TipsSceneID::DefeatBeforeBoss, {"Fall"}, "ジャンプを2回"},
        {TipsSceneID::DefeatBeforeBoss, {"Normal"}, "となりのレーンへ"},
    };
    for (const auto& [scene, subjects, words] : cases) {
        stage.Run(TipsUI::ShowAdvice(scene, subjects));
        stage.hand.Expect(words, "TipsDescription");
        stage.World().FindByName("Tips")->DestroyNow();
    }
}

TEST(Tips, KnowWhatTookMostOfALife)
{
    Losses losses;
    EXPECT_EQ(losses.Worst(), "");
    losses.Add({.Damage = 60, .DamageType = DamageType::Weak, .SourceType = DamageSourceType::Boss});
    EXPECT_EQ(losses.Worst(), "Weak");
    losses.Add({.Damage = 70, .SourceType = DamageSourceType::SpecialAttack});
    losses.Add({.Damage = -500});
    EXPECT_EQ(losses.Worst(), "SpecialAttack");
    losses.Add({.Damage = 40, .SourceType = DamageSourceType::Fall});
    EXPECT_EQ(losses.Worst(), "");
}
