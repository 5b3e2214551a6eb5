#include <set>

#include "engine/core/random.h"
#include "game/enemies/actions/shot_actions.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/attacks/line_attack_object.h"
#include "game/player/player_hits.h"
#include "game/run/warning_area.h"
#include "tests/bosses/fight.h"

// キタムキ, the weathercock who points north and lays eggs.

TEST(BossFights, NothingThatHeSentStaysWhenHeGivesIn)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006001");
    const auto eggs = [&] { return course.World().FindAll<StayAndGoAttackObject>().size(); };
    fight.WaitForPlay();
    fight.Play("Lay");
    course.Pass(1s);
    ASSERT_GT(eggs(), 0u);
    fight.boss->ForceDamage(fight.boss->HP());
    course.Pass(0.1s);
    EXPECT_EQ(eggs(), 0u);
}

// He also whirls past, and thinks better of it, but never turns on by more than a lane. A rush turns his arrow round.
// Whoever follows him is never hurt, and thanked.
TEST(BossFights, WhereHePointsItIsSafe)
{
    for (const bool follows : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9006001");
        for (const auto& other : course.World().FindAll<EnemyController>()) {
            if (!other->IsBoss()) other->Self().Destroy();
        }
        fight.WaitForPlay();
        bool isPointing = false;
        int points = 0, tails = 0, ups = 0, hurt = 0, thanks = 0, last = 0;
        fight.OnMotion([&](const std::string& motion) {
            const bool turnsOn = motion.find("turn-") != std::string::npos;
            isPointing = motion.find("point-") != std::string::npos || turnsOn;
            ups += motion == "skyward";
            if (!isPointing) return;
            const int lane = motion.back() - '1';
            if (points < 2) EXPECT_LE(std::max(lane, 3 - lane), 2) << "nobody has far to go the first time";
            if (turnsOn) EXPECT_EQ(std::abs(lane - last), 1);
            last = lane;
            tails += motion.starts_with("tail-");
            if (points == 7) course.Run().Events.EndRushAttack.OnNext();
            StandOn(follows ? lane : (lane + 1) % 4);
            ++points;
        });
        course.Run()
            .Events.DamageEvent.Subscribe([&](const InGameEvents::DamageEventParam&) { hurt += isPointing; })
            .AddTo(course);
        for (int i = 0; i < 1200 && points < 15; ++i) {
            if (i % 120 == 0) fight.Play("Vane");
            Refill();
            thanks += isPointing && !course.World().FindByTag("Treat").empty();
            course.Pass(0.1s);
        }
        EXPECT_GE(points, 15);
        EXPECT_GT(tails, 0);
        EXPECT_LT(tails, points - 7);
        EXPECT_GT(ups, 0) << "on a map north is up";
        EXPECT_EQ(hurt > 0, !follows);
        EXPECT_EQ(thanks > 0, follows);
    }
}

// One is still getting to know him, and whoever leads may be weak against him.
TEST(BossFights, UntilTheFirstRushHisBlowsTakeAQuarterAtMost)
{
    for (const bool isRushed : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9006001");
        fight.WaitForPlay();
        course.Pass(0.1s);
        if (isRushed) course.Run().Events.EndRushAttack.OnNext();
        LiveLong();
        const auto party = course.Run().MyPlayer();
        const int life = party->GetPartyHP();
        party->Hits().SyncDamage(
            {fight.boss->GetStatuses().front(), party->CurrentStatus().Value(), {{.Damage = life}}});
        EXPECT_EQ(course.Run().MaxHp.Value() - course.Run().Hp.Value(), isRushed ? life : life / 4);
    }
}

// North at the wrong end is a new joke: the first time one sees its lane as well, and then one reads him.
TEST(BossFights, OnlyHisFirstTailHasAGreenLane)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006001");
    fight.WaitForPlay();
    LiveLong();
    const auto here = fight.Behaviour().GetSkillAction("Vane")->Self().Find("Here");
    bool isGreen = false;
    const auto point = [&] {
        isGreen = false;
        fight.Play("Vane");
        for (int i = 0; i < 120; ++i) {
            course.Pass(0.1s);
            isGreen |= here->IsActive();
        }
        return isGreen;
    };
    EXPECT_TRUE(point());
    EXPECT_FALSE(point());
    course.Run().Events.EndRushAttack.OnNext();
    EXPECT_TRUE(point());
    EXPECT_FALSE(point());
}

// In the end all of his jokes come one after another, and his arrow's head counts again.
TEST(BossFights, HisLastNorthIsTheHeadTheTailAndTheSky)
{
    for (const bool isTurned : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9006001");
        fight.WaitForPlay();
        LiveLong();
        if (isTurned) course.Run().Events.EndRushAttack.OnNext();
        fight.Behaviour().Tricks().Follow(true);
        std::string shown;
        fight.OnMotion([&](const std::string& motion) {
            const bool isUp = motion == "skyward";
            if (!isUp && motion.find("point-") == std::string::npos && motion.find("turn-") == std::string::npos)
                return;
            shown += isUp ? '^' : motion.starts_with("tail-") ? '<' : '>';
            if (!isUp) StandOn(motion.back() - '1');
        });
        fight.Play("Vane");
        course.Pass(6.5s);  // he has only just looked up
        EXPECT_EQ(shown, "><^");
        EXPECT_FALSE(HasLostLife());
    }
}

// Neither his first trick nor his first shields shall leave the party with nothing to do.
TEST(BossFights, HisFirstShieldsStandWhileHePointsAndBringHisNextTrick)
{
    for (int i = 0; i < 5; ++i) {
        WatchedCourse course;
        const Fight fight(course, "EMY9006001");
        std::string motion;
        bool goesOn = false;
        fight.OnMotion([&](const std::string& begun) {
            motion = begun;
            goesOn |= begun == "cuddle";
        });
        while (!fight.AreShieldsUp()) course.Pass(0.1s);
        EXPECT_TRUE(motion.starts_with("point-")) << motion;
        for (int drawn = 0; drawn < i; ++drawn) SharedRandom().Next();
        course.Pass(8s);
        EXPECT_TRUE(goesOn);
    }
}

// Nobody shall see what keeps him warm: as long as he thinks so each blow counts twice, and then one has to be gone.
// From any lane a single step is enough: to where his arrow shows, as always.
TEST(BossFights, WhoIsGreedyIsStillThereWhenHeOpensHisEyes)
{
    for (const bool leaves : {false, true}) {
        for (const int lane : {0, 1, 2, 3}) {
            WatchedCourse course;
            const Fight fight(course, "EMY9006001");
            fight.WaitForPlay();
            LiveLong();
            StandOn(lane);
            int shown = -1;
            fight.OnMotion([&](const std::string& motion) {
                if (motion.starts_with("caught-")) shown = motion.back() - '1';
            });
            fight.Play("Cuddle");
            course.Pass(1s);
            EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 2);
            course.Pass(2s);
            fight.Play("Caught");
            course.Pass(0.6s);
            EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 1);
            EXPECT_FALSE(HasLostLife());
            EXPECT_EQ(std::abs(shown - lane), 1);
            EXPECT_TRUE(course.World().FindAll<WarningArea>(false).empty());
            course.Pass(0.6s);
            EXPECT_FALSE(course.World().FindAll<WarningArea>(false).empty()) << "the frost tells before it is red";
            if (leaves) StandOn(shown);
            course.Pass(1s);
            EXPECT_EQ(HasLostLife(), !leaves) << lane;
        }
    }
}

// Whoever has only one left to break isn't given two more while each blow counts twice.
TEST(BossFights, WhatIsBrokenStaysBrokenWhileHeWarmsHimself)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006001");
    for (int i = 0; i < 300 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(fight.AreShieldsUp());
    const auto& shields = fight.Behaviour().Shields().All();
    for (std::size_t i = 1; i < shields.size(); ++i) shields[i]->ForceAddValue(10000);
    course.Pass(1s);
    fight.Play("Cuddle");
    course.Pass(0.2s);
    EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 2);
    EXPECT_EQ(std::ranges::count_if(shields, &WeaknessPoint::IsBroken), std::ssize(shields) - 1);
}

// Nobody strikes on where his ice will come, from the moment he turns.
TEST(BossFights, ShieldsFreezeShutWhereHisIceWillCome)
{
    WatchedCourse course;
    engine::SharedRandom() = engine::RandomSource(2);  // one of his shields stands where it will
    const Fight fight(course, "EMY9006001");
    for (int i = 0; i < 300 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(fight.AreShieldsUp());
    const auto& shields = fight.Behaviour().Shields().All();
    const auto isShut = [](const auto& shield) { return shield->Self().tag.empty(); };
    StandOn(1);
    fight.Play("Caught");
    course.Pass(0.3s);
    const auto icy = LanesOf<LineAttackObject>();
    EXPECT_TRUE(std::ranges::any_of(shields, isShut));
    for (const auto& shield : shields) {
        EXPECT_EQ(isShut(shield), icy.contains(LaneAt(shield->Place().WorldPosition().x)));
    }
    course.Pass(2.5s);
    EXPECT_TRUE(std::ranges::none_of(shields, isShut));
}

// "On a map it's up" is worth nothing if a rush cuts it off before anybody has to leap.
TEST(BossFights, NoRushCutsOffHisJokeAboutTheMap)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006001");
    double now = 0, napped = -1, looksUp = -1;
    fight.OnMotion([&](const std::string& motion) {
        if (motion == "cuddle" && napped < 0) napped = now;
        if (motion == "skyward") looksUp = now;
    });
    for (; now < 60 && fight.Current() != BehaviourState::Stun; now += 0.1) {
        if (napped >= 0) fight.BreakShields();
        course.Pass(0.1s);
    }
    constexpr double strikes = 1.9;
    ASSERT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_GT(looksUp, napped);
    EXPECT_GT(now - looksUp, strikes);
}

// From where his arrow rests one has a second, also when it swings on from where he has just struck.
TEST(BossFights, WhereHisArrowRestsOneHasASecond)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006001");
    fight.WaitForPlay();
    LiveLong();
    double now = 0, rests = 0;
    int turns = 0;
    fight.OnMotion([&](const std::string& motion) {
        constexpr double turn = 0.3;
        if (!motion.starts_with("turn-")) return;
        rests = now + turn;
        StandOn((motion.back() - '1' + 2) % 4);
        ++turns;
    });
    course.Run()
        .Events.DamageEvent
        .Subscribe([&](const InGameEvents::DamageEventParam&) {
            if (rests > 0) EXPECT_GE(now - rests, 1);
            rests = 0;
        })
        .AddTo(course);
    for (int i = 0; i < 4; ++i) {
        fight.Play("Vane");
        for (int step = 0; step < 240; ++step, now += 0.05) course.Pass(0.05s);
    }
    EXPECT_GE(turns, 3);
}

// Every other time one of them hops into the only gap, in good time before they roll.
TEST(BossFights, AnEggThatCannotSitStillMovesTheGap)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006001");
    const auto lanes = [] { return LanesOf<StayAndGoAttackObject>(); };
    while (fight.Current() != BehaviourState::Infight) course.Pass(0.1s);
    const auto lay = fight.Behaviour().GetSkillAction("Lay")->Get<ReloadAttackAction>();
    for (const bool hops : {false, true}) {
        lay->Reset();
        fight.Play("Lay");
        course.Pass(0.8s);
        const auto before = lanes();
        course.Pass(0.8s);
        EXPECT_EQ(before.size(), 3u);
        EXPECT_EQ(lanes().size(), 3u);
        EXPECT_EQ(lanes() != before, hops);
    }
}

// Where the last gap is, whoever hasn't moved yet never stands.
TEST(BossFights, NobodyGetsPastHisEggsByStandingStill)
{
    for (const int lane : {0, 1, 2, 3}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9006001");
        fight.WaitForPlay();
        StandOn(lane);
        course.Pass(0.1s);
        const auto lay = fight.Behaviour().GetSkillAction("Lay")->Get<ReloadAttackAction>();
        for (const auto& skill : fight.boss->Emy()->Skills) {
            if (!skill.AttackParamName.starts_with("Gap") && skill.AttackParamName != "Brood") continue;
            for (int time = 0; time < 2; ++time) {
                lay->Reset();
                fight.Play("Lay", lay->CreateParamCreator(&skill)());
                course.Pass(1.6s);
                const auto lanes = LanesOf<StayAndGoAttackObject>();
                EXPECT_EQ(lanes.size(), 3u);
                EXPECT_TRUE(lanes.contains(lane)) << skill.AttackParamName << " " << time << " on " << lane;
            }
        }
    }
}

// One looks like the other, whichever way they lie.
TEST(BossFights, EachOfHisEggsHurtsAlike)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006003");
    std::set<std::vector<std::string>> values;
    for (const auto& skill : fight.boss->Emy()->Skills) {
        if (skill.SkillTemplateName == "Lay") values.insert(skill.SkillData->SkillEffects.front().EffectValues);
    }
    EXPECT_EQ(values.size(), 1u);
}

// It begins at either end, and the next one at the other. The first can't wait, and his arrow leans there.
TEST(BossFights, OneSeesWhereARowOfEggsBegins)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006001");
    fight.WaitForPlay();
    LiveLong();
    std::string leans;
    fight.OnMotion([&](const std::string& motion) {
        if (motion.starts_with("lean-")) leans = motion;
    });
    const auto& skills = fight.boss->Emy()->Skills;
    std::set<int> ends;
    for (const std::string row : {"Row", "RowBack"}) {
        const auto skill = std::ranges::find(skills, row, &Models::EnemySkillData::AttackParamName);
        ASSERT_NE(skill, skills.end());
        fight.Play("Lay", fight.Behaviour().GetSkillAction("Lay")->CreateParamCreator(&*skill)());
        course.Pass(1.15s);
        const auto eggs = course.World().FindAll<StayAndGoAttackObject>(false);
        ASSERT_EQ(eggs.size(), 4u);
        const auto highest =
            std::ranges::max_element(eggs, {}, [](const auto& egg) { return egg->Place().WorldPosition().y; });
        const int first = LaneAt((*highest)->Place().WorldPosition().x);
        course.Pass(0.5s);
        fight.Play("Launch");
        course.Pass(0.1s);
        EXPECT_EQ(leans, first == 0 ? "lean-left" : "lean-right");
        ends.insert(first);
        course.Pass(5s);
    }
    EXPECT_EQ(ends, (std::set{0, 3}));
}

TEST(BossFights, WhereARowHaltsTheGroundTellsWhenItRunsOn)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006001");
    course.Run().MyPlayer()->Hits().Unsettle();  // nor is who was just hit told any sooner
    fight.Play("March");
    course.Pass(1.2s);
    EXPECT_TRUE(fight.boss->Self().Find("Actions/March/Attackable")->IsActive());
    EXPECT_FALSE(IsPartyWarned());
    course.Pass(0.3s);
    EXPECT_TRUE(IsPartyWarned());
}

TEST(BossFights, WhoHasLeaptOnceIsNotToldToUntilHeIsHit)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9006001");
    fight.WaitForPlay();
    StandOn(1);
    const auto mark = fight.Behaviour().GetSkillAction("CallHome")->Self().GetInChildren<WarningArea>();
    for (const auto& [isTold, leaps] :
         {std::pair(true, true), {false, true}, {false, false}, {true, false}, {true, true}}) {
        StrikeNobody();
        fight.Play("CallHome");
        course.Pass(1.4s);
        EXPECT_TRUE(mark->Self().IsActive());
        EXPECT_EQ(mark->AsksToLeap(), isTold);
        if (leaps) course.Run().Events.JumpEvent.OnNext();
        course.Pass(4s);
    }
}
