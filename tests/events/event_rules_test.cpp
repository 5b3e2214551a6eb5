/*
 * Checks the small rules behind the event screens, mostly by tables of cases: how far the pass
 * gauge is filled, where a reward list opens and which skulls stand for a difficulty. The last
 * test goes through the quests of all events in the master tables, so new data can break it
 * without any change of code.
 */
#include <gtest/gtest.h>

#include "game/events/boss_battle_rewards.h"
#include "game/events/event_base.h"
#include "game/events/quest_difficulty_appearance.h"
#include "game/quest/quest_helper.h"
#include "game/shop/season_pass_data.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

TEST(EventPassGauge, ShowsTheWayToTheNextReward)
{
    const struct {
        int tier, points, repeat;
        int current, target;
    } cases[] = {
        {0, 25, 100, 25, 30},
        {1, 45, 100, 45, 100},
        {2, 250, 100, 50, 100},  // the second of those after the last tier
        {2, 250, 0, 100, 100},   // nothing comes after it: full
    };
    for (const auto& [tier, points, repeat, current, target] : cases) {
        auto master = std::make_shared<Models::SeasonPass>();
        master->Details = {{.PassPoint = 30}, {.PassPoint = 100}};
        master->Tiers = {{30, 100}, repeat};
        const EventPassGauge gauge({{.CurrentTierPosition = tier, .PassPoint = points}, master});
        EXPECT_EQ(gauge.Current, current) << points;
        EXPECT_EQ(gauge.Target, target) << points;
    }
    const EventPassGauge empty({{}, std::make_shared<Models::SeasonPass>()});
    // A pass without tiers counts as full.
    EXPECT_EQ(empty.Share(), 1);
}

TEST(TotalScoreDialog, OpensWhereThePlayerIs)
{
    const struct {
        int claimed, count;
        // With everything claimed the list opens at 1, just as with nothing claimed, and an empty
        // list does the same.
        float position;
    } cases[] = {{0, 10, 1}, {3, 10, 0.7f}, {6, 10, 0.2f}, {8, 10, 0}, {10, 10, 1}, {0, 0, 1}};
    for (const auto& [claimed, count, position] : cases) {
        EXPECT_NEAR(ScrollFor(claimed, count), position, 0.001f) << claimed << " of " << count;
    }
}

TEST(QuestDifficulty, HasASkullForEveryLevel)
{
    TestStage stage;
    const auto& skulls = QuestDifficultyAppearance::Instance().SkullImages;
    EXPECT_EQ(QuestDifficultyAppearance::SkullImage(5), skulls[0]);
    EXPECT_EQ(QuestDifficultyAppearance::SkullImage(7), skulls[1]);
    // A level beyond the table gets the last image.
    EXPECT_EQ(QuestDifficultyAppearance::SkullImage(99), skulls.back());
}

TEST(QuestDifficulty, NeverLooksEasierWhereItIsHarder)
{
    GameStage stage;
    for (const auto& event : MasterLoader::GetMaster<Models::EventCatalogue>("EVNCatalogue")->Events) {
        for (const auto* quests : {&event->BossBattleEvent.QuestData, &event->ChallengeEvent.QuestData}) {
            // Both start anew for each list. Along it the colour may stay the same but never fall,
            // while the count has to rise with every quest, and the first needs at least one
            // skull.
            int colour = 0, count = 0;
            for (const auto& [id, stageID, difficulty] : *quests) {
                EXPECT_LE(colour, QuestHelper::SkullColor(difficulty)) << id;
                EXPECT_LT(count, QuestHelper::SkullCount(difficulty)) << id;
                colour = QuestHelper::SkullColor(difficulty), count = QuestHelper::SkullCount(difficulty);
            }
        }
    }
}
