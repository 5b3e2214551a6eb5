/*
 * Runs the tips popup on a game stage and reads its description label: for a chosen scene, on a
 * first and a second visit, and after each of nine defeats. The last test needs no stage. It feeds
 * damage records to the tally of losses, some of whose answers, such as "Wall" or "SpecialAttack",
 * are also subjects that the advice understands.
 */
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
    // The cast gets past the compiler, so the refusal has to come at run time, as an exception
    // that leaves Run.
    EXPECT_THROW(stage.Run(TipsUI::ShowTips(TipsSceneID(1))), Exception);
}

TEST(Tips, ComeByThemselvesOnce)
{
    GameStage stage;
    for (const bool isFirst : {true, false}) {
        stage.Run(TipsUI::ShowTipsAtFirstVisit(TipsSceneID::Mission));
        const auto shown = stage.World().FindByName("Tips");
        EXPECT_EQ(bool(shown), isFirst);
        // Left standing, the popup of the first round would be found in the second and pass for a
        // new one.
        if (shown) shown->DestroyNow();
    }
}

TEST(Tips, AfterADefeatAreAboutWhatItWasLostBy)
{
    GameStage stage;
    // A cause in first place outweighs the enemy behind it: EMY9006002 alone gets words of its
    // own, but after "SpecialAttack" the hint is about the attack. EMY1 falls back on general
    // words.
    const std::tuple<TipsSceneID, std::vector<std::string>, const char*> cases[] = {
        {TipsSceneID::DefeatAtBoss, {"", "EMY9006002"}, "キタムキ"},
        {TipsSceneID::DefeatAtBoss, {"SpecialAttack", "EMY9006002"}, "大わざの合図"},
        {TipsSceneID::DefeatAtBoss, {"Time"}, "時間があるうちに"},
        {TipsSceneID::DefeatAtBoss, {"", "EMY1"}, "苦手な属性"},
        {TipsSceneID::DefeatBeforeBoss, {"Fall"}, "ふちの手前で"},
        {TipsSceneID::DefeatBeforeBoss, {"Wall"}, "となりのレーンへよけ"},
        {TipsSceneID::DefeatBeforeBoss, {"Trap"}, "いばらや火は"},
        {TipsSceneID::DefeatBeforeBoss, {"Enemy"}, "自動で攻撃"},
        {TipsSceneID::DefeatBeforeBoss, {"", "EMY9004001"}, "木の実で強化"},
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
    const auto after = [&](const DamageInfo& hit) {
        losses.Add(hit);
        return losses.Worst();
    };
    EXPECT_EQ(losses.Worst(), "");
    EXPECT_EQ(after({.Damage = 60, .DamageType = DamageType::Weak, .SourceType = DamageSourceType::Boss}), "Weak");
    EXPECT_EQ(after({.Damage = 70, .SourceType = DamageSourceType::SpecialAttack}), "SpecialAttack");
    // Taken off the tally, this would leave SpecialAttack at -430 and let Weak lead with 60.
    EXPECT_EQ(after({.Damage = -500, .SourceType = DamageSourceType::SpecialAttack}), "SpecialAttack");
    EXPECT_EQ(after({.Damage = 80, .SourceType = DamageSourceType::Boss}), "");
    EXPECT_EQ(after({.Damage = 90, .DamageType = DamageType::Weak, .SourceType = DamageSourceType::Zako}), "Enemy");
    EXPECT_EQ(after({.Damage = 95, .SourceType = DamageSourceType::Trap}), "Trap");
    // Holds for one fall: the hit of 100 is put down to the wall, the next one of 110 to the fall
    // itself.
    losses.RunIntoWall();
    EXPECT_EQ(after({.Damage = 100, .SourceType = DamageSourceType::Fall}), "Wall");
    EXPECT_EQ(after({.Damage = 110, .SourceType = DamageSourceType::Fall}), "Fall");
    losses.Clear();
    EXPECT_EQ(losses.Worst(), "");
}
