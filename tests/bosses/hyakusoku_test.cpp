#include "game/bosses/actions/lane_attack_action.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/attacks/line_attack_object.h"
#include "game/player/player_hits.h"
#include "tests/bosses/fight.h"

// ヒャクソク, who knits and turns a rope.

// He knits for the second lane: that piece hangs from his needles, and the others are gaps. The third one comes later,
// when he turns it over.
TEST(BossFights, WhatComesAlongTheLanesIsForetold)
{
    for (const int lane : {1, 3}) {
        EnemyCourse course;
        course.Begin();
        StrikeNobody();
        const Fight fight(course, "EMY9007001");
        StandOn(lane);
        fight.WaitForPlay();
        const auto action = fight.Behaviour().GetSkillAction("Rib");
        fight.Play("Rib", action->Get<LaneAttackAction>()->CreateParam({{}, {.LaneOffset = 1, .LaneDelay = 1.1f}}));
        course.Pass(0.6s);
        Refill();
        const auto omen = action->Self().Find("Omen");
        EXPECT_TRUE(omen->IsActive());
        for (int i = 0; i < 4; ++i) {
            const auto number = std::to_string(i + 1);
            EXPECT_EQ(omen->Find("Struck/Piece" + number)->IsActive(), i == 1) << i;
            EXPECT_EQ(omen->Find("Free/Gap" + number)->IsActive(), i != 1) << i;
        }
        EXPECT_FALSE(IsPartyWarned());
        course.Pass(2.55s);
        EXPECT_FALSE(omen->IsActive());
        EXPECT_FALSE(course.World().FindAll<StayLaneAttackObject>().empty());
        StandOn(1);  // its ball has passed, and what lies there is wool
        course.Pass(0.3s);
        EXPECT_EQ(HasLostLife(), lane == 1);
    }
}

// He turns it over and back again: where a scarf lies one is safe, until it is pulled away.
TEST(BossFights, ASoftLaneIsStruckAgainWhenHeTurnsBack)
{
    EnemyCourse course;
    course.Begin();
    StrikeNobody();
    const Fight fight(course, "EMY9007001");
    StandOn(3);
    fight.WaitForPlay();
    const auto action = fight.Behaviour().GetSkillAction("Rib");
    fight.Play("Rib", action->Get<LaneAttackAction>()->CreateParam(
                          {{}, {.LaneOffset = 1, .LaneDelay = 1.3f}, {.LaneDelay = 2.6f}}));
    course.Pass(3.15s);
    Refill();
    StandOn(1);
    course.Pass(0.9s);
    EXPECT_FALSE(HasLostLife());
    const auto omen = action->Self().Find("Omen");
    EXPECT_TRUE(omen->Find("Struck/Piece2")->IsActive());
    EXPECT_FALSE(omen->Find("Struck/Piece3")->IsActive());
    course.Pass(1.6s);
    EXPECT_TRUE(HasLostLife());
}

// As long as he piles up socks each blow counts twice, also while they lean. Where they will fall lies their shadow, in
// the half where one has struck: a second later the ground tells it, too.
TEST(BossFights, APileOfSocksFallsOnWhoIsGreedy)
{
    struct Case {
        int stands, goes;
        bool isHurt;
    };
    for (const auto& [stands, goes, isHurt] : {Case{0, 1, true}, Case{0, 2, false}, Case{1, 1, true}, Case{1, 2, false},
                                               Case{2, 1, false}, Case{3, 2, true}}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9007001");
        fight.WaitForPlay();
        StandOn(stands);
        std::string motion;
        fight.OnMotion([&](const std::string& name) { motion = name; });
        fight.Play("Sort");
        course.Pass(2s);
        EXPECT_EQ(motion, "sort") << "he holds it until it leans";
        fight.Play("Topple");
        course.Pass(0.9s);
        EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 2);
        EXPECT_EQ(motion, stands < 2 ? "lean-left" : "lean-right");
        const auto shadows = [&] {
            std::multiset<bool> found;  // is it in the left half?
            for (const auto& heap : course.World().FindAll<LineAttackObject>()) {
                if (heap->Self().Find("Omen")->IsActive()) found.insert(heap->Place().WorldPosition().x < 0);
            }
            return found;
        };
        EXPECT_EQ(shadows(), (std::multiset{stands < 2, stands < 2}));
        course.Pass(0.3s);
        EXPECT_TRUE(shadows().empty());
        EXPECT_TRUE(IsPartyWarned());
        EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 1);
        StandOn(goes);
        course.Pass(0.8s);
        EXPECT_EQ(HasLostLife(), isHurt) << stands << " to " << goes;
    }
}

// The next time nothing lies there before the ground is red: he leans as plainly as ever.
TEST(BossFights, APileOfSocksThrowsItsShadowOnlyOnce)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9007001");
    fight.WaitForPlay();
    StandOn(0);
    for (const bool isNew : {true, false}) {
        fight.Play("Topple");
        course.Pass(0.9s);
        const auto heaps = course.World().FindAll<LineAttackObject>();
        ASSERT_FALSE(heaps.empty());
        for (const auto& heap : heaps) EXPECT_EQ(heap->Self().Find("Omen/Hint")->IsActive(), isNew);
        StandOn(2);
        course.Pass(3s);
        StandOn(0);
    }
}

// Only the very first row the ground tells in time. The others hang from his needles, and whoever waits for the ground
// is late, unless he was hit just now.
TEST(BossFights, WhatHangsFromNeedlesHasToBeRead)
{
    for (const bool isHurt : {false, true}) {
        EnemyCourse course;
        course.Begin();
        StrikeNobody();
        const Fight fight(course, "EMY9007001");
        StandOn(1);
        fight.WaitForPlay();
        course.Run().MyPlayer()->Hits().StayInvincible();
        const auto action = fight.Behaviour().GetSkillAction("Rib");
        fight.Play("Rib", action->Get<LaneAttackAction>()->CreateParam({{.LaneOffset = 2}, {.LaneDelay = 2}}));
        course.Pass(0.9s);
        EXPECT_TRUE(ShowsDanger(course.Run().MyPlayer()->Place().WorldPosition() + Vector3{2 * LaneWidth, 0, 0}));
        course.Pass(1.6s);
        if (isHurt) course.Run().MyPlayer()->Hits().Unsettle();
        course.Pass(0.7s);
        EXPECT_EQ(IsPartyWarned(), isHurt);
        course.Pass(0.57s);
        EXPECT_TRUE(IsPartyWarned());
    }
}

// He counts to three, and the next time he has to think before he knows what comes then.
TEST(BossFights, ARopeTurnsAnotherWayEachTime)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9007001");
    fight.WaitForPlay();
    for (const std::string third : {"RopeThree", "RopeWait"}) {
        fight.Play("Count");
        for (const auto& turn : {std::string("RopeOne"), std::string("RopeTwo"), third}) {
            course.Pass(0.9s);
            EXPECT_TRUE(fight.Behaviour().GetSkillAction(turn)->Self().Find("Scene")->IsActive()) << turn;
            course.Pass(0.9s);
        }
        course.Pass(3s);
    }
}

// Whoever runs ahead meanwhile meets it no sooner than one sees it below the feet.
TEST(BossFights, ARopeStrikesOnlyAtTheFeet)
{
    for (const bool runsAhead : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9007001");
        fight.WaitForPlay();
        Refill();
        fight.Play("RopeOne");
        course.Pass(1s);
        const auto& run = course.Run();
        if (runsAhead) run.MyPlayer()->LaneMovement().ForceMove(run.BasePosition() + run.MoveLimitForward());
        course.Pass(0.4s);
        EXPECT_FALSE(HasLostLife()) << runsAhead;
        course.Pass(0.2s);
        EXPECT_TRUE(HasLostLife()) << runsAhead;
    }
}

// Thinking what comes after two he nearly lets it down too soon: who leaps then stands there when it comes, and may
// leap again. And once it goes round twice below one leap.
TEST(BossFights, ARopeIsReadBeforeOneLeaps)
{
    struct Case {
        std::string turn;
        std::vector<double> leaps;
        bool isHurt;
    };
    for (const auto& [turn, leaps, isHurt] : std::initializer_list<Case>{{"RopeWait", {1.55}, true},
                                                                         {"RopeWait", {3.05}, false},
                                                                         {"RopeWait", {1.95, 3.2}, false},
                                                                         {"Twice", {}, true},
                                                                         {"Twice", {0.95}, true},
                                                                         {"Twice", {0.95, 1.45}, false},
                                                                         {"Thrice", {1.2}, true},
                                                                         {"Thrice", {1.1, 1.6}, false}}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9007001");
        fight.WaitForPlay();
        Refill();
        fight.Play(turn);
        LeapAt(course, leaps, 3.8);
        EXPECT_EQ(HasLostLife(), isHurt) << turn << ", " << leaps.size();
    }
}
