/*
 * Plays rushes against a boss on an EnemyCourse and checks what they leave behind in the run.
 * StartRush sets the target, raises the start event and plays the direction; frames then carry it
 * through the Rush state, where taps count, and Finish, until EndRushAttack fires. A boss with
 * IsSpecialInvincible survives, so a test can rush him again, while a felled one leaves the rush
 * suspended until Close. Results are read from the run's tallies. The order of rushes matters,
 * since the same boss's next one differs in length and rate.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/input/input.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "engine/ui/label.h"
#include "engine/ui/touch_area.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/rush_gift.h"
#include "game/bosses/rush_wonder.h"
#include "game/combat/battlefield.h"
#include "game/combat/damage_calculator.h"
#include "game/data/models/enemy.h"
#include "game/data/models/event.h"
#include "game/data/models/quest.h"
#include "game/ingame/in_game_pause.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/ingame/rush/rush_finery.h"
#include "game/player/character.h"
#include "tests/enemies/team.h"

using namespace Orvane;
using engine::Ref;
using engine::Unit;

namespace {

AlloutDirection& OpenRush()
{
    engine::Instantiate("InGame/RushScreen");
    const auto rush = engine::Instantiate("InGame/Rush").Get<AlloutDirection>();
    rush->Initialize({}, {});
    return *rush;
}

// As the run's scene does it when a boss asks for it.
void StartRush(EnemyCourse& course, const Ref<EnemyController>& boss)
{
    // An empty boss is allowed: the parameter then carries a null entity, and the rush has to end
    // by itself.
    const InGameEvents::AlloutParameter param{.Boss = boss ? Ref<engine::Entity>(&boss->Self()) : nullptr};
    EnemyManager::Instance().Target.Set(boss);
    RunMember::Run().Events.StartRushAttack.OnNext(param);
    AlloutDirection::Instance().Play(param).Subscribe().AddTo(course);
}

constexpr float Left = 200;  // where the hand begins

// A press without a release, given straight to the touch area. It needs no frame of its own, so
// many can fall within one.
void TapOnce(EnemyCourse& course, float x = 375)
{
    course.World().FindByName("TapButton")->Get<engine::TouchArea>()->PointerDown({.position = {x, 600}});
}

// Seconds: from StartRush until taps count, how long they count in a first rush, and enough for
// the rest until the run goes on.
constexpr double UntilTaps = 0.8, TapsLast = 3, UntilAllIsOver = 6.5;

class Rush : public testing::Test {
protected:
    void SetUp() override
    {
        course.Begin();
        course.Pass(1s);
        rush = &OpenRush();
        run.Events.EndRushAttack.Subscribe([this](Unit) { ++ends; }).AddTo(course);
    }
    // Fits a test with a single rush, since it wants exactly one end. A speed of 10 is the run's
    // pace given back after the 0 of the rush, the emptied damage sum keeps the next rush from
    // starting with this one's, and z near 0 means that the character has returned from the boss.
    void ExpectTheRunToGoOn()
    {
        EXPECT_FALSE(rush->IsRush());
        EXPECT_EQ(ends, 1);
        EXPECT_FALSE(run.IsPlayerControlForbid.Value());
        EXPECT_EQ(run.BaseSpeed(), 10);
        EXPECT_EQ(DamageCalculator::GetRushAllDamage(), 0);
        EXPECT_TRUE(run.MyPlayer()->IsVisible());
        EXPECT_NEAR(run.MyPlayer()->CurrentCharacter().Place().position.z, 0, 1e-3);
    }

    EnemyCourse course;
    RunCoordinator& run = RunMember::Run();
    Ref<AlloutDirection> rush;
    // How often EndRushAttack has fired since SetUp. It is never set back, so a test with several
    // rushes must compare it with an earlier value.
    int ends = 0;
};

}

TEST_F(Rush, CountsFiftyTapsHurtsTheBossOnceAndLetsTheRunGoOn)
{
    const auto boss = course.Put("EMY7001001", 12);
    boss->IsSpecialInvincible = true;  // whatever the sum is, he takes 1 and lives
    const int life = boss->HP();
    StartRush(course, boss);
    EXPECT_EQ(run.BaseSpeed(), 0);
    course.Pass(std::chrono::duration<double>(UntilTaps));
    ASSERT_EQ(rush->GetRushState(), AlloutDirection::RushState::Rush);
    course.hand.Tap("TapButton");
    // With the hand's own tap these make 61 presses, of which 50 are counted.
    for (int i = 0; i < 60; ++i) {
        TapOnce(course);
        course.Frame();
    }
    // Taps are only summed up while they last; the damage falls in one blow at the end.
    EXPECT_EQ(boss->HP(), life);
    course.Pass(std::chrono::duration<double>(UntilAllIsOver));
    EXPECT_EQ(run.Tallies.RushAttackCounts, std::vector<int>{50});
    EXPECT_EQ(run.Tallies.RushDamageList, std::vector<int>{1});
    EXPECT_EQ(boss->HP(), life - 1);
    // Whatever the blows did to his shape has to be undone, or he would go on squeezed or
    // stretched.
    EXPECT_EQ(boss->MotionController()->Get<engine::WorldFigure>()->Stretch, engine::Vector2(1, 1));
    ExpectTheRunToGoOn();
}

// Whoever still looks at the hand loses nothing by it, for a while.
TEST_F(Rush, WaitsForTheFirstTapBeforeItsTimeRuns)
{
    for (const auto& [waits, isOver] : {std::pair(0.8, false), {1.5, true}}) {
        // A new boss for each round, because a second rush against the same one would be shorter
        // and spoil the sums below.
        const auto boss = course.Put("EMY7001001", 12);
        boss->IsSpecialInvincible = true;
        StartRush(course, boss);
        while (rush->GetRushState() != AlloutDirection::RushState::Rush) course.Frame();
        course.Pass(std::chrono::duration<double>(waits));
        TapOnce(course, Left);
        // After a wait of 0.8 the second tap comes 3.7 seconds into the state and still counts, so
        // the 3 seconds began with the first tap. After 1.5 it comes at 4.4 and is lost: by then
        // the time had begun without a tap.
        course.Pass(std::chrono::duration<double>(TapsLast - 0.1));
        TapOnce(course);
        while (rush->IsRush()) course.Pass(0.1s);
        EXPECT_EQ(run.Tallies.RushAttackCounts.back(), isOver ? 1 : 2) << waits;
        course.Pass(1s);
    }
}

TEST_F(Rush, LetsOneTapMoreDropWhatHangsOverTheBoss)
{
    const auto boss = course.Put("EMY7001001", 12);
    boss->IsSpecialInvincible = true;
    StartRush(course, boss);
    course.Pass(std::chrono::duration<double>(UntilTaps));
    TapOnce(course, Left);
    // The first tap started the clock, so 3.1 seconds later the time for counting is over, though
    // the state is still Rush.
    course.Pass(std::chrono::duration<double>(TapsLast + 0.1));
    TapOnce(course);  // who drums hasn't seen it yet
    course.Pass(0.3s);
    // The tap that came right after the end must be passed over; had it been taken, the state
    // would have changed by now.
    EXPECT_EQ(rush->GetRushState(), AlloutDirection::RushState::Rush);
    TapOnce(course);
    course.Pass(0.1s);
    EXPECT_EQ(rush->GetRushState(), AlloutDirection::RushState::Finish);
    // Neither late tap is counted: one is ignored, the other only hastens the finish.
    EXPECT_EQ(run.Tallies.RushAttackCounts, std::vector<int>{1});
}

// A kettle is held until he is full. A key that comes after another one lets go as well. When to do that is said until
// one has done it once.
TEST_F(Rush, CountsAHeldThumbForMoreThanATap)
{
    const auto strike = [&](bool isByKey, bool isBegin) {
        // A key has no release here, so isBegin plays no part: the first press begins the hold and
        // the second ends it.
        if (isByKey) return engine::Input::Current().PressKey(engine::Key::Space);
        const auto button = course.World().FindByName("TapButton")->Get<engine::TouchArea>();
        const engine::PointerEvent finger{.id = 1, .position = {375, 600}};
        isBegin ? button->PointerDown(finger) : button->PointerUp(finger);
    };
    // The thumb has to come first. Its good hold is what silences the hints, and the round by key
    // expects them silent.
    for (const bool isByKey : {false, true}) {
        SCOPED_TRACE(isByKey);
        const auto kettle = course.Put("EMY9005001", 12);
        kettle->IsSpecialInvincible = true;
        StartRush(course, kettle);
        while (rush->GetRushState() != AlloutDirection::RushState::Rush) course.Frame();
        const auto words = course.World().FindByName("Words")->Get<engine::Label>();
        const auto call = words->Text();
        strike(isByKey, true);
        course.Pass(0.2s);
        EXPECT_EQ(words->Text(), isByKey ? call : "まって……");
        // 0.2 and 0.42 make 0.62 seconds of holding, by which he is full and the hint changes from
        // waiting to letting go.
        course.Pass(0.42s);
        EXPECT_EQ(words->Text(), isByKey ? call : "いま！");
        strike(isByKey, false);
        EXPECT_EQ(words->Text(), call);
        while (rush->IsRush()) course.Pass(0.1s);
        // One for the press and eight for letting go when he is full, the same sum that RushThumb
        // gives when Begin is told 8.
        EXPECT_EQ(run.Tallies.RushAttackCounts.back(), 9);
        course.Pass(1s);
    }
}

TEST_F(Rush, AsksWhoeverIsLearningItOnlyToDrum)
{
    // Reads the manner from the master data alone, without a rush. front() needs a boss with at
    // least one bout.
    const auto first = [](const char* boss) {
        return MannerOf(*MasterLoader::GetMaster<Models::Enemy>(boss)).Bouts.front().Thumb;
    };
    EXPECT_EQ(first("EMY9001004"), ThumbWay::Drum);
    EXPECT_NE(first("EMY9001001"), ThumbWay::Drum);
}

// It is full just before the time ends for a good thumb, and never for a slow one. It changes no damage.
TEST_F(Rush, HangsMoreOnTheBossTheFasterOneTaps)
{
    const auto boss = course.Put("EMY7001001", 12);
    boss->IsSpecialInvincible = true;
    const auto finery = rush->Self().GetInChildren<RushFinery>();
    // This rush isn't measured. It uses up the longer first one, so that the three below can be
    // compared.
    StartRush(course, boss);  // the later ones are equally long
    while (rush->IsRush()) course.Pass(0.1s);
    course.Pass(1s);
    struct Thumb {
        double each;  // seconds
        int least, most;
    };
    for (const auto& [each, least, most] : {Thumb{0.15, 6, 6}, Thumb{0.3, 2, 4}, Thumb{1.5, 0, 1}}) {
        SCOPED_TRACE(each);
        StartRush(course, boss);
        while (rush->GetRushState() != AlloutDirection::RushState::Rush) course.Frame();
        // Within 1.7 seconds a tap each 0.15 makes 12, each 0.3 makes 6 and each 1.5 makes 2. The
        // count is read after the last pause, 1.8 seconds in for the first two thumbs and 3 for
        // the slow one.
        for (double passed = 0; passed < 1.7; passed += each) {
            TapOnce(course);
            course.Pass(std::chrono::duration<double>(each));
        }
        EXPECT_GE(finery->Count(), least);
        EXPECT_LE(finery->Count(), most);
        while (rush->IsRush()) course.Pass(0.1s);
        // Nothing may stay hanging on him, or the next thumb would start with this one's count.
        EXPECT_EQ(finery->Count(), 0);
        course.Pass(1s);
    }
}

// The later ones are short: the skill ends when all stand before him.
TEST_F(Rush, KeepsThePartyInTheMiddleWhoseSkillWasUnderWay)
{
    const auto boss = course.Put("EMY7001001", 12);
    boss->IsSpecialInvincible = true;
    StartRush(course, boss);
    while (ends == 0) course.Pass(0.1s);
    const auto& hero = run.MyPlayer()->CurrentCharacter();
    course.Pass(1s);
    run.MyPlayer()->Get<IParty>()->AdjustActionSkillTime(-1, 0);
    // Moved aside first, so that standing at the boss's x in the end is the work of the rush and
    // not of where the hero happened to run.
    for (int i = 0; i < 3; ++i) {
        run.Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Right);
        course.Pass(0.4s);
    }
    run.Events.ActivateSkillEvent.OnNext();
    course.Pass(0.2s);
    // This check and the two after the start keep the last one meaningful: the skill must be under
    // way when the rush begins and over while taps count.
    ASSERT_TRUE(hero.IsActivatingSkill().Value());
    StartRush(course, boss);
    course.Pass(2s);
    ASSERT_EQ(rush->GetRushState(), AlloutDirection::RushState::Rush);
    ASSERT_FALSE(hero.IsActivatingSkill().Value());
    EXPECT_NEAR(hero.Place().WorldPosition().x, boss->Place().WorldPosition().x, 0.01);
}

TEST_F(Rush, BringsWhoIsAloneBackToHisLane)
{
    const auto boss = course.Put("EMY7001001", 12);
    boss->IsSpecialInvincible = true;
    for (const int lane : {3, 1}) {
        run.MyPlayer()->ForceChangeLaneRushFinish(lane);
        // `ends` grows over both rounds, so the wait is for a change and not for a certain number.
        const int before = ends;
        StartRush(course, boss);
        while (ends == before) course.Pass(0.1s);
        EXPECT_EQ(run.MyPlayer()->CurrentLaneIndex(), lane);
        course.Pass(1s);
    }
}

TEST_F(Rush, UndoesEverythingWithoutABoss)
{
    StartRush(course, {});
    // One second is far less than a usual rush takes. Without a boss the end is still announced,
    // once, and control and speed come back.
    course.Pass(1s);
    ExpectTheRunToGoOn();
}

TEST_F(Rush, LetsNobodyStrikeWhileALessonThatFollowsItIsRead)
{
    // Put in the player's own lane, where he would be struck if anybody were still allowed to.
    const auto boss = course.Put("EMY7001001", 12, run.MyPlayer()->CurrentLaneIndex());
    boss->IsSpecialInvincible = true;
    InGamePause lesson;
    lesson.Initialize(run, [](const auto&) {});
    // Pauses from within the end event itself, so no frame lies between the end of the rush and
    // the lesson in which a blow could fall.
    run.Events.EndRushAttack.Subscribe([&](Unit) { lesson.IsPause.Set(true); }).AddTo(course);
    StartRush(course, boss);
    // Far longer than the rush, so what is compared below is measured well inside the pause.
    course.Pass(20s);
    ASSERT_EQ(ends, 1);
    const int life = boss->HP();
    const float way = run.Mileage();
    course.Pass(5s);
    EXPECT_EQ(boss->HP(), life);
    EXPECT_EQ(run.Mileage(), way);
    EXPECT_TRUE(run.IsPlayerControlForbid.Value());

    // Speed and control must return at once; no frame passes before they are checked.
    lesson.IsPause.Set(false);
    EXPECT_EQ(run.BaseSpeed(), 10);
    EXPECT_FALSE(run.IsPlayerControlForbid.Value());
}

// The first word about a treasure hunt's mission decides, and a boss who falls says no.
TEST_F(Rush, MeetsTheMissionThatAsksForItAlsoWhenItFellsTheBoss)
{
    auto event = std::make_shared<Models::GameEvent>();
    event->EventType = Models::GameEventType::TreasureHunter;
    // With a condition of 1 the smallest damage will do, so the result hangs on whether the damage
    // or the fall is reported first.
    event->TreasureHunterEvent.TreasureHunterMissions = {
        {{{.WinCondition = TreasureHunterMission::DamageRush, .ConditionValue = 1}}}};
    auto quest = std::make_shared<Models::Quest>();
    quest->Type = Models::QuestType::TreasureHunter;
    gv::Instance().CurrentEvent = event;
    gv::Instance().SelectedQuest = quest;
    // Decide is handed neither event nor quest, so both are put in place before it is called.
    run.BossMission.Decide(0, 0);
    run.BossMission.SetBossBattleTime();
    StartRush(course, course.Put("EMY7001001", 12, 1, true));
    course.Pass(std::chrono::duration<double>(UntilTaps));
    TapOnce(course);
    course.hand.Tap("SkipButton");
    course.Pass(5s);
    EXPECT_EQ(run.BossMission.Result().Value(), BonusStageMissionResultType::Success);
}

TEST_F(Rush, IsCalledOffWhenTheBossIsGone)
{
    const auto boss = course.Put("EMY7001001", 12);
    StartRush(course, boss);
    course.Pass(std::chrono::duration<double>(UntilTaps));
    // Removed rather than felled, so no damage or Close is to be waited for: the rush must give
    // the run back within a second.
    boss->DestroySelf();
    course.Pass(1s);
    ExpectTheRunToGoOn();
}

TEST_F(Rush, CreditsTenTapsToWhoSkipsAndWaitsToBeClosedWhenTheBossFell)
{
    const auto boss = course.Put("EMY7001001", 12);
    StartRush(course, boss);
    course.Pass(std::chrono::duration<double>(UntilTaps));
    TapOnce(course);
    course.hand.Tap("SkipButton");
    course.Pass(5s);
    ASSERT_EQ(run.Tallies.RushDamageList.size(), 1u);
    // The fallen boss may be gone by now, leaving the Ref empty; the bound is then a plain 130,
    // since his full life can't be asked for any more.
    EXPECT_GE(run.Tallies.RushDamageList.front(), boss ? boss->GetMaxHP() : 130);
    // A fall holds everything in between: the rush is suspended, control stays forbidden and no
    // end is announced until Close.
    EXPECT_TRUE(rush->WasSuspend().Value());
    EXPECT_TRUE(run.IsPlayerControlForbid.Value());
    EXPECT_EQ(ends, 0);
    rush->Close(true);
    course.Pass(1s);
    ExpectTheRunToGoOn();
}

TEST_F(Rush, GivesTheOneThatFellsHimTheTimeOfTheFirst)
{
    const auto boss = course.Put("EMY7001001", 12);
    const auto lasts = [&](bool fells) {
        boss->IsSpecialInvincible = !fells;
        StartRush(course, boss);
        const auto waitWhile = [&](auto is) {
            // Bounded, so that a rush that gets stuck fails the checks below instead of running
            // forever.
            for (int i = 0; i < 600 && is(); ++i) course.Frame();
        };
        waitWhile([&] { return rush->GetRushState() != AlloutDirection::RushState::Rush; });
        // The tap starts the rush's clock, so the time is measured from here and not from when the
        // state began.
        TapOnce(course, Left);
        const double began = engine::Time().game;
        waitWhile([&] { return rush->GetRushState() == AlloutDirection::RushState::Rush; });
        const double seconds = engine::Time().game - began;
        // IsRush alone wouldn't do: the rush that fells him stops at WasSuspend and goes no
        // further without Close.
        waitWhile([&] { return rush->IsRush() && !rush->WasSuspend().Value(); });
        return seconds;
    };
    const double first = lasts(false);
    // The order of the calls is the test: this is the second rush, more than a second shorter than
    // the first, and the one after it fells him and gets the full time again.
    EXPECT_LT(lasts(false), first - 1);
    EXPECT_NEAR(lasts(true), first, 0.1);
}

// Else whoever needs more rushes would be praised the more, and whoever taps well would hear what was left of him.
TEST_F(Rush, TellsOfTheOneThatFellsHimWhatWasTapped)
{
    const auto tell = [&](int before, int taps) {
        const auto boss = course.Put("EMY7001001", 12);
        const auto waitWhile = [&](auto is) {
            for (int i = 0; i < 900 && is(); ++i) course.Frame();
        };
        // Spares him `before` times and fells him with the next: tell(1, 40) fells him in the
        // second rush, tell(4, 40) in the fifth.
        for (int i = 0; i <= before; ++i) {
            boss->IsSpecialInvincible = i < before;
            StartRush(course, boss);
            waitWhile([&] { return rush->GetRushState() != AlloutDirection::RushState::Rush; });
            for (int tap = 0; tap < taps; ++tap) TapOnce(course);
            waitWhile([&] { return rush->IsRush() && !rush->WasSuspend().Value(); });
        }
        auto text = course.World().FindByName("TotalDamageText")->Get<engine::Label>()->Text();
        // stof stops at a comma: "12,345" would be read as 12.
        std::erase(text, ',');
        // Lets go of the suspended rush, so that the next call can begin with a new boss.
        rush->Close(true);
        course.Pass(1s);
        return std::stof(text);
    };
    const float second = tell(1, 40);
    // The rate grows with each rush against him, yet the figure shown must stay about the same for
    // 40 taps; with 20 it must be about half.
    EXPECT_NEAR(tell(4, 40) / second, 1, 0.3);
    EXPECT_NEAR(tell(4, 20) / second, 0.5, 0.2);
}

TEST_F(Rush, EndsWithWhatTheBossBrings)
{
    const auto boss = course.Put("EMY7001001", 12);
    boss->IsSpecialInvincible = true;
    for (const char* name : {"Pillow", "Blanket"}) {
        // Hung under the boss as his own finishes, in the order in which they are to be used.
        auto& own = course.World().Clone(*rush->Self().Find("FinishWonder"), &boss->Self());
        own.SetName(name);
    }
    // The first rush takes the first of them, the second the next, and when there are no more the
    // last one is repeated.
    for (const std::string expected : {"Pillow", "Blanket", "Blanket"}) {
        StartRush(course, boss);
        std::set<std::string> fallen;
        while (rush->IsRush()) {
            course.Pass(0.1s);
            // Looked for throughout the rush, as a wonder needn't be there any more at its end.
            // The set must hold a single name, so neither the other one nor the rush's own
            // FinishWonder may appear.
            for (const auto& wonder : course.World().FindAll<RushWonder>(false)) fallen.insert(wonder->Self().Name());
        }
        EXPECT_EQ(fallen, std::set{expected});
    }
}

// Whoever hears "turn south!" sees him turn. Until then he is only spun.
TEST_F(Rush, KeepsTheBestForTheOneThatFellsHim)
{
    const auto boss = course.Put("EMY9006001", 12);
    auto& tricks = boss->Self().Get<BossCustomizableBehaviour>()->Tricks();
    for (const bool fells : {false, false, true}) {
        boss->IsSpecialInvincible = !fells;
        if (fells) {
            tricks.Follow(true);
            // Leaves him a tenth of his full life: at 1000 of 1000 he takes 900 and keeps 100, so
            // that the rush surely fells him.
            boss->ForceDamage(boss->HP() - boss->GetMaxHP() / 10);
        }
        StartRush(course, boss);
        while (rush->GetRushState() != AlloutDirection::RushState::Rush) course.Frame();
        const auto call = course.World().FindByName("Words")->Get<engine::Label>()->Text();
        EXPECT_EQ(call, fells ? "南を むけ！" : "まわせ！ まわせ！");
        std::set<std::string> fallen;
        // At most 8 seconds, because the rush that fells him waits for a Close that doesn't come
        // here.
        for (int i = 0; i < 80 && rush->IsRush(); ++i) {
            course.Pass(0.1s);
            for (const auto& wonder : course.World().FindAll<RushWonder>(false)) fallen.insert(wonder->Self().Name());
        }
        EXPECT_EQ(fallen, std::set<std::string>{fells ? "Compass" : "Chick"});
    }
}

TEST_F(Rush, CountsForMoreEachTimeUntilAnotherBossComes)
{
    const auto rates = [&](const Ref<EnemyController>& boss) {
        boss->IsSpecialInvincible = true;
        StartRush(course, boss);
        // The rate is settled as soon as the rush has started, so it can be read and the rush
        // stopped without a frame.
        const float rate = rush->GetAttackRateOneTap();
        rush->StopRush();
        return rate;
    };
    const auto boss = course.Put("EMY7001001", 12);
    const float first = rates(boss), second = rates(boss), third = rates(boss);
    EXPECT_GT(second, first);
    EXPECT_GT(third, second);
    // Of the same kind, but another one: the growth belongs to the single boss, and the rate falls
    // back to exactly the first.
    EXPECT_EQ(rates(course.Put("EMY7001001", 12)), first);
}

// Whoever has to find a beat first gets the time for it, and hurts him no more by that.
TEST_F(Rush, LastsLongerTheSecondTimeWhereOneKeepsTime)
{
    struct Second {
        float seconds = 0, rate = 0;
    };
    const auto second = [&](const std::string& id) {
        const auto boss = course.Put(id, 12);
        boss->IsSpecialInvincible = true;
        StartRush(course, boss);
        // A rush stopped at once still counts as his first, so the next one is his second.
        rush->StopRush();
        StartRush(course, boss);
        const auto isTapped = [&] { return rush->GetRushState() == AlloutDirection::RushState::Rush; };
        while (!isTapped()) course.Frame();
        Second found{.rate = rush->GetAttackRateOneTap()};
        // Nobody taps, so this is how long the state lasts by itself, in steps of 0.05 seconds.
        for (; isTapped(); found.seconds += 0.05f) course.Pass(0.05s);
        rush->StopRush();
        return found;
    };
    const auto usual = second("EMY7001001"), timed = second("EMY9008001");
    EXPECT_GT(timed.seconds, usual.seconds + 1);
    // Time and rate are weighed together. If the usual one had 2 seconds at a rate of 3, which is
    // 6, then one of 3.5 seconds might have a rate of 1.88 at most, for 6.6.
    EXPECT_LT(timed.rate * timed.seconds, usual.rate * usual.seconds * 1.1f);
}

TEST_F(Rush, CountsForMoreWithAGift)
{
    const auto boss = course.Put("EMY7001001", 12);
    boss->IsSpecialInvincible = true;
    auto& gift = course.World().NewEntity("Gift", &boss->Self());
    gift.Add<RushGift>()->Times = 1.5f;
    for (const bool isThere : {true, false}) {
        gift.SetActive(isThere);
        StartRush(course, boss);
        // The battlefield's rate has the gift in it and the rush's own hasn't. Their quotient is
        // compared because the rate itself grows from the first round to the second.
        EXPECT_FLOAT_EQ(Own<Battlefield>().AttackRateOneTap / rush->GetAttackRateOneTap(), isThere ? 1.5f : 1.0f);
        rush->StopRush();
    }
}

TEST(RushOfATeam, AddsUpWhatAllDidAndWaitsLongForNobodyWhoIsLost)
{
    enum class Guest { Taps, Leaves, FallsSilent };
    for (const auto guest : {Guest::Taps, Guest::Leaves, Guest::FallsSilent}) {
        SCOPED_TRACE(static_cast<int>(guest));
        Team team;
        std::int32_t id = 0;
        team.Each([&](EnemyCourse& course) {
            OpenRush();
            const auto enemies = EnemyManager::Instance().EnemyList();
            ASSERT_FALSE(enemies.empty());
            // The first player's last enemy is chosen for all; the others look up the same view by
            // its ID, so that they rush one boss and not each his own. 0 means that none is chosen
            // yet.
            if (id == 0) id = enemies.back()->View().ID();
            const auto* view = course.Run().Netplay().Find(id);
            ASSERT_TRUE(view);
            const auto boss = view->Get<EnemyController>();
            boss->IsSpecialInvincible = true;
            StartRush(course, boss);
        });
        team.Pass(UntilTaps);
        std::vector<int> sums;
        for (int i = 0; i < 20; ++i) {
            team.Each([](EnemyCourse& course) { TapOnce(course); });
            team.Pass(0.05);
        }
        if (guest == Guest::Leaves) {
            team.rooms.members[1]->client.Leave();
            team.Pass(1);
        }
        const auto pass = [&](double seconds) {
            guest == Guest::FallsSilent ? team.PassAlone(seconds) : team.Pass(seconds);
        };
        // Who leaves has already taken 1 second above, so 2.2 more bring him to the same 3.2 as
        // the others.
        pass(guest == Guest::Leaves ? 2.2 : 3.2);  // all have ended by then, and nobody has forgotten it yet
        team.Each([&](EnemyCourse&) { sums.push_back(DamageCalculator::GetRushAllDamage()); });
        EXPECT_GT(sums[0], 0);
        // Equal sums are asked for only where both stay in touch; else the first player's must
        // merely not be lost.
        if (guest == Guest::Taps) EXPECT_EQ(sums[0], sums[1]);
        // Silence is noticed later than a farewell, so it gets 8 seconds instead of 5, but it may
        // not hold up the rush for good.
        pass(guest == Guest::FallsSilent ? 8 : 5);
        // The statics below answer for the engine whose turn it is, here the first player's.
        const engine::Engine::Turn turn(team.courses[0]->Engine());
        EXPECT_FALSE(AlloutDirection::Instance().IsRush());
        // One entry for the whole team: the blow falls once, not once for each player.
        EXPECT_EQ(RunMember::Run().Tallies.RushDamageList, std::vector<int>{1});
        EXPECT_FALSE(RunMember::Run().IsPlayerControlForbid.Value());
    }
}
