/*
 * Plays out fights against EMY9001001, and in two tests EMY9001004, and checks when his tricks
 * warn, hurt, throw the party up or change his state. Each round builds a course first and then a
 * Fight on it, because the helpers reach the party, its life and the events through the run that
 * the course has begun. Many tests then stop him from acting on his own, play one trick by name
 * and let time pass in small steps. What he does comes back through motions gathered by OnMotion,
 * through objects and red lanes found in the world, and through life lost since the last Refill.
 */
#include "engine/scenery/world_figure.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/pounce_shadow.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/attacks/line_attack_object.h"
#include "game/player/player_hits.h"
#include "tests/bosses/fight.h"

// ドンヨリ, the king who brings rain and sleeps on cushions.

// He asks whether it is askew; by then it has to be.
TEST(BossFights, EachFallShiftsTheCrown)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
    int falls = 0;
    // The comparison gives a bool, so each flop that begins adds 1 and any other motion adds 0.
    fight.OnMotion([&](const std::string& motion) { falls += motion == "flop"; });
    EXPECT_EQ(figure->Slip.turn, 0);
    float before = 0;
    // Goes on until the fourth flop, or for 90 seconds of play at most (900 steps of 0.1 s). Each
    // step compares the turn with the one before: it may rest between falls but never go back.
    for (int i = 0; i < 900 && falls < 4; ++i) {
        Refill();
        course.Pass(0.1s);
        EXPECT_GE(figure->Slip.turn, before);
        before = figure->Slip.turn;
    }
    EXPECT_GT(before, 20);
}

// What hangs above a lane is seen before its ground is red. A soft one does good, and he minds.
TEST(BossFights, ASoftCushionThrowsUpWhoWaitsBelowIt)
{
    for (const bool isSoft : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        StandOn(1);
        int offended = 0;
        fight.OnMotion([&](const std::string& motion) { offended += motion == "offended"; });
        fight.WaitForPlay();
        const auto action = fight.Behaviour().GetSkillAction("Cushions");
        // ActionIndex 4 makes the first cushion soft and 0 makes it hard. The second one, at
        // LaneOffset 2, is hard in both rounds, so two shadows are expected whichever kind hangs
        // above the party.
        const auto falls = action->Get<LineAttackAction>()->CreateParam(
            {{.LineOffset = 1, .Depth = 3, .ActionIndex = static_cast<std::int16_t>(isSoft ? 4 : 0)},
             {.LaneOffset = 2, .LineOffset = 1, .Depth = 3, .ActionIndex = 0}});
        fight.Play("Cushions", falls);
        const auto& party = *course.Run().MyPlayer();
        course.Pass(0.2s);
        EXPECT_EQ(course.World().FindAll<PounceShadow>(false).size(), 2) << "one sees at once how wide they are";
        course.Pass(0.8s);
        // Counted from the start of the trick: at 1.0 s the ground is still plain though the
        // shadows have long been there, at 1.6 s only the hard cushion has made it red, and by 2.2
        // s the shadows are gone and the outcome is settled.
        EXPECT_FALSE(IsPartyWarned());
        course.Pass(0.6s);
        EXPECT_EQ(IsPartyWarned(), !isSoft);
        course.Pass(0.6s);
        EXPECT_TRUE(course.World().FindAll<PounceShadow>(false).empty());
        // A bool compares as 0 or 1, so the soft cushion has to throw the party up exactly once
        // and the hard one not at all. The count of offended motions below works the same way.
        EXPECT_EQ(party.Movement().JumpCount(), isSoft);
        EXPECT_EQ(HasLostLife(), !isSoft);
        course.Pass(2s);
        EXPECT_EQ(offended, isSoft);
    }
}

// Who is still on his way in when it falls, or comes later, isn't hurt and doesn't get in.
TEST(BossFights, ACushionHurtsOnlyWhomItFallsOn)
{
    // Seconds from the start of the trick to the swipe. At 1.65 the party gets into lane 1 and is
    // struck; from 1.85 on it has to stay unhurt and still be in lane 2, where it began. The first
    // entry is written out as std::pair because the braced ones take their type from it.
    for (const auto& [steps, isHurt] :
         {std::pair(1.65, true), {1.85, false}, {1.96, false}, {2.02, false}, {2.3, false}}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        StandOn(2);
        fight.WaitForPlay();
        // A range wants an offset and not a lane number, so lane 1 is translated through his own
        // lane movement. The result may be empty, hence the ASSERT before it is dereferenced.
        const auto offset = LaneOffsetTo(1, *fight.boss->LaneMovement());
        ASSERT_TRUE(offset);
        fight.Play("Cushions",
                   fight.Behaviour()
                       .GetSkillAction("Cushions")
                       ->Get<LineAttackAction>()
                       ->CreateParam({{.LaneOffset = *offset, .LineOffset = 1, .Depth = 3, .ActionIndex = 0}}));
        course.Pass(std::chrono::duration<double>(steps));
        course.Run().Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Left);
        course.Pass(0.6s);
        EXPECT_EQ(HasLostLife(), isHurt) << steps;
        EXPECT_EQ(course.Run().MyPlayer()->CurrentLaneIndex(), isHurt ? 1 : 2) << steps;
    }
}

// Who has used his bed hears a complaint, and may strike him meanwhile.
TEST(BossFights, ShieldsStandWhileARainKingComplains)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    bool complains = false;
    // Stays true once he has been offended, whatever motion follows, so the loop below can't miss
    // a short one between two steps.
    fight.OnMotion([&](const std::string& motion) { complains |= motion == "offended"; });
    for (int i = 0; i < 600 && !complains; ++i) {
        // Whatever carries an active Lure is answered by moving to its lane at once. At that
        // moment his shields must not all be up; 0.2 s after the complaint they must, so the order
        // of the two is what this test pins down.
        for (const auto& one : course.World().FindAll<LineAttackObject>(false)) {
            const auto lure = one->Self().Find("Lure");
            if (!lure || !lure->IsActive()) continue;
            EXPECT_FALSE(fight.AreShieldsUp());
            StandOn(LaneAt(one->Place().WorldPosition().x));
        }
        course.Pass(0.1s);
    }
    ASSERT_TRUE(complains);
    course.Pass(0.2s);
    EXPECT_TRUE(fight.AreShieldsUp());
}

// The next shower is on its way when this one strikes.
TEST(BossFights, ItRainsOnNobodyWhoStillBlinks)
{
    // A plain EnemyCourse: unlike on a WatchedCourse, the stage isn't stopped and life isn't
    // raised to a million. Only the party's strikes are switched off.
    EnemyCourse course;
    course.Begin();
    StrikeNobody();
    const Fight fight(course, "EMY9001001");
    StandOn(1);
    fight.WaitForPlay();
    const auto action = fight.Behaviour().GetSkillAction("Rain");
    const auto omen = action->Self().Find("Omen");
    const auto here = action->Get<LaneAttackAction>()->CreateParam({{}});
    const auto isFalling = [&] { return !course.World().FindAll<StayLaneAttackObject>(false).empty(); };
    const auto& hits = course.Run().MyPlayer()->Hits();
    fight.Play("Rain", here);
    course.Pass(0.1s);
    EXPECT_TRUE(omen->IsActive());
    while (!isFalling()) course.Pass(0.1s);
    // Started as soon as the first shower is seen to fall, so that the second one is already
    // waiting when the party gets hurt.
    fight.Play("Rain", here);
    for (int i = 0; i < 20 && !hits.IsHurt(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(hits.IsHurt());
    // Looked at before each step for as long as the party is hurt: the omen may not show unless
    // something is still falling. One step after the hurt has ended it has to be there, so the
    // second shower may be held back but not dropped.
    for (; hits.IsHurt(); course.Pass(0.1s)) EXPECT_TRUE(isFalling() || !omen->IsActive());
    course.Pass(0.1s);
    EXPECT_TRUE(omen->IsActive());
}

// He looks at where a soft one will fall. Whoever has seen an arrow above it three times has to watch his eyes.
TEST(BossFights, HisEyesTellWhereASoftCushionFalls)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    StandOn(3);
    std::string looked;
    // Keeps the last look only; other motions in between don't wipe it out.
    fight.OnMotion([&](const std::string& motion) {
        if (motion.starts_with("look")) looked = motion;
    });
    fight.WaitForPlay();
    const auto action = fight.Behaviour().GetSkillAction("Cushions");
    // The arrow is expected for the first of these four falls and for none of the later three,
    // though all of them are played with the same soft ActionIndex.
    for (const auto& [lane, isTold] : {std::pair(0, true), {2, false}, {1, false}, {3, false}}) {
        const auto offset = LaneOffsetTo(lane, *fight.boss->LaneMovement());
        ASSERT_TRUE(offset);
        const auto falls = action->Get<LineAttackAction>()->CreateParam(
            {{.LaneOffset = *offset, .LineOffset = 1, .Depth = 3, .ActionIndex = 4}});
        fight.Play("Cushions", falls);
        course.Pass(1s);
        // Lanes count from 0 and his looks from 1, so lane 2 has to give look_3. No lane comes
        // twice in the list, so a look left over from the round before can't pass for a new one.
        EXPECT_EQ(looked, "look_" + std::to_string(lane + 1));
        const auto falling = course.World().FindAll<LineAttackObject>();
        ASSERT_EQ(falling.size(), 1);
        EXPECT_EQ(falling.front()->Self().Find("Soft/Arrow")->IsActive(), isTold) << lane;
        // Long enough for this cushion to be gone, as the next round expects to find exactly one.
        course.Pass(5s);
    }
}

// His own flood takes his bed along, two lanes beside the party, and the next time one. Nobody is told to leap there.
TEST(BossFights, AGreatWaveCarriesWhoWaitsForWhatRidesOnIt)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    fight.WaitForPlay();
    const auto action = fight.Behaviour().GetSkillAction("Special");
    const auto arrow = action->Self().Find("Scene/Rider/Arrow");
    bool isNew = true;
    const auto& party = *course.Run().MyPlayer();
    // The lane where the party waits, and whether the bed comes by there. The party is on lane 1
    // when each wave begins, so the first bed is expected on 1 + 2 = 3 and the second on 1 + 1 =
    // 2. The last two rounds wait where it must not be.
    for (const auto& [waits, isCarried] : {std::pair(3, true), {2, true}, {2, false}, {3, false}}) {
        StrikeNobody();
        StandOn(1);
        Refill();
        fight.Play("Special");
        const auto& red = *action->Self().GetInChildren<WarningArea>();
        for (int i = 0; i < 12; ++i) {
            course.Pass(0.1s);
            EXPECT_EQ(red.SoftLane == waits, isCarried) << "from the first moment";
            // The party leaves lane 1 only after half a second. SoftLane is compared in all 12
            // steps, before and after that move, so it may not follow the party.
            if (i == 4) StandOn(waits);
        }
        // The exchange hands out true once and false from then on: the arrow belongs to the first
        // wave alone.
        EXPECT_EQ(arrow->IsActive(), std::exchange(isNew, false));
        course.Pass(1s);
        // The third round expects 0 after two rounds that expected 1, so this is no running total:
        // the count has to be back at 0 when the party isn't carried.
        EXPECT_EQ(party.Movement().JumpCount(), isCarried) << waits;
        EXPECT_EQ(HasLostLife(), !isCarried) << waits;
        course.Pass(3s);
    }
}

// Cushions that still hung in the air would fall into his storm.
TEST(BossFights, HisTemperWaitsUntilHisTrickIsOver)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    for (int storm = 0; storm < 4; ++storm) {
        while (!fight.Shields().front()->IsShown()) course.Pass(0.1s);
        while (engine::World::Current().FindAll<LineAttackObject>(false).empty()) course.Pass(0.1s);
        while (fight.Current() == BehaviourState::Infight) {
            // A hundredth of his life every 0.1 s until his anger is full, and no more after that:
            // while he finishes his trick he may still be Infight, and further blows would only
            // use up the life that four storms need.
            if (fight.Behaviour().AngerRateValue() < 1) fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
            course.Pass(0.1s);
        }
        EXPECT_EQ(fight.Current(), BehaviourState::Anger);
        // Half a second into his anger nothing of the trick may be left. The loop after it waits
        // until the anger is over, so that the next round begins with a new one.
        course.Pass(0.5s);
        EXPECT_TRUE(engine::World::Current().FindAll<LineAttackObject>(false).empty());
        while (fight.Current() == BehaviourState::Anger) course.Pass(0.1s);
    }
}

namespace {

// Gives the creator that draws the ground for his "Beds". They are found by AttackParamName, where
// Fight::Skill goes by SkillTemplateName, but the drawing is done by the "Cushions" action. Throws
// if he has no such skill, so a test never works with the end of the list.
ParamCreator DrawsBeds(const Fight& fight)
{
    const auto& skills = fight.boss->Emy()->Skills;
    const auto skill = std::ranges::find(skills, "Beds", &Models::EnemySkillData::AttackParamName);
    if (skill == skills.end()) throw std::invalid_argument("he has no beds");
    return fight.Behaviour().GetSkillAction("Cushions")->CreateParamCreator(&*skill);
}

}

// Who has understood a game plays it on: first the soft one changes places, then it goes for a walk.
TEST(BossFights, CushionsGetHarderToTellEachTime)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    const auto draw = DrawsBeds(fight);
    // Everything from 4 up is soft and everything from 5 up is soft and moves as well, so a moving
    // cushion is counted in both lists.
    constexpr int soft = 4, softAndMoves = 5;
    std::vector<std::ptrdiff_t> all, moving;
    for (int i = 0; i < 5; ++i) {
        // All five draws come from the same creator and no time passes between them: drawing alone
        // makes the next round harder, without any cushion being played.
        const auto ranges = draw().Read<LineAttackParam>().Ranges;
        all.push_back(std::ranges::count_if(ranges, [](const auto& range) { return range.ActionIndex >= soft; }));
        moving.push_back(
            std::ranges::count_if(ranges, [](const auto& range) { return range.ActionIndex >= softAndMoves; }));
    }
    // Read the two lists together: the first draw has one soft cushion that keeps still, in the
    // second that one moves, and the third has two soft ones of which one moves.
    EXPECT_EQ(all, (std::vector<std::ptrdiff_t>{1, 1, 2, 3, 3}));
    EXPECT_EQ(moving, (std::vector<std::ptrdiff_t>{0, 1, 1, 2, 2}));
}

// A moving cushion starts in the lane next to its own LaneOffset. That start has to be the lane
// where the party stands, tried from each of the four lanes.
TEST(BossFights, ASoftCushionThatChangesPlacesLeavesWhoeverRunsThere)
{
    for (int lane = 0; lane < 4; ++lane) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        StandOn(lane);
        course.Pass(0.1s);
        const auto draw = DrawsBeds(fight);
        // The first draw is thrown away because it holds no moving cushion yet; the second holds
        // one.
        std::ignore = draw();
        const auto ranges = draw().Read<LineAttackParam>().Ranges;
        constexpr int fromLeft = 5, fromRight = 6;
        const auto soft = std::ranges::find_if(ranges, [](const auto& one) { return one.ActionIndex >= fromLeft; });
        ASSERT_NE(soft, ranges.end());
        // Index 6 comes from the right, so its start is LaneOffset + 1; index 5 comes from the
        // left, LaneOffset - 1. If the offset to the party's lane is 1 and the index is 5,
        // LaneOffset has to be 2.
        const int from = soft->ActionIndex == fromRight ? 1 : -1;
        EXPECT_EQ(LaneOffsetTo(lane, *fight.boss->LaneMovement()), soft->LaneOffset + from) << lane;
    }
}

// "When the ground at your feet turns red, a step back is enough": so it must be.
TEST(BossFights, TheFirstOfAllStrikesWhereOneStandsAndNotBehind)
{
    for (const bool obeys : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001004");
        const auto strikes = [&] { return course.World().FindAll<LineAttackObject>(); };
        // He acts by himself here, so the test waits up to 60 s for his first strike and gives up
        // with the ASSERT below if none comes.
        for (int i = 0; i < 600 && strikes().empty(); ++i) course.Pass(0.1s);
        ASSERT_FALSE(strikes().empty());
        // Life is filled up when the strike appears, so only what happens in the next 1.7 s
        // decides. The swipe down is the one difference between the two rounds.
        Refill();
        if (obeys) course.Run().Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Down);
        course.Pass(1.7s);
        EXPECT_EQ(HasLostLife(), !obeys);
    }
}

// Whoever was told to go to a shield's lane finds it there.
TEST(BossFights, TheFirstShieldsOfAllWaitForTheParty)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001004");
    for (int i = 0; i < 600 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(fight.AreShieldsUp());
    course.Pass(1s);
    // Far more than a shield is meant to bear, the same value that BreakShields uses, but given to
    // the first one only. The last one is then watched.
    fight.Shields().front()->ForceAddValue(10000);
    const auto lane = [&] { return LaneAt(fight.Shields().back()->Place().WorldPosition().x); };
    const int before = lane();
    // For 30 seconds the lane is worked out anew from where the shield is now. The ASSERT stops at
    // the first step where it has moved and names that step.
    for (int i = 0; i < 300; ++i) {
        course.Pass(0.1s);
        ASSERT_EQ(lane(), before) << i;
    }
}

// Who runs through what a boss leaves by mistake is better for it, and sees it in his face.
TEST(BossFights, GiftsDoGoodAndTheBossSeesThemTaken)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    std::set<std::string> motions;
    fight.OnMotion([&](const std::string& motion) { motions.insert(motion); });
    int hits = 0;
    for (int i = 0; i < 2500 && !motions.contains("shy"); ++i) {
        Refill();
        for (const auto& gift : course.World().FindAll<EnemyAttackable>(false)) {
            // Gifts are found among everything of his that can touch the party; the tag "Treat"
            // tells them from what hurts.
            if (gift->Self().tag != "Treat") continue;
            StandOn(LaneAt(gift->Place().WorldPosition().x));
            hits += HasLostLife();
        }
        course.Pass(0.1s);
    }
    EXPECT_TRUE(motions.contains("shy"));
    EXPECT_EQ(hits, 0);
}

namespace {

// From where he comes down, once that is red.
void StepAside(WatchedCourse& course)
{
    const auto shadows = course.World().FindAll<PounceShadow>(false);
    // Does nothing until there is both a shadow and some red ground, so it can be called in every
    // step of a loop.
    if (shadows.empty() || LanesOf<WarningArea>().empty()) return;
    // Lanes 0 and 1 lie where x is below 0, lanes 2 and 3 from 0 on. A shadow on the left sends
    // the party to 2 and one on the right to 1, the nearest lane of the other half.
    StandOn(shadows.front()->Place().WorldPosition().x < 0 ? 2 : 1);
}

}

// His shields leap along with him. One strikes them when he has come down.
TEST(BossFights, NobodyReachesHisShieldsInTheAir)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    int falls = 0;
    fight.OnMotion([&](const std::string& motion) { falls += motion == "flop"; });
    fight.WaitForPlayAtShields(course);
    course.Pass(4s);
    // Measured from his own place and not from the ground, and asked anew at each call.
    const auto height = [&] { return fight.Shields().front()->Place().WorldPosition().y - fight.Place().y; };
    fight.Play("MyTurn");
    constexpr float reach = 3;
    // The highest point starts again from 0 for each fall, so the second leap can't live on the
    // first. Steps are halved to 0.05 s to come closer to the top.
    for (int fall = 1; fall <= 2; ++fall) {
        float highest = 0;
        while (falls < fall) {
            course.Pass(0.05s);
            highest = std::max(highest, height());
            // Needed for the second fall: a party that is hit sees him leap only once, and the
            // loop would wait for a flop that never comes.
            StepAside(course);
        }
        EXPECT_GT(highest, reach);
        course.Pass(0.5s);
        EXPECT_NEAR(height(), 0, 0.1) << "he lies there";
    }
    for (int i = 0; i < 40; ++i) {
        course.Pass(0.1s);
        EXPECT_NEAR(height(), 0, 0.1) << "he rolls home";
    }
}

namespace {

// He leaps once, onto the half where somebody runs until he has looked there.
void GetAwayFromHisLeap(WatchedCourse& course, const Fight& fight, int lane)
{
    const auto action = fight.Behaviour().GetSkillAction("MyTurn")->Get<LineAttackAction>();
    // An offset to lane 0 doesn't mean that he falls on lane 0: it stands for the half where the
    // party runs, and an offset to lane 2 for the other half. As the party is put on lane 0 next,
    // he falls on the left half, two lanes wide.
    const auto offset = LaneOffsetTo(0, *fight.boss->LaneMovement()).value();
    StandOn(0);
    course.Pass(0.1s);
    fight.Play("MyTurn", action->CreateParam({{.LaneOffset = offset, .LineOffset = 1, .Width = 2, .Depth = 3}}));
    // By now he has made up his mind, so leaving doesn't draw him along. Callers count their times
    // from here: another 1.25 s makes 3 s from the start of the leap.
    course.Pass(1.75s);
    StandOn(lane);
}

}

// He looks there and keeps to it, whoever leaves. Only his very first leap is told by a green lane and early red; from
// then on one has to read him.
TEST(BossFights, ARainKingsLookTellsOnWhichHalfHeFalls)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    fight.WaitForPlay();
    std::string looked;
    fight.OnMotion([&](const std::string& motion) {
        if (motion.starts_with("leans")) looked = motion;
    });
    const auto action = fight.Behaviour().GetSkillAction("MyTurn")->Get<LineAttackAction>();
    const auto way = action->Self().Find("FreeWay");
    const auto half = [&](int lane) { return LaneOffsetTo(lane, *fight.boss->LaneMovement()).value(); };
    // The same meaning falls on different sides depending on where the party runs: from lane 2, 0
    // gives the right half and 2 the left one. The looks alternate from case to case, so one that
    // was left over would fail.
    struct {
        int runs;
        int means;  // 0: the half where somebody runs, 2: the other one
        std::string looks;
        bool isTold;
    } const cases[] = {{1, 0, "leans_left", true}, {2, 0, "leans_right", false}, {2, 2, "leans_left", false}};
    for (const auto& [runs, means, looks, isTold] : cases) {
        Refill();
        StandOn(runs);
        course.Pass(0.1s);
        fight.Play("MyTurn",
                   action->CreateParam({{.LaneOffset = half(means), .LineOffset = 1, .Width = 2, .Depth = 3}}));
        // Counted from the start of the leap: he has looked by 1.4 s, his shadow is there at 2.0
        // s, the ground is red by 2.65 s at the latest, and at 3.15 s the party that has read him
        // is still unhurt.
        course.Pass(1.4s);
        EXPECT_EQ(looked, looks);
        StandOn(looks == "leans_left" ? 2 : 1);
        course.Pass(0.6s);
        const auto shadows = course.World().FindAll<PounceShadow>(false);
        ASSERT_EQ(shadows.size(), 1) << "as soon as he is in the air";
        EXPECT_EQ(shadows.front()->Place().WorldPosition().x < 0, looks == "leans_left");
        EXPECT_EQ(way->IsActive(), isTold);
        // At 2.0 s red ground is expected only on his first leap, together with the free way. The
        // check 0.65 s later holds for all three.
        EXPECT_EQ(LanesOf<WarningArea>().empty(), !isTold);
        course.Pass(0.65s);
        EXPECT_FALSE(LanesOf<WarningArea>().empty());
        course.Pass(0.5s);
        EXPECT_FALSE(HasLostLife());
        course.Pass(8s);
    }
}

// Nobody is beaten twice for one mistake.
TEST(BossFights, WhomHeSitsOnGetsAnExcuseAndNoSecondLeap)
{
    for (const bool isMet : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        fight.WaitForPlay();
        StandOn(1);
        course.Pass(0.1s);
        int falls = 0, excuses = 0;
        fight.OnMotion([&](const std::string& motion) {
            falls += motion == "flop";
            excuses += motion == "sorry";
        });
        fight.Play("MyTurn");
        // Eight seconds leave room for both leaps. Whoever steps aside in each step sees two flops
        // and no excuse; whoever stays on lane 1 is hit by the first, and then one flop and one
        // "sorry" are all there may be.
        for (int i = 0; i < 80; ++i) {
            if (!isMet) StepAside(course);
            course.Pass(0.1s);
        }
        EXPECT_EQ(HasLostLife(), isMet);
        EXPECT_EQ(falls, isMet ? 1 : 2);
        EXPECT_EQ(excuses, isMet ? 1 : 0);
    }
}

// Towards the end a pillow comes after whoever has got out of his way.
TEST(BossFights, HisLeapBringsAPillowAlongWhenHisLifeRunsLow)
{
    for (const bool isLow : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        fight.WaitForPlay();
        if (isLow) fight.boss->ForceDamage(fight.boss->GetMaxHP() / 2);
        GetAwayFromHisLeap(course, fight, 3);
        bool isWarned = false;
        for (int i = 0; i < 60; ++i) {
            course.Pass(0.1s);
            // He falls on lanes 0 and 1, so red on lane 3 can't be his own landing. Any moment
            // within these 6 s counts, as the pillow's red doesn't last to the end.
            isWarned |= LanesOf<WarningArea>().contains(3);
        }
        EXPECT_EQ(isWarned, isLow);
    }
}

// What he lands on is soft.
TEST(BossFights, WhoStandsNextToWhereHeFallsIsThrownUp)
{
    // He lands on lanes 0 and 1: lane 2 lies right beside him and throws the party up once, lane 3
    // is one too far. Neither may hurt.
    for (const auto& [lane, isThrown] : {std::pair(2, true), {3, false}}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        fight.WaitForPlay();
        GetAwayFromHisLeap(course, fight, lane);
        course.Pass(1.25s);
        EXPECT_EQ(EnemyCourse::Run().MyPlayer()->Movement().JumpCount(), isThrown);
        EXPECT_FALSE(HasLostLife());
    }
}

// What one wants to strike then is him.
TEST(BossFights, HisShieldHangsFromHimWhereHeIsStuck)
{
    // The runner decides the half: from lane 0 he falls on the left and the shield hangs on lane
    // 2, from lane 3 he falls on the right and it hangs on lane 1. It is the inner lane beside him
    // each time.
    for (const auto& [runs, beside] : {std::pair(0, 2), {3, 1}}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        fight.WaitForPlayAtShields(course);
        const auto action = fight.Behaviour().GetSkillAction("MyTurn")->Get<LineAttackAction>();
        StandOn(runs);
        course.Pass(0.1s);
        const auto offset = LaneOffsetTo(0, *fight.boss->LaneMovement()).value();
        fight.Play("MyTurn", action->CreateParam({{.LaneOffset = offset, .LineOffset = 1, .Width = 2, .Depth = 3}}));
        course.Pass(1.75s);
        StandOn(beside);
        course.Pass(1.6s);
        EXPECT_EQ(LaneAt(fight.ShieldPlaces().front()), beside);
        EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 2);
    }
}

// A blow counts double while he is stuck, but only if the leap has missed. The first case stays on
// lane 0, gets hit and keeps the plain count of 1.
TEST(BossFights, WhoGetsAwayFromHisLeapFindsHimStuck)
{
    for (const auto& [lane, blows] : {std::pair(0, 1.0f), {2, 2.0f}, {3, 2.0f}}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        fight.WaitForPlay();
        GetAwayFromHisLeap(course, fight, lane);
        course.Pass(1.25s);
        EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), blows) << lane;
        // 4.2 s after the start of the leap the count is back to 1 in all cases, so the double one
        // lasts only as long as he lies there.
        course.Pass(1.2s);
        EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), 1) << "he is in the air again";
    }
}

// Blows take no more of his life, and he can't get up: what else should one wait for?
TEST(BossFights, WhoFindsARainKingStuckAtTheEndRushesAtHim)
{
    for (const bool isLeast : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        fight.WaitForPlayAtShields(course);
        // Takes just enough to leave him with LeastLife. In the other round he keeps all he has
        // and getting stuck must not stun him.
        if (isLeast) fight.boss->ForceDamage(fight.boss->HP() - fight.Behaviour().LeastLife());
        GetAwayFromHisLeap(course, fight, 3);
        course.Pass(1.3s);
        EXPECT_NE(fight.Current(), BehaviourState::Stun);
        // Being stuck doesn't stun him at once: 3.05 s after the start he isn't yet, 3.85 s after
        // it he is.
        course.Pass(0.8s);
        EXPECT_EQ(fight.Current() == BehaviourState::Stun, isLeast);
        EXPECT_EQ(fight.Behaviour().KeptLife() == 0, isLeast) << "and that fells him";
    }
}

// His strong form begins with it, when his shields don't stand yet.
TEST(BossFights, WhoHasToBeatHisQuiltsFindsHisShields)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    // Waits only until he is Infight and not for his shields, as the test needs him before they
    // are up; the ASSERT makes sure of it.
    fight.WaitForPlayNear(course);
    ASSERT_FALSE(fight.AreShieldsUp());
    fight.Play("Pile");
    course.Pass(0.5s);
    EXPECT_TRUE(fight.AreShieldsUp());
}

// One sees each of them go, also when one blow has broken all that he had left.
TEST(BossFights, QuiltsGoOneByOne)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    fight.WaitForPlayNear(course);
    const auto spared = fight.Behaviour().Shields().SpareLast();
    bool isOver = false;
    fight.OnMotion([&](const std::string& motion) { isOver |= motion == "pun"; });
    fight.Play("Pile");
    course.Pass(1.5s);
    const auto pile = fight.Behaviour().GetSkillAction("Pile")->Self().Find("Pieces");
    // Counts the pieces that are still active, asked again after each step.
    const auto left = [&] { return std::ranges::count_if(pile->Children(), &engine::Entity::IsActive); };
    auto before = left();
    EXPECT_EQ(before, 6);
    fight.BreakShields();
    for (int i = 0; i < 20 && !isOver; ++i) {
        course.Pass(0.1s);
        // All shields have been broken with one call, yet no step of 0.1 s may take away more than
        // one quilt. Two that go together would make the difference 2.
        EXPECT_LE(before - left(), 1);
        before = left();
    }
    EXPECT_TRUE(isOver);
}

// Whoever strikes on needs two steps to get away, whoever has left in time one. The first one is told early, and hurts
// far less than the next.
TEST(BossFights, ARainKingsCloudGrowsAboveWhoeverStrikesOn)
{
    // Without strikes one lane gets wet and one step is enough. After 0.6 s of strikes it is two
    // lanes: one step still gets the party hurt, two don't.
    struct {
        int strikesFor;  // tenths of a second
        int steps;       // when it is red
        std::size_t wet;
        bool isHurt;
    } const cases[] = {{0, 0, 1, true}, {0, 1, 1, false}, {6, 0, 2, true}, {6, 1, 2, true}, {6, 2, 2, false}};
    for (const auto& [strikesFor, steps, wet, isHurt] : cases) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        LiveLong();
        const Fight fight(course, "EMY9001001");
        fight.WaitForPlayAtShields(course);
        course.Pass(3s);
        const auto spared = fight.Behaviour().Shields().SpareLast();
        // Comes before the first strike, so in these rounds the party still runs up to the shield
        // and swings, but nothing is hit.
        if (strikesFor == 0) StrikeNobody();
        StrikeFirstShield(fight);
        // Away is towards the middle, so that even two steps stay on the course: from lane 1 to 3,
        // from lane 2 to 0.
        const int lane = LaneAt(fight.ShieldPlaces().front()), away = lane < 2 ? 1 : -1;
        course.Pass(0.1s);
        fight.Play("FondCloud");
        for (int i = 0; i < 6; ++i) {
            if (i < strikesFor) StrikeFirstShield(fight);
            EXPECT_FALSE(IsPartyWarned());
            course.Pass(0.1s);
        }
        course.Pass(0.3s);
        EXPECT_EQ(LanesOf<WarningArea>().size(), wet);
        // Filled up just before the cloud bursts, so that nothing lost while the party struck
        // counts.
        Refill();
        StandOn(lane + steps * away);
        course.Pass(1.3s);
        EXPECT_EQ(HasLostLife(), isHurt) << strikesFor << ", " << steps;
    }
}

// The same cloud twice over the same party that doesn't move: the first has to cost something, the
// second more than twice as much. If the first takes 10, the second has to take at least 21.
TEST(BossFights, ARainKingsFirstCloudWetsNobodyMuch)
{
    EnemyCourse course;
    course.Begin();
    StrikeNobody();
    const Fight fight(course, "EMY9001001");
    fight.WaitForPlayAtShields(course);
    course.Pass(3s);
    std::vector<int> lost;
    for (int i = 0; i < 2; ++i) {
        course.Pass(4s);
        Refill();
        const int before = course.Run().Hp.Value();
        fight.Play("FondCloud");
        course.Pass(2.3s);
        lost.push_back(before - course.Run().Hp.Value());
    }
    EXPECT_GT(lost.front(), 0);
    EXPECT_GT(lost.back(), 2 * lost.front());
}

// Stunning him takes both the cloud and its red ground away, though the trick was cut short in the
// middle.
TEST(BossFights, ARainKingsCloudGoesWhenHeIsStunned)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    fight.Play("FondCloud");
    course.Pass(0.3s);
    const auto cloud = fight.Behaviour().GetSkillAction("FondCloud")->Self().Find("Cloud");
    EXPECT_TRUE(cloud->IsActive());
    fight.BreakShields();
    for (int i = 0; i < 30 && fight.Current() != BehaviourState::Stun; ++i) course.Pass(0.1s);
    ASSERT_EQ(fight.Current(), BehaviourState::Stun);
    course.Pass(0.1s);
    EXPECT_FALSE(cloud->IsActive());
    EXPECT_TRUE(LanesOf<WarningArea>().empty());
}

// What is left of them slides off his head: the ground says so in time, and one leaps.
TEST(BossFights, WhoLeapsGetsOverTheQuiltsThatAreLeft)
{
    for (const auto* name : {"Slip", "Avalanche"}) {
        // Seconds from the start of the trick: no leap at all, an early one and a late one. Either
        // leap has to be enough.
        for (const std::vector<double>& leaps : {std::vector<double>{}, {0.8}, {1.2}}) {
            WatchedCourse course;
            const Fight fight(course, "EMY9001001");
            fight.WaitForPlay();
            fight.Play(name);
            course.Pass(0.3s);
            EXPECT_TRUE(IsPartyWarned()) << name;
            EXPECT_FALSE(HasLostLife()) << name;
            auto later = leaps;
            // LeapAt counts from the moment it is called, and 0.3 s have gone by already: a leap
            // at 0.8 becomes one at 0.5.
            for (auto& leap : later) leap -= 0.3;
            LeapAt(course, later, 1.6);
            EXPECT_EQ(HasLostLife(), leaps.empty()) << name;
        }
    }
}

// One leaves, and is called back: what he drops meanwhile falls on who doesn't come, and never on the rainbow's way.
TEST(BossFights, ItRainsWhereOneIsAndThenTheSunLooksThroughThere)
{
    for (int lane = 0; lane < 4; ++lane) {
        WatchedCourse course;
        const Fight fight(course, "EMY9001001");
        StandOn(lane);
        fight.WaitForPlay();
        course.Pass(0.1s);
        fight.Play("Rain");
        while (LanesOf<StayLaneAttackObject>().empty()) course.Pass(0.1s);
        const auto wet = LanesOf<StayLaneAttackObject>();
        EXPECT_TRUE(wet.contains(lane));
        // The rain covers two lanes side by side. With 0 and 1 wet the party goes to 3, otherwise
        // to 0, which is dry in both other cases.
        const int dry = *wet.begin() > 0 ? 0 : 3;
        StandOn(dry);
        // Gives an empty reference as long as there is no treat, which is what the loop below
        // tests for.
        const auto served = [&] {
            const auto all = course.World().FindAll<EnemyAttackable>(false);
            const auto treat = std::ranges::find(all, "Treat", [](const auto& one) { return one->Self().tag; });
            return treat == all.end() ? engine::Ref<EnemyAttackable>() : *treat;
        };
        for (int i = 0; i < 60 && !served(); ++i) course.Pass(0.1s);
        ASSERT_TRUE(served());
        course.Pass(1s);
        // The line between the two wet lanes: with 1 and 2 wet it is (1 - 1) * LaneWidth = 0, the
        // middle of the course.
        EXPECT_NEAR(served()->Place().WorldPosition().x, (static_cast<float>(*wet.begin()) - 1) * LaneWidth, 0.1);
        std::set<int> red;
        for (int i = 0; i < 15; ++i) {
            course.Pass(0.1s);
            red.merge(LanesOf<WarningArea>());
        }
        // All red seen in 1.5 s is put together, so the set has to hold the party's dry lane and
        // nothing else: no red at all would fail as well.
        EXPECT_EQ(red, std::set{dry});
    }
}

// He has watched them ride on his bed, and won't fall before he has done it himself.
TEST(BossFights, TheLastRushWaitsForHisOwnTurn)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    bool hasFlown = false;
    fight.OnMotion([&](const std::string& motion) { hasFlown |= motion == "flop"; });
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    // Forgets any flop from before his life was taken down to the least, so only one that follows
    // can count.
    hasFlown = false;
    fight.boss->ForceDamage(fight.boss->HP() - fight.Behaviour().LeastLife());
    for (int i = 0; i < 900 && fight.Current() != BehaviourState::Stun; ++i) course.Pass(0.1s);
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_TRUE(hasFlown);
}

// Also when he has shown it before: his last round isn't easier than the one before.
TEST(BossFights, WhoLetsARainKingSurviveARushSeesHimLeapAgain)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9001001");
    auto& tricks = fight.Behaviour().Tricks();
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 2);
    // Waits up to 90 s for something to become true and keeps the party alive meanwhile. A failed
    // ASSERT in here leaves only the lambda; the test itself goes on.
    const auto wait = [&](auto until) {
        for (int i = 0; i < 900 && !until(); ++i) {
            Refill();
            course.Pass(0.1s);
        }
        ASSERT_TRUE(until());
    };
    wait([&] { return tricks.HasOpenedMad(); });
    fight.BreakShields();
    wait([&] { return fight.Current() == BehaviourState::Stun; });
    // Nobody has to lead the rush to its end, as Fight answers its start with EndRushAttack after
    // a delay.
    wait([&] { return fight.Current() != BehaviourState::Stun; });
    EXPECT_FALSE(tricks.IsReadyToFall());
    int falls = 0;
    // Listens only from here on, after the rush, so leaps that he showed before it don't count.
    fight.OnMotion([&](const std::string& motion) { falls += motion == "flop"; });
    wait([&] { return tricks.IsReadyToFall(); });
    EXPECT_GT(falls, 0);
}
