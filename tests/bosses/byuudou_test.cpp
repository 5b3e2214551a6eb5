#include "engine/scenery/world_figure.h"
#include "game/enemies/attacks/marked_attack.h"
#include "tests/bosses/fight.h"

// ビュウドウ, the wind who hangs out washing and loses his way.

// Piece after piece, and from the second time on his wind carries some of them over. Where the last one is caught it
// stays dry.
TEST(BossFights, WhoeverGathersTheWashingStaysDryAndIsThanked)
{
    for (const bool gathers : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9003001");
        int thanked = 0, blown = 0;
        bool isLight = false;  // again, and then one has to be gone
        fight.OnMotion([&](const std::string& motion) {
            thanked += motion == "covered";
            blown += motion.starts_with("wind-");
            isLight = motion == "morning";
        });
        const auto washing = fight.Behaviour().GetSkillAction("Gather")->Self().Find("Washing");
        constexpr int times = 3, stray = 200;  // a small enemy of this stage may touch the party first
        int lost = 0;
        for (int time = 0; time < times; ++time) {
            Refill();
            fight.WaitForPlay();
            fight.Play("Gather");
            int last = -1;
            for (int i = 0; i < 300; ++i) {
                for (const auto* piece : washing->Children()) {  // the first one is the next
                    if (!piece->IsActive() || piece->place.WorldPosition().z < 0) continue;
                    last = LaneAt(piece->place.WorldPosition().x);
                    break;
                }
                if (last >= 0) StandOn(gathers && !isLight ? last : (last + 2) % 4);
                fight.WaitForPlay();
                course.Pass(0.05s);
            }
            lost += course.Run().MaxHp.Value() - course.Run().Hp.Value();
        }
        EXPECT_EQ(lost > times * stray, !gathers) << lost;
        EXPECT_EQ(thanked, gathers ? times : 0);
        EXPECT_EQ(blown, times - 1);
    }
}

// He blows it on, back, and sneezes it two lanes away: whoever stays in its gap is never wrapped up. Now and then one
// comes that hangs low. The later ones come quickly: nobody has to cross the whole road for their gap. And whom one has
// wrapped up the rest of them leave alone.
TEST(BossFights, WhoGoesWithTheWindStaysInTheGapOfTheWashing)
{
    for (const bool follows : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9003001");
        auto& action = fight.Behaviour().GetSkillAction("Line")->Self();
        const auto high = action.Find("HighLine"), low = action.Find("LowLine");
        constexpr int enough = 9, stray = 200;  // a small enemy of this stage may touch the party, too
        int passed = 0, hurt = 0, due = 0, leaps = 0, together = 0, inRow = 0, farOff = 0;
        float last = 0;
        bool wasSeen = false, isUp = false, isTold = false, isWrapped = false;
        int shownFirst = 0;
        std::set<int> gaps;
        for (int i = 0; i < 5900 && passed < enough; ++i) {
            const bool isSeen = high->IsActive();
            together += isSeen && low->IsActive();
            constexpr float near = 2;  // it is there in a moment
            const bool comes = low->IsActive() && low->place.WorldPosition().z < course.Run().BasePosition() + near;
            if (comes && !std::exchange(isUp, comes) && ++leaps) course.Run().Events.JumpEvent.OnNext({});
            isUp &= comes;
            if (isSeen && !wasSeen) Refill();
            isTold = isSeen && ((wasSeen && isTold) || !course.World().FindAll<WarningArea>(false).empty());
            shownFirst += passed > 0 && isSeen && !isTold && high->Find("Way")->IsActive();
            if (isSeen) {
                const int gap = LaneAt(high->place.WorldPosition().x);
                gaps.insert(gap);
                const float at = high->place.WorldPosition().z, hovers = 0.2f;  // and then it flies
                inRow += !wasSeen || at > last;
                farOff += inRow > 1 && last - at > hovers && (gap == 0 || gap == 3);
                last = at;
                StandOn(follows ? gap : (gap + 1) % 4);
            }
            if (wasSeen && !isSeen) {
                ++passed;
                hurt += course.Run().MaxHp.Value() - course.Run().Hp.Value() > stray;
                due += !(follows || std::exchange(isWrapped, true));
            }
            if (!isSeen && !low->IsActive()) {
                inRow = 0;
                isWrapped = false;
            }
            wasSeen = isSeen;
            course.Pass(0.05s);
        }
        EXPECT_EQ(passed, enough);
        EXPECT_GT(gaps.size(), 1u);
        EXPECT_GT(leaps, 0);
        EXPECT_EQ(together, 0) << "one steps aside or leaps, never both at once";
        EXPECT_EQ(farOff, 0);
        EXPECT_LE(shownFirst, passed) << "the wind tells where, and not the ground; they may differ by a frame";
        EXPECT_LE(std::abs(hurt - due), follows ? 0 : 1) << "whom such an enemy has just touched is spared";
    }
}

// Also who was wrapped up before. The last sheet comes home to him: he sees nothing, and guards nothing. But at first
// nobody stops him before he has thrown it off.
TEST(BossFights, WhoeverIsInTheLastGapOfTheWashingMayBreakTheLastShield)
{
    for (const bool isThere : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9003001");
        for (int i = 0; i < 300 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
        fight.WaitForPlay();
        course.Pass(8s);  // what he is about ends
        bool isCovered = false;
        fight.OnMotion([&](const std::string& motion) { isCovered |= motion == "covered"; });
        const auto line = fight.Behaviour().GetSkillAction("Line")->Self().Find("HighLine");
        fight.Play("Line");
        for (int i = 0; i < 300 && !isCovered; ++i) {
            const int gap = LaneAt(line->place.WorldPosition().x);
            StandOn(isThere ? gap : (gap + 1) % 4);
            course.Pass(0.05s);
        }
        EXPECT_EQ(isCovered, isThere);
        if (!isCovered) continue;
        bool isLight = false;
        fight.OnMotion([&](const std::string& motion) { isLight |= motion == "morning"; });
        for (int i = 0; i < 100 && fight.Current() != BehaviourState::Stun; ++i) {
            fight.BreakShields();
            course.Pass(0.1s);
        }
        EXPECT_EQ(fight.Current(), BehaviourState::Stun);
        EXPECT_TRUE(isLight);
    }
}

// In the dark each blow counts twice. Then he throws the sheet off, onto whoever is still busy before him. Its shadow
// tells on which half of the road, nearly a second before the ground is red.
TEST(BossFights, WhoIsStillBusyWhenItIsLightAgainIsUnderTheSheet)
{
    for (const bool leaves : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9003001");
        for (int i = 0; i < 300 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
        fight.WaitForPlay();
        course.Pass(10s);  // what he is about ends
        std::string motion;
        fight.OnMotion([&](const std::string& begun) { motion = begun; });
        const auto line = fight.Behaviour().GetSkillAction("Line")->Self().Find("HighLine");
        fight.Play("Line");
        float most = 0, foretold = 0;
        int gap = 0;
        for (int i = 0; i < 400 && motion != "morning"; ++i) {
            for (const auto& attack : course.World().FindAll<MarkedAttack>()) {
                const auto omen = attack->Self().Find("Omen");
                foretold += omen && omen->IsActive() ? 0.05f : 0;
            }
            fight.WaitForPlay();
            if (line->IsActive()) StandOn(gap = LaneAt(line->place.WorldPosition().x));
            most = std::max(most, fight.Behaviour().Shields().BlowsCount());
            course.Pass(0.05s);
        }
        ASSERT_EQ(motion, "morning");
        EXPECT_EQ(most, 2);
        EXPECT_GE(foretold, 0.8f);
        EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 1);
        Refill();
        if (leaves) StandOn(gap < 2 ? 2 : 1);
        course.Pass(2s);
        EXPECT_EQ(HasLostLife(), !leaves);
    }
}

TEST(BossFights, WhoeverWasWrappedUpInWashingGetsItOnceMoreAsSlowlyAsAtFirst)
{
    for (const bool follows : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9003001");
        const auto line = fight.Behaviour().GetSkillAction("Line")->Self().Find("HighLine");
        constexpr float step = 0.05f;
        std::vector<float> seconds;  // that each one hung there before he blew
        float hangs = 0;
        fight.OnMotion([&](const std::string& motion) {
            const bool blows = motion.starts_with("wind-") || motion.starts_with("sneeze-");
            if (blows && hangs > 0) seconds.push_back(std::exchange(hangs, -1));
        });
        for (int i = 0; i < 6000 && seconds.size() < 4; ++i) {
            const int gap = LaneAt(line->place.WorldPosition().x);
            StandOn(follows ? gap : (gap + 1) % 4);
            course.Pass(0.05s);
            if (!line->IsActive()) hangs = 0;
            if (line->IsActive() && hangs >= 0) hangs += step;
        }
        ASSERT_EQ(seconds.size(), 4u);
        EXPECT_EQ(std::ranges::min(seconds) < 0.9f * seconds.front(), follows);
    }
}

TEST(BossFights, TheWindHangsHeadDownWhileHeRagesAndNoLonger)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9003001");
    const auto isHeadDown = [&] {
        const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
        const engine::FigurePose pose(figure->Figure, "idle", 0, figure->Slip);
        return pose.PlaceOf("hat").y < pose.PlaceOf("body").y;
    };
    for (int i = 0; i < 300 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
    EXPECT_FALSE(isHeadDown());
    const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
    for (int i = 0; i < 200 && !isHeadDown(); ++i) course.Pass(0.1s);
    EXPECT_EQ(fight.Current(), BehaviourState::Anger);
    for (int i = 0; i < 300 && fight.Current() != BehaviourState::Stun; ++i) {
        fight.BreakShields();
        course.Pass(0.1s);
    }
    course.Pass(1s);
    EXPECT_FALSE(isHeadDown());
}

// Whoever has never seen it would miss the best of him.
TEST(BossFights, TheWindIsStoppedOnlyOnceAllOfHisGreatWashingHasCome)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9003001");
    for (int i = 0; i < 300 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
    const auto line = fight.Behaviour().GetSkillAction("Great")->Self().Find("HighLine");
    fight.WaitForPlay();
    fight.Play("Great");
    course.Pass(0.2s);
    const auto defenceless = fight.Behaviour().Shields().BeDefenceless();
    int passed = 0;
    bool wasSeen = false;
    for (int i = 0; i < 300 && fight.Current() != BehaviourState::Stun; ++i) {
        fight.BreakShields();
        passed += std::exchange(wasSeen, line->IsActive()) && !line->IsActive();
        course.Pass(0.05s);
    }
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_EQ(passed, 2) << "those before the low one, and those after it";
}

// A rush may begin in the middle of it.
TEST(BossFights, WhereNoWashingComesAnyMoreNobodyIsStruck)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9003001");
    const auto line = fight.Behaviour().GetSkillAction("Line")->Self().Find("HighLine");
    const auto isRed = [&] { return !course.World().FindAll<WarningArea>(false).empty(); };
    const auto comes = [&] { return line->IsActive() && isRed(); };
    for (int i = 0; i < 600 && !comes(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(comes());
    const DamageInfo blow{.Damage = 2 * fight.boss->GetMaxHP(), .SourceType = DamageSourceType::Character};
    fight.boss->SyncDamage({.Infos = {blow}});
    course.Pass(0.3s);
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_FALSE(isRed());
}
