/*
 * Sets up a treasure hunt's event and quest by hand, lets a course run and checks the boss's
 * mission: how it is met or missed, and which one is drawn. The event and the quest have to be in
 * gv before the mission is decided or drawn. The last test turns to the bonus stage, its time
 * limit and its speed.
 */
#include <gtest/gtest.h>

#include "game/data/models/event.h"
#include "game/data/models/quest.h"
#include "game/state/gv.h"
#include "tests/enemies/course.h"

using namespace Orvane;

// What a treasure hunt's boss asks for is met by just enough of it, and not by a little less.
TEST(TreasureMission, IsMetByWhatItSaysWithinItsTime)
{
    using enum TreasureHunterMission;
    using enum BonusStageMissionResultType;
    // Each kind is tried with just enough and with one less. None means still open: 99 of 100 rush
    // damage may yet be bettered, while 49 percent of one's own life has failed at once. With a
    // limit of 1 second, 100 is enough after 0.1 s and too late after 1.1 s.
    const struct {
        TreasureHunterMission wanted;
        int value, seconds;  // 0: any time
        int reached;
        BonusStageMissionResultType result;
        double after = 0.1;  // seconds since the fight began
    } cases[] = {
        {DamageRush, 100, 0, 100, Success},     {DamageRush, 100, 0, 99, None},      {DamageRush, 100, 1, 100, Success},
        {DamageRush, 100, 1, 100, Failed, 1.1}, {SpecifiedMyHP, 50, 0, 50, Success}, {SpecifiedMyHP, 50, 0, 49, Failed},
        {SpecifiedBossHP, 30, 0, 30, Success},  {SpecifiedBossHP, 30, 0, 29, None},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.wanted) + " " + std::to_string(one.reached) + " of " + std::to_string(one.value));
        EnemyCourse course;
        course.Begin();
        course.Pass(1.5s);  // the way to the boss takes none of its time
        auto& run = course.Run();
        auto event = std::make_shared<Models::GameEvent>();
        event->EventType = Models::GameEventType::TreasureHunter;
        event->TreasureHunterEvent.TreasureHunterMissions = {
            {{{.WinCondition = one.wanted,
               .ConditionValue = one.value,
               .SubWinCondition = one.seconds ? TreasureHunterSubMission::TimerCount : TreasureHunterSubMission::NONE,
               .SubConditionValue = one.seconds}}}};
        auto quest = std::make_shared<Models::Quest>();
        quest->Type = Models::QuestType::TreasureHunter;
        gv::Instance().CurrentEvent = event;
        gv::Instance().SelectedQuest = quest;
        const auto boss = course.Put("EMY7001001", 25, 1, true);
        EnemyManager::Instance().Target.Set(boss);
        run.MaxHp.Set(1000);
        run.Hp.Set(1000);
        // Picks the only mission there is, instead of leaving it to the draw.
        run.BossMission.Decide(0, 0);
        // The fight's time counts from here, so the 1.5 s above don't use up a limit of 1 second.
        run.BossMission.SetBossBattleTime();
        course.Pass(std::chrono::duration<double>(one.after));

        if (one.wanted == DamageRush) run.Tallies.RushMaxDamage = one.reached;
        // With 1000 as the maximum, ten times the value is that percentage: 50 gives 500.
        if (one.wanted == SpecifiedMyHP) run.Hp.Set(10 * one.reached);
        // The value is the share of life taken, not the share left: 30 leaves the boss with 70
        // percent.
        if (one.wanted == SpecifiedBossHP) boss->ForceDamage(boss->GetMaxHP() * one.reached / 100);
        run.BossMission.SendClear(one.wanted);
        course.Frames(2);
        EXPECT_EQ(run.BossMission.Result().Value(), one.result);
        // The boss's defeat closes the mission: None turns into Failed, and a Success stays.
        run.Events.DefeatEnemyEvent.OnNext(boss.Get());  // what isn't met by now is missed
        course.Frames(2);
        EXPECT_EQ(run.BossMission.Result().Value(), one.result == Success ? Success : Failed);
    }
}

TEST(TreasureMission, IsDrawnFromThoseOfItsQuest)
{
    EnemyCourse course;
    course.Begin();
    auto& run = course.Run();
    auto event = std::make_shared<Models::GameEvent>();
    event->EventType = Models::GameEventType::TreasureHunter;
    auto& hunt = event->TreasureHunterEvent;
    // Quests and mission groups belong together by position: QST2 is second, so its missions are
    // those of the second group, with the value 20.
    hunt.QuestData = {{.QuestID = "QST1"}, {.QuestID = "QST2"}, {.QuestID = "QST3"}};
    for (const int value : {10, 20, 30}) {
        hunt.TreasureHunterMissions.push_back(
            {{{.ConditionValue = 1}, {.ConditionValue = value, .RateSelected = 5}, {.ConditionValue = 2}}});
    }
    auto quest = std::make_shared<Models::Quest>();
    quest->ID = "QST2";
    quest->Type = Models::QuestType::TreasureHunter;
    gv::Instance().CurrentEvent = event;
    gv::Instance().SelectedQuest = quest;
    // Left over from before, to show that drawing a mission clears it.
    run.Tallies.RushMaxDamage = 5;
    run.BossMission.Draw();
    course.Frames(2);
    ASSERT_TRUE(run.BossMission.Mission());
    EXPECT_EQ(run.BossMission.Mission()->ConditionValue, 20);
    EXPECT_EQ(run.Tallies.RushMaxDamage, 0);
}

// Faster than the way to the boss, and by another clock.
TEST(BonusStage, LastsAsLongAsItsMissionPromises)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(1s);
    auto& run = course.Run();
    // Sets the limit of 20 s, but it doesn't run down before StartBonusStage.
    run.Events.OnSetupBonusStage.OnNext(20);
    const float time = run.ElapsedTime();
    course.Pass(1s);
    EXPECT_EQ(run.TimeLimit.Value(), 20) << "it hasn't begun";
    run.StartBonusStage();
    const float from = run.BasePosition();
    course.Pass(2s);
    EXPECT_NEAR(run.TimeLimit.Value(), 18, 0.05f);
    // 28 in two seconds is 14 a second, against the usual 10 that returns after the end.
    EXPECT_NEAR(run.BasePosition() - from, 28, 0.5f);
    // The run's own clock has stood still since the setup, even in the second before the start.
    EXPECT_EQ(run.ElapsedTime(), time);
    run.EndBonusStage();
    EXPECT_EQ(run.BaseSpeed(), 10);
}
