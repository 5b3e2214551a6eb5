#include <set>

#include "engine/core/random.h"
#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_sprite.h"
#include "game/enemies/actions/line_attack_action.h"
#include "tests/bosses/fight.h"

// シュンシュン, the kettle who whistles and serves tea.

// He leans over the party's half of the road, then whistles with his spout upright. One steps aside or leaps, then
// leaps.
TEST(BossFights, HisSpoutTellsWhereTheSteamComes)
{
    struct Case {
        std::string name;
        std::vector<double> leaps;
        bool stepsAside, isHurt;
    };
    for (const auto& [name, leaps, stepsAside, isHurt] :
         std::initializer_list<Case>{{"stands", {}, false, true},
                                     {"leaps with the short one", {0.1}, false, true},
                                     {"leaps once", {1.8}, false, true},
                                     {"leaps with each long one", {1.8, 3.3}, false, false},
                                     {"steps aside", {}, true, true},
                                     {"steps aside, then leaps", {3.3}, true, false}}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9005001");
        StandOn(1);
        fight.WaitForPlay();
        const auto& movement = *fight.boss->LaneMovement();
        const auto left = LaneOffsetTo(0, movement);
        ASSERT_TRUE(left);
        const auto action = fight.Behaviour().GetSkillAction("Whistles")->Get<LineAttackAction>();
        fight.Play("Whistles", action->CreateParam({{*left, 1, 2, 3, 0, 0.65f}, {*left, 1, 4, 3, 2, 2.15f}}));
        if (stepsAside) StandOn(2);
        LeapAt(course, leaps, 4);
        EXPECT_EQ(HasLostLife(), isHurt) << name;
    }
}

// Tea is served on the other half of the road, and before it is there he blows over the party's. Who leaves it has to
// leap over what boils over; who is busy is waited for.
TEST(BossFights, WhoTakesWhatIsServedIsSpared)
{
    struct Case {
        std::string name;
        bool drinks, leaps, isBusy;
    };
    for (const auto& [name, drinks, leaps, isBusy] :
         std::initializer_list<Case>{{"goes for it", true, false, false},
                                     {"is busy there", true, false, true},
                                     {"stays", false, false, false},
                                     {"stays and leaps", false, true, false}}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9005001");
        fight.WaitForPlay();
        StandOn(1);
        fight.Play("ServeLeft");
        const auto wave = fight.Behaviour().GetSkillAction("Special")->Self().Find("AoEObj");
        bool boilsOver = false, looksFirst = false, isStruck = false;
        fight.OnMotion([&](const std::string& motion) {
            looksFirst |= motion == "cold" && !boilsOver;
            if (motion == "pleased") EXPECT_TRUE(course.World().FindAll<WarningArea>(false).empty()) << "he blows yet";
        });
        for (int i = 0; i < 70; ++i) {
            if (i == 10 && drinks) StandOn(2);
            if (i == 25 && leaps) course.Run().Events.JumpEvent.OnNext();
            if (isBusy && (i == 28 || i == 40)) course.Run().PlayerControlForbid(RunHolder::Act, i == 28);
            course.Pass(0.1s);
            boilsOver |= wave->IsActive();
            if (!boilsOver) isStruck = HasLostLife();
        }
        EXPECT_EQ(boilsOver, !drinks) << name;
        EXPECT_EQ(looksFirst, !drinks) << name;
        EXPECT_EQ(isStruck, !drinks && !leaps) << name;
    }
}

// What is left of his fire comes out of his spout: one leaps. Blows on his shields turn it down. Whoever is through
// with them has put it out: he is glad, and nothing comes any more.
TEST(BossFights, BlowsTurnHisFireDown)
{
    struct Case {
        bool strikes, isThrough, leaps;
    };
    std::vector<int> lost;
    std::vector<float> widths;  // of what it comes over
    for (const auto& [strikes, isThrough, leaps] :
         std::initializer_list<Case>{{}, {.strikes = true}, {.strikes = true, .isThrough = true}, {.leaps = true}}) {
        EnemyCourse course;
        course.Begin();
        LiveLong();
        const Fight fight(course, "EMY9005001");
        fight.WaitForPlayAtShields(course);
        if (!strikes) StrikeNobody();
        Refill();
        bool isGlad = false;
        fight.OnMotion([&](const std::string& motion) { isGlad |= motion == "saved"; });
        widths.push_back(0);
        fight.Play("Simmer");
        for (int i = 0; i < 85; ++i) {
            const auto red = LanesOf<WarningArea>();
            float width = 0;
            for (const auto& mark : course.World().FindAll<WarningArea>(false)) width += mark->Width;
            widths.back() = std::max(widths.back(), width);
            if (strikes && !red.empty()) StandOn(*red.begin());
            if (strikes && red.empty()) StrikeFirstShield(fight);
            for (const auto& shield : fight.Shields()) {  // the last one holds until he is done
                if (isThrough && i == 25) shield->AddValue(shield->Left() - WeaknessPoint::Sliver);
            }
            if (leaps && (i == 53 || i == 68)) course.Run().Events.JumpEvent.OnNext();
            course.Pass(0.1s);
        }
        lost.push_back(course.Run().MaxHp.Value() - course.Run().Hp.Value());
        EXPECT_EQ(isGlad, isThrough);
    }
    EXPECT_GT(widths[0], widths[1]);
    EXPECT_GT(lost[0], 0);
    EXPECT_GT(lost[1], 0);
    EXPECT_EQ(lost[2], 0);
    EXPECT_EQ(lost[3], 0);
}

// From the right.
TEST(BossFights, EachFlameThatIsOutFreesItsLane)
{
    for (const int lane : {0, 2, 3}) {
        EnemyCourse course;
        course.Begin();
        LiveLong();
        const Fight fight(course, "EMY9005001");
        fight.WaitForPlayAtShields(course);
        fight.Play("Simmer");
        const auto freed = fight.Behaviour().GetSkillAction("Simmer")->Self().Find("Freed/Lane4");
        for (int i = 0; i < 45 && !freed->IsActive(); ++i) {
            StrikeFirstShield(fight);
            course.Pass(0.1s);
        }
        ASSERT_TRUE(freed->IsActive());
        StrikeNobody();
        StandOn(lane);
        Refill();
        course.Pass(7s);
        EXPECT_EQ(HasLostLife(), lane != 3) << lane;
    }
}

// Of a trick, for somebody on a lane who goes to the next one when the ground has told of it.
static bool IsHurtBy(const std::string& trick, int lane, int next, double told)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9005001");
    fight.WaitForPlay();
    StandOn(lane);
    course.Pass(0.1s);
    Refill();
    fight.Play(trick);
    course.Pass(std::chrono::duration<double>(told));
    StandOn(next);
    course.Pass(1.5s);
    return HasLostLife();
}

// From wherever one stands a step towards the middle is enough.
TEST(BossFights, APlateForTwoLeavesAStepToTheMiddle)
{
    for (int lane = 0; lane < 4; ++lane) {
        EXPECT_TRUE(IsHurtBy("RefillLid", lane, lane, 0.8)) << lane;
        EXPECT_FALSE(IsHurtBy("RefillLid", lane, lane < 2 ? lane + 1 : lane - 1, 0.8)) << lane;
    }
}

// Whoever has stayed when nothing comes out of him has something of it, until his lid tells that it will come after
// all.
TEST(BossFights, BlowsCountTwiceWhileHeFizzles)
{
    EnemyCourse course;
    course.Begin();
    LiveLong();
    const Fight fight(course, "EMY9005001");
    fight.WaitForPlayAtShields(course);
    const auto shield = fight.Shields().front();
    const auto strike = [&](const std::string& motion) {
        fight.boss->Self().GetInChildren<SkeletonAnimationController>()->PlayAction(motion, 1);
        StrikeFirstShield(fight);
        const float before = shield->Count();
        for (int i = 0; i < 60 && shield->Count() == before; ++i) course.Pass(1s / 60.0);
        return shield->Count() - before;
    };
    const float usual = strike("cold");
    ASSERT_GT(usual, 0);
    EXPECT_FLOAT_EQ(strike("fizzle"), 2 * usual);
    EXPECT_FLOAT_EQ(strike("cold"), usual);
    fight.boss->Self().GetInChildren<SkeletonAnimationController>()->PlayAction("peers-left", 1);
    for (const float times : {2, 1, 1}) {
        course.Pass(0.4s);
        EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), times);
    }
}

// Once he has been heard, with one whistle and with two, the ground tells later, and still tells how long it takes.
TEST(BossFights, WhoKnowsTheWhistleIsToldLaterByTheGround)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9005001");
    fight.WaitForPlay();
    // Whoever has only stepped aside until then is told early how to leap.
    for (const auto& [trick, lanes, blow, told] : {std::tuple("Whistles", std::int16_t{2}, 1.5, 1.25),
                                                   {"Whistles", 2, 1.5, 1.25},
                                                   {"Whistles", 2, 1.5, 0.5},
                                                   {"Whistles", 4, 1.5, 1.25},
                                                   {"Whistles", 4, 1.5, 0.5},
                                                   {"SecondWind", 4, 2.15, 1.1},
                                                   {"SecondWind", 4, 2.15, 0.6}}) {
        const auto action = fight.Behaviour().GetSkillAction(trick)->Get<LineAttackAction>();
        fight.Play(trick, action->CreateParam({{.LineOffset = 1, .Width = lanes, .Depth = 3, .ActionIndex = 2}}));
        course.Pass(std::chrono::duration<double>(blow - 0.1 - told));
        EXPECT_TRUE(course.World().FindAll<WarningArea>(false).empty()) << told;
        course.Pass(0.2s);
        const auto marks = course.World().FindAll<WarningArea>(false);
        ASSERT_EQ(marks.size(), 1) << told;
        EXPECT_NEAR(marks.front()->StrikesAfter, told, 0.01);
        EXPECT_EQ(fight.boss->Self().Find("ActionPlayer/HotSpout")->IsActive(), marks.front()->IsHeavy());
        course.Pass(4s);
    }
}

// Everybody gets to leap over what follows his first breath. Later it may come from the side.
TEST(BossFights, HisFirstBreathEndsWithHisSpoutUp)
{
    for (int i = 0; i < 5; ++i) {
        WatchedCourse course;
        const Fight fight(course, "EMY9005001");
        fight.WaitForPlay();
        StandOn(i % 4);
        std::string blow;
        fight.OnMotion([&](const std::string& motion) {
            if (motion.starts_with("blow")) blow = motion;
        });
        for (int drawn = 0; drawn < i; ++drawn) SharedRandom().Next();
        fight.Play("SecondWind");
        course.Pass(1s);
        EXPECT_EQ(blow, "blow-up");
    }
}

TEST(BossFights, TheSecondTimeOnlyTheStoolTellsWhereTheSeatIs)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9005001");
    fight.WaitForPlay();
    for (const bool isTold : {true, false}) {
        fight.Play("Flood");
        course.Pass(0.2s);
        const auto seats = course.World().FindByTag("Treat");
        ASSERT_FALSE(seats.empty());
        int gaps = 0;
        for (const auto& seat : seats) {
            const auto told = seat->Find("Told");
            gaps += told && told->IsActive();
        }
        EXPECT_EQ(gaps, isTold ? 1 : 0);
        course.Pass(5s);
    }
}

// One has to go there, and from the middle it is one step.
TEST(BossFights, AFirstSeatIsNeverWhereOneStands)
{
    for (const int lane : {1, 2}) {
        EXPECT_TRUE(IsHurtBy("Flood", lane, lane, 1.2)) << lane;
        EXPECT_FALSE(IsHurtBy("Flood", lane, 3 - lane, 1.2)) << lane;
    }
}

// Whoever has sat on it has to go after it.
TEST(BossFights, HisStoolHopsTwoLanesOn)
{
    for (const int own : {1, 2}) {
        const int first = 3 - own, second = first < 2 ? first + 2 : first - 2;
        for (const bool goesAfter : {true, false}) {
            WatchedCourse course;
            const Fight fight(course, "EMY9005001");
            fight.WaitForPlay();
            StandOn(own);
            course.Pass(0.1s);
            fight.Play("Flood");
            course.Pass(1s);
            StandOn(first);
            course.Pass(2s);
            EXPECT_FALSE(HasLostLife());
            if (goesAfter) StandOn(second);
            course.Pass(2s);
            EXPECT_NE(HasLostLife(), goesAfter) << own;
        }
    }
}

// There is a stool for each of three, and only where one stands there is none.
TEST(BossFights, ThreeSeatsLeaveOneLaneToLeave)
{
    for (int lane = 0; lane < 4; ++lane) {
        for (int next = 0; next < 4; ++next) {
            EXPECT_EQ(IsHurtBy("FloodForThree", lane, next, 1.2), next == lane) << lane << next;
        }
    }
}

// The two heroes who wait come along, and no rush hides that from anybody.
TEST(BossFights, AllThreeSitDownBeforeHeIsRushed)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9005001");
    fight.WaitForPlayAtShields(course);
    StandOn(1);
    course.Pass(0.1s);
    fight.Play("FloodForThree");
    const auto guests = [&] {
        std::set<std::string> seen;
        for (const auto& figure : course.World().FindAll<WorldFigure>(false)) {
            if (figure->Self().Parent() && figure->Self().Parent()->Name() == "Guest") seen.insert(figure->Figure);
        }
        return seen.size();
    };
    course.Pass(1.5s);
    EXPECT_EQ(guests(), 0) << "none of his seats is taken yet";
    StandOn(2);
    course.Pass(0.2s);
    EXPECT_EQ(guests(), 2);
    bool isGlad = false;
    fight.OnMotion([&](const std::string& motion) { isGlad |= motion == "hosts-three"; });
    for (int i = 0; i < 30 && !isGlad; ++i) course.Pass(0.1s);
    ASSERT_TRUE(isGlad);
    const auto rushedAfter = [&] {
        int tenths = 0;
        for (; tenths < 40 && fight.Current() != BehaviourState::Stun; ++tenths) {
            for (std::size_t i = 0; i < fight.Shields().size(); ++i) fight.Behaviour().Shields().Strike(i, 10000);
            course.Pass(0.1s);
        }
        return tenths;
    };
    EXPECT_NEAR(rushedAfter(), 15, 4);
}

// So that nobody strikes him from one spot until he falls, and whoever is safe has something to strike.
TEST(BossFights, HisLastShieldGoesToTheOtherHalfAfterEachBlowAndWaitsBehindTheSeat)
{
    EnemyCourse course;
    course.Begin();
    LiveLong();
    const Fight fight(course, "EMY9005001");
    fight.WaitForPlayAtShields(course);
    StrikeNobody();
    const auto shields = fight.Shields();
    for (std::size_t i = 1; i < shields.size(); ++i) shields[i]->AddValue(shields[i]->Left());
    const auto lane = [&] { return fight.Behaviour().Shields().Lanes().front(); };
    for (int i = 0; i < 3; ++i) {
        const int before = lane();
        fight.Play("Refill");
        course.Pass(1.2s);
        EXPECT_EQ(lane(), before) << "while he pours";
        course.Pass(0.8s);
        EXPECT_NE(lane() < 2, before < 2) << i;
    }
    for (const int own : {1, 2}) {  // his first seats are the next lane in the middle, then the edges
        StandOn(own);
        course.Pass(0.1s);
        fight.Play("Flood");
        course.Pass(0.3s);
        const auto seats = course.World().FindByTag("Treat");
        ASSERT_FALSE(seats.empty());
        const float x = seats.front()->place.WorldPosition().x;
        EXPECT_NEAR(x, (static_cast<float>(lane()) - 1.5f) * LaneWidth, 0.1f);
        course.Pass(5s);
    }
}

// People are told of his great attack when it comes, not while his fire is still too high.
TEST(BossFights, AKettlesGreatAttackIsTheSeat)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9005001");
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 50);
    std::string last;
    std::set<std::string> told;
    fight.OnMotion([&](const std::string& motion) { last = motion; });
    for (int i = 0; i < 600 && (told.empty() || fight.Current() == BehaviourState::Anger); ++i) {
        course.Pass(0.1s);
        if (fight.Behaviour().Anger().IsVented()) told.insert(last);
    }
    EXPECT_EQ(told, std::set<std::string>{"flood"});
}

// He turns to where he pours.
TEST(BossFights, HisSpoutPointsToWhoGetsTheTea)
{
    for (int own = 0; own < 4; ++own) {
        WatchedCourse course;
        const Fight fight(course, "EMY9005001");
        fight.WaitForPlay();
        StandOn(own);
        course.Pass(0.1s);
        std::string pours;
        fight.OnMotion([&](const std::string& motion) {
            if (motion.starts_with("refill")) pours = motion;
        });
        fight.Play("RefillLid");
        course.Pass(0.5s);
        EXPECT_EQ(pours.ends_with("left"), own < 2) << own;
    }
}

// He looks into his spout for a whistle that hasn't come. Where somebody strikes him meanwhile steam creeps over the
// ground, and then it comes. One step to the middle is enough.
TEST(BossFights, WhoStrikesOnWhileHeLooksIntoHisSpoutGetsTheLateWhistle)
{
    for (int lane = 0; lane < 4; ++lane) {
        const int other = lane < 2 ? 2 : 1;
        EXPECT_TRUE(IsHurtBy("LateWhistle", lane, lane, 1.0)) << lane;
        EXPECT_FALSE(IsHurtBy("LateWhistle", lane, other, 1.0)) << lane;
    }
}

// His fire is blue, and so is what he pours.
TEST(BossFights, AKettleOfWaterLooksIt)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9005001");
    fight.WaitForPlay();
    const auto pours = [&](const std::string& picture) {
        fight.Play("Refill");
        std::set<std::string> seen;
        for (int i = 0; i < 25; ++i) {
            course.Pass(0.1s);
            for (const auto& drawing : course.World().FindAll<WorldSprite>(false)) seen.insert(drawing->Picture);
        }
        return seen.contains(picture);
    };
    EXPECT_TRUE(pours("run/tea.svg"));
    fight.Behaviour().ChangeAttribute(Models::Attributes::Water);
    fight.Behaviour().OnReachedFront();
    EXPECT_TRUE(pours("run/hot_water.svg"));
    EXPECT_EQ(fight.boss->Self().GetInChildren<WorldFigure>()->Figure, "EMY9005001_water");
}

// However strong the party is: the cup that he fills up, and his three stools.
TEST(BossFights, NobodyMissesTheBestOfAKettle)
{
    using enum BehaviourState;
    WatchedCourse course;
    const Fight fight(course, "EMY9005001");
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 2);
    EXPECT_GT(fight.Behaviour().KeptLife(), fight.boss->GetMaxHP() / 4) << "a rush would fell him";
    const auto waitFor = [&](BehaviourState state) {
        for (int i = 0; i < 400 && fight.Current() != state; ++i) course.Pass(0.1s);
        return fight.Current() == state;
    };
    ASSERT_TRUE(waitFor(Outrange));
    ASSERT_TRUE(waitFor(Infight));
    int cups = 0, seats = 0;
    fight.OnMotion([&](const std::string& motion) {
        cups += motion.starts_with("refill");
        seats += motion == "flood-three";
    });
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    fight.BreakShields();
    EXPECT_TRUE(waitFor(Stun));
    EXPECT_EQ(cups, 1);
    EXPECT_EQ(seats, 1);
    EXPECT_EQ(fight.Behaviour().KeptLife(), 0);
}
