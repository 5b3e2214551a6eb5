/*
 * Checks how a quest is chosen, when it counts as cleared, and how its remaining time and
 * difficulty are shown. The fixture fixes the clock and publishes made-up quests, and the tests
 * change the user's level, records and selection in the shared game state. The choice is run
 * through the stage, and an exception from it reaches the test.
 */
#include "game/quest/quest_helper.h"

#include <gtest/gtest.h>

#include "engine/app/preferences.h"
#include "engine/core/exception.h"
#include "framework/clock/backend_chrono.h"
#include "game/data/master_loader.h"
#include "game/quest/tutorial_settings.h"
#include "game/state/gv.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

class Quests : public testing::Test {
protected:
    // This is noon of 2 May by the game's clock, nine hours ahead of UTC, hence the 12 hours that
    // are left until 3 May begins.
    Quests() { BackendChrono::Reset(DateTime(2024, 5, 2, 3, 0, 0, DateTimeKind::Utc)); }

    void Put(const std::string& id, int priority, const std::string& before = "None", int level = 1,
             DateTime end = {2034, 5, 1})
    {
        auto quest = std::make_shared<Models::Quest>();
        quest->ID = id;
        quest->Priority = priority;
        quest->ReleaseConditionQuest = before;
        quest->ReleaseConditionLevel = level;
        quest->GetStartDate = DateTime(2024, 5, 1);
        quest->GetEndDate = end;
        _quests.push_back(quest);
        // Each call publishes a new catalogue with the quests put so far, so they can be added one
        // by one.
        auto catalogue = std::make_shared<Models::QuestCatalogue>();
        catalogue->MasterName = "QSTCatalogue";
        catalogue->Quests = _quests;
        MasterLoader::UpdateMaster<Models::QuestCatalogue>({catalogue});
    }
    std::string Select()
    {
        stage.Run(QuestHelper::SelectNewQuest());
        return state.SelectedQuest->ID;
    }
    void Clear(const std::string& id, DateTime when)
    {
        state.CurrentUser.Quest.QuestRecords[id] = {.ClearCount = 1, .LatestSuccededTimeStamp = when};
    }

    TestStage stage;
    gv& state = gv::Instance();

private:
    std::vector<Models::QuestPtr> _quests;
};

}

TEST_F(Quests, ChooseTheForemostThatIsOpenAndUnlocked)
{
    state.CurrentUser.Status.LV = 3;
    Put("first", 1);
    Put("second", 2, "first");
    Put("third", 3, "second");
    Put("hard", 4, "None", 9);
    // Ended at midnight, twelve hours ago, so its high priority does not help it.
    Put("past", 9, "None", 1, {2024, 5, 2});
    Put(TutorialSettings::GetQuestID(), 10);

    EXPECT_EQ(Select(), "first");  // "hard" asks for a level, "third" and "second" for what comes before them
    EXPECT_EQ(PlainPreferences().GetString("SaveQuest"), "first");
    EXPECT_EQ(state.QuestList().size(), 6u);

    Clear("first", {2024, 5, 2});
    EXPECT_EQ(Select(), "first");  // still open, so it stays
    // Without a current selection the choice is made anew, and the highest priority among the
    // unlocked quests wins: 2 before 1, later 4 before 2.
    state.SelectedQuest = nullptr;
    EXPECT_EQ(Select(), "second");
    state.SelectedQuest = nullptr;
    state.CurrentUser.Status.LV = 9;
    EXPECT_EQ(Select(), "hard");
}

TEST_F(Quests, FailWhereNothingIsOpenOrAllWaitForEachOther)
{
    Put("a", 1, "b");
    Put("b", 2, "a");
    // Neither can be cleared first, so the choice throws and leaves the selection and the saved
    // quest unset.
    EXPECT_THROW(Select(), InvalidOperationException);
    EXPECT_EQ(state.SelectedQuest, nullptr);
    EXPECT_FALSE(PlainPreferences().Has("SaveQuest"));
}

TEST_F(Quests, TellWhetherTheyWereClearedInTheirPeriod)
{
    const Models::Quest quest{.ID = "q", .GetStartDate = {2024, 5, 1}, .GetEndDate = {2024, 5, 3}};
    // A clearance before the start means reopened, one within the period means cleared. One at the
    // very start is neither, and so is an empty date.
    const struct {
        DateTime cleared;
        bool reopened, isClear;
    } cases[] = {
        {{2024, 4, 1}, true, false}, {{2024, 5, 1}, false, false}, {{2024, 5, 2}, false, true}, {{}, false, false}};
    for (const auto& c : cases) {
        Clear("q", c.cleared);
        EXPECT_EQ(QuestHelper::IsQuestReOpen(quest), c.reopened) << c.cleared.ToString();
        EXPECT_EQ(QuestHelper::IsClearQuest(quest), c.isClear) << c.cleared.ToString();
    }
    EXPECT_EQ(QuestHelper::QuestRemainingTime(quest), "12時間0分");
    EXPECT_EQ(QuestHelper::QuestRemainingTime({.GetStartDate = {2024, 1, 1}, .GetEndDate = {2099, 1, 1}}), "-");
}

TEST_F(Quests, OfTheBossCycleEndWithTheirHours)
{
    std::vector<DateTime> ends;
    QuestHelper::GetQuestEndTime({.Type = Models::QuestType::BossCycle})
        .Subscribe([&](const DateTime& end) { ends.push_back(end); })
        .AddTo(stage);
    stage.Pass(1s);
    EXPECT_EQ(ends, std::vector({DateTime::MaxValue}));  // no hours of this quest are running
}

TEST(Difficulty, IsDrawnAsSkulls)
{
    // Five skulls go to a colour: 6 is the first skull of colour 1, 15 the fifth of colour 2.
    // Difficulty 0 has no skulls.
    const int cases[][3] = {{1, 0, 1}, {5, 0, 5}, {6, 1, 1}, {10, 1, 5}, {15, 2, 5}, {0, 0, 0}};
    for (const auto& [difficulty, color, count] : cases) {
        EXPECT_EQ(QuestHelper::SkullColor(difficulty), color) << difficulty;
        EXPECT_EQ(QuestHelper::SkullCount(difficulty), count) << difficulty;
    }
}
