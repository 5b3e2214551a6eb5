/*
 * Lets bosses fight on a simulated course and checks what the party sees and suffers. Each test
 * begins its course before it puts a boss on it, then plays a skill action by name or waits until
 * the boss uses it himself, and lets time go by in small steps. What happens is read from outside:
 * health against its maximum, warning marks on the ground, objects in the world, and the names of
 * the motions that a subscription collects. Many tests run twice, once with a party that does the
 * right thing and once with one that doesn't, so that a trick that strikes nobody at all can't
 * pass. What a boss remembers belongs to one fight, so tests about learning repeat a trick within
 * one course, and the order of their rounds matters.
 */
#include <map>
#include <set>

#include "engine/core/random.h"
#include "engine/object/template.h"
#include "engine/rx/time.h"
#include "engine/scenery/environment.h"
#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_sprite.h"
#include "engine/scenery/world_text.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/shine_action.h"
#include "game/bosses/pounce_shadow.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/actions/shot_actions.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/attacks/line_attack_object.h"
#include "game/player/character_attacks.h"
#include "game/player/player_hits.h"
#include "tests/bosses/fight.h"

// What each boss does that nobody else does.

// Whoever fells or stuns him in the middle of it is safe.
// Who jumps when he sees the ground grow dark gets over it, and who jumps at the last moment as well.
TEST(BossFights, WhoIsInTheAirGetsOverTheGreatestAttack)
{
    // strikes is the time in seconds from the call of the action to its blow, and the times below
    // are reckoned from it. isRedAtOnce says whether the ground under the party is red 0.4 s after
    // the call.
    struct {
        const char *id, *action, *name;
        float strikes;
        bool isRedAtOnce;
    } const greatest[] = {{"EMY9001001", "Special", "大あらし", 2, true},
                          {"EMY9002001", "Special", "祭りの一打", 2, true},
                          {"EMY9007001", "RopeOne", "毛糸とび", 1.5f, false},
                          {"EMY9010001", "AttackSpecial", "もぐる", 2, true}};
    for (const auto& [id, action, name, strikes, isRedAtOnce] : greatest) {
        // A jump of 0 means that nobody jumps. For a blow at 2 s the others come at 1.45 s, which
        // has to last until the wave is through, and at 1.9 s, which has to lift the party in
        // time.
        for (const float jump : {0.0f, strikes - 0.55f, strikes - 0.1f}) {
            EnemyCourse course;
            course.Begin();
            Fight fight(course, id);
            int flashes = 0;
            course.Run().Events.Flash.Subscribe([&](const auto&) { ++flashes; }).AddTo(course);
            const auto boss = fight.boss->Get<BossCustomizableBehaviour>();
            const auto& skills = fight.boss->Emy()->Skills;
            const auto skill = std::ranges::find(skills, name, [](const auto& one) { return one.SkillData->Name; });
            // This has to stop the test: below, the iterator is dereferenced to get the index of
            // the skill, and with an unknown name it would be the end of the list.
            ASSERT_NE(skill, skills.end()) << name;
            const EnemySkillActionParam param{fight.boss->GetSkillIndex(*skill->SkillData), {}};
            boss->CallEnemyAction(0, *boss->GetSkillAction(action), param.Pack()).Subscribe().AddTo(course);
            constexpr float early = 0.4f;
            course.Pass(std::chrono::duration<double>(early));
            EXPECT_EQ(ShowsDanger(course.Run().MyPlayer()->Place().WorldPosition()), isRedAtOnce) << id;
            // The look at the ground has already used up 0.4 s, so only the rest is passed.
            // Without a jump the difference is below 0, and max makes it nothing.
            course.Pass(std::chrono::duration<double>(std::max(0.0f, jump - early)));
            if (jump > 0) course.Run().Events.JumpEvent.OnNext();
            // Whatever came before, this ends 0.08 s after the blow. For a blow at 2 s and a jump
            // at 1.45 s it passes 0.63 s, and without a jump 1.68 s after the first 0.4 s: 2.08 s
            // both times.
            course.Pass(std::chrono::duration<double>(strikes + 0.08f - std::max(early, jump)));
            EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), jump == 0) << id << ", " << jump;
            EXPECT_EQ(flashes, 0) << "nobody is dazzled before it is over";
            course.Pass(0.6s);
            // Asked again 0.6 s later, since a wave that is still there when the party lands would
            // only hurt it now.
            EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), jump == 0) << id << ", " << jump;
        }
    }
}

// The second time the dark alone tells of it at first. It strikes as fast as ever, and the ground is red in time.
TEST(BossFights, WhoKnowsTheGreatestAttackIsWarnedLater)
{
    EnemyCourse course;
    course.Begin();
    StrikeNobody();
    LiveLong();
    const Fight fight(course, "EMY9010001");
    const auto blackout = fight.boss->Self().Find("AttackSpecial/Blackout");
    const auto isRed = [&] { return ShowsDanger(course.Run().MyPlayer()->Place().WorldPosition()); };
    // Both rounds belong to one fight, because the boss has to have shown the dive once before it
    // counts as known. A new course for each round would make the second one a first one again.
    for (const bool isKnown : {false, true}) {
        Refill();
        auto& boss = fight.Behaviour();
        const auto dive = boss.GetSkillAction("AttackSpecial");
        boss.CallEnemyAction(0, *dive, EnemySkillActionParam{}.Pack()).Subscribe().AddTo(course);
        // After 0.9 s the two ways of telling exclude each other: the first time the ground is red
        // and the blackout is off, the second time it is the other way round.
        course.Pass(0.9s);
        EXPECT_EQ(isRed(), !isKnown);
        EXPECT_EQ(blackout->IsActive(), isKnown);
        // At 1.3 s the ground is red in both rounds and nobody is hurt yet; at 2.1 s the blow has
        // fallen. The warning may start later, but the blow has to stay between these two moments.
        course.Pass(0.4s);
        EXPECT_TRUE(isRed());
        EXPECT_EQ(course.Run().Hp.Value(), course.Run().MaxHp.Value());
        course.Pass(0.8s);
        EXPECT_LT(course.Run().Hp.Value(), course.Run().MaxHp.Value());
        // Gives the dive time to end, so that the blackout of this round can't be taken for that
        // of the next one.
        course.Pass(2s);
        EXPECT_FALSE(blackout->IsActive());
    }
}

// Plays the great attack against a party that doesn't leap, leaps once, or leaps twice. The first
// round measures what the wave itself costs, the second lets only the echo strike and compares the
// two, and the third gets over both. The round without a leap has to come first, because the
// others need its number.
TEST(BossFights, WhatHillsAnswerComesBackFromBehind)
{
    int ofWave = 0;
    for (const int leaps : {0, 1, 2}) {
        EnemyCourse course;
        course.Begin();
        const Fight fight(course, "EMY9002001");
        fight.Play("Special");
        const auto lost = [&] { return course.Run().MaxHp.Value() - course.Run().Hp.Value(); };
        // The leap comes at 1.8 s, shortly before the wave. At 3 s the wave has passed, and
        // whatever is lost by then is its doing and not that of the echo.
        course.Pass(1.8s);
        if (leaps > 0) course.Run().Events.JumpEvent.OnNext();
        course.Pass(1.2s);
        if (leaps == 0) {
            ofWave = lost();
            continue;
        }
        EXPECT_EQ(lost(), 0);
        const auto feet = course.Run().MyPlayer()->Place().WorldPosition();
        EXPECT_TRUE(ShowsDanger(feet));
        const auto& echo = *fight.boss->Self().Find("Actions/Special/Echo");
        // The second leap goes by where the echo is and not by the clock: it waits until the echo
        // is less than 2 behind the feet. It gives up after 100 steps of 0.02 s, so an echo that
        // doesn't come fails the checks below instead of hanging the test.
        for (int i = 0; i < 100 && !(echo.IsActive() && echo.place.WorldPosition().z > feet.z - 2); ++i) {
            course.Pass(0.02s);
        }
        if (leaps > 1) course.Run().Events.JumpEvent.OnNext();
        course.Pass(1s);
        EXPECT_EQ(lost() > 0, leaps == 1);
        if (leaps > 1) continue;
        // Twice the loss is compared, so that no half gets rounded: if the wave takes 100, an echo
        // that takes 49 passes and one that takes 50 doesn't.
        EXPECT_LT(2 * lost(), ofWave) << "an echo is a joke";
        course.Pass(2s);
        fight.Play("Special");
        int echoes = 0;
        bool wasHeard = false;
        for (int i = 0; i < 100; ++i) {
            course.Pass(0.1s);
            // Counts only the step in which the echo appears. One that stays for ten steps is
            // still one echo, and a second one counts only if it was gone in between for at least
            // one look.
            echoes += echo.IsActive() && !wasHeard;
            wasHeard = echo.IsActive();
        }
        EXPECT_EQ(echoes, 2) << "the second time they answer twice";
    }
}

// A question stands where it got lost, and the ground isn't red. It comes from behind, and waits for whoever is busy.
TEST(BossFights, AWindThatLosesItsWayCarriesWhoeverWaitsForIt)
{
    // The three rounds are a wind that strikes, one that is lost, and one that is lost while the
    // party is busy. Busy without being lost is left out, since only a lost wind has something to
    // wait for.
    for (const auto& [isLost, isBusy] : {std::pair(false, false), {true, false}, {true, true}}) {
        EnemyCourse course;
        course.Begin();
        Fight fight(course, "EMY9003001");
        const auto boss = fight.boss->Get<BossCustomizableBehaviour>();
        boss->SetEnabled(false);  // he does nothing by himself
        const auto gust = boss->GetSkillAction("Gust");
        // The lane is the same in all rounds; only DisableHit differs. That alone turns the blow
        // into a question mark and a lift.
        const auto lane = gust->Get<LaneAttackAction>()->CreateParam({{.DisableHit = isLost}});
        const auto skill = fight.boss->GetSkillIndex(*fight.boss->Emy()->Skills.front().SkillData);
        boss->CallEnemyAction(0, *gust, EnemySkillActionParam{skill, lane}.Pack()).Subscribe().AddTo(course);
        const auto party = course.Run().MyPlayer();
        party->Movement().ForceChangeLane(1);
        bool wasRed = false, hasWondered = false;
        float height = 0;
        for (int i = 0; i < 45; ++i) {
            // One call for both ends: at step 20, after 2 s, the condition i == 20 is true and
            // forbids acting, and at step 35, after 3.5 s, it is false and allows it again.
            if (isBusy && (i == 20 || i == 35)) course.Run().PlayerControlForbid(RunHolder::Act, i == 20);
            course.Pass(0.1s);
            for (const auto& mark : course.World().FindAll<WarningArea>(false)) {
                // Marks more than 1 to the side of the party belong to other lanes and prove
                // nothing about this one.
                if (std::abs(mark->Place().WorldPosition().x - party->Place().WorldPosition().x) > 1) continue;
                const auto question = mark->Self().Find("Wonder");
                // Red and question are told apart on the same mark: it is red while the area
                // itself is active and enabled, and it asks while its child Wonder is active. So a
                // lost wind may have a mark in the world and still not count as red.
                wasRed |= mark->IsActiveAndEnabled();
                hasWondered |= question && question->IsActive();
            }
            // Keeps the highest point of all steps, as the party may be down again when the loop
            // ends. Above 2.5 it has been carried.
            height = std::max(height, party->Place().WorldPosition().y);
        }
        EXPECT_EQ(wasRed, !isLost);
        EXPECT_EQ(hasWondered, isLost);
        EXPECT_EQ(height > 2.5f, isLost) << height;
        EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), !isLost);
    }
}

// Who is busy with his skill keeps the first wind waiting, and so the second question as well.
TEST(BossFights, NobodyWaitsForTwoLostWindsAtATime)
{
    EnemyCourse course;
    course.Begin();
    Fight fight(course, "EMY9003001");
    const auto boss = fight.boss->Get<BossCustomizableBehaviour>();
    const auto gust = boss->GetSkillAction("Both");
    // Both winds are lost ones. The second goes one lane farther and 2.7 s later, so that it falls
    // due while the party is still kept busy with the first.
    const auto lanes = gust->Get<LaneAttackAction>()->CreateParam(
        {{.DisableHit = true}, {.LaneOffset = 1, .LaneDelay = 2.7f, .DisableHit = true}});
    const auto skill = fight.boss->GetSkillIndex(*fight.boss->Emy()->Skills.front().SkillData);
    boss->CallEnemyAction(0, *gust, EnemySkillActionParam{skill, lanes}.Pack()).Subscribe().AddTo(course);
    course.Run().MyPlayer()->Movement().ForceChangeLane(1);
    const auto isAsked = [&] {
        return std::ranges::any_of(course.World().FindAll<WarningArea>(false), [](const auto& mark) {
            const auto question = mark->Self().Find("Wonder");
            return question && question->IsActive();
        });
    };
    // At 2 s the first question is up. Acting is then forbidden until 3.5 s, which is when the
    // second one would have come by its delay; only a second after the party is free again may it
    // show.
    course.Pass(2s);
    EXPECT_TRUE(isAsked());
    course.Run().PlayerControlForbid(RunHolder::Act, true);
    course.Pass(1.5s);
    EXPECT_FALSE(isAsked()) << "the first wind waits at his back";
    course.Run().PlayerControlForbid(RunHolder::Act, false);
    course.Pass(1s);
    EXPECT_TRUE(isAsked());
}

// He blows it on, back, and sneezes it two lanes away: whoever stays in its gap is never wrapped up. Now and then one
// comes that hangs low. The later ones come quickly: nobody has to cross the whole road for their gap.
TEST(BossFights, WhoGoesWithTheWindStaysInTheGapOfTheWashing)
{
    // With the same boss one party walks along with the gap and the other keeps one lane beside
    // it. The first may not be hurt by any line, and the second has to be hurt by each, which
    // proves that only the gap is free.
    for (const bool follows : {true, false}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        LiveLong();
        const Fight fight(course, "EMY9003001");
        StrikeNobody();
        auto& action = fight.Behaviour().GetSkillAction("Line")->Self();
        const auto high = action.Find("HighLine"), low = action.Find("LowLine");
        constexpr int enough = 12;
        int passed = 0, hurt = 0, leaps = 0, together = 0, inRow = 0, farOff = 0;
        float last = 0;
        bool wasSeen = false, isUp = false;
        std::set<int> gaps;
        // Ends with the twelfth line, or after 6000 steps of 0.05 s, which are 300 s. The check on
        // passed tells the two apart.
        for (int i = 0; i < 6000 && passed < enough; ++i) {
            const bool isSeen = high->IsActive();
            // A line to be stepped around and one to be leapt over may not be there at the same
            // time, so even a single step with both makes the sum differ from 0.
            together += isSeen && low->IsActive();
            constexpr float near = 2;  // it is there in a moment
            const bool comes = low->IsActive() && low->place.WorldPosition().z < course.Run().BasePosition() + near;
            // Jumps once for each low line. The exchange runs only when the line is near and hands
            // back whether it already was in the last step; ++leaps is then above 0, so it counts
            // without stopping the jump.
            if (comes && !std::exchange(isUp, comes) && ++leaps) course.Run().Events.JumpEvent.OnNext({});
            // Forgets the low line when it has gone, or the next one would find isUp still set and
            // nobody would leap.
            isUp &= comes;
            // Refilled when a line appears, so that what is missing when it goes was taken by this
            // line and not by an earlier one.
            if (isSeen && !wasSeen) Refill();
            if (isSeen) {
                // The middle of lane n lies at (n - 1.5) lane widths, and this turns that round.
                // At -1.5 widths it gives 0, at 0.5 widths it gives 2. Rounding keeps a line that
                // is slightly off its lane from being taken for the one beside it.
                const int gap = static_cast<int>(std::lround(high->place.WorldPosition().x / LaneWidth + 1.5f));
                gaps.insert(gap);
                const float at = high->place.WorldPosition().z, hovers = 0.2f;  // and then it flies
                // A line comes nearer, so its z falls. If it is seen anew, or its z has grown
                // since the last step, the next line of the row has begun, even if the object was
                // never off in between.
                inRow += !wasSeen || at > last;
                // Only counts from the second line of a row on, and only when it has come more
                // than 0.2 nearer within one step, which means that it flies. While it hovers its
                // gap may still lie at the edge; in flight it has to be on lane 1 or 2.
                farOff += inRow > 1 && last - at > hovers && (gap == 0 || gap == 3);
                last = at;
                // Whoever doesn't follow stands one lane to the right of the gap, and from lane 3
                // goes round to lane 0. So he is on the road but never in the gap.
                StandOn(follows ? gap : (gap + 1) % 4);
            }
            if (wasSeen && !isSeen) {
                ++passed;
                hurt += course.Run().Hp.Value() < course.Run().MaxHp.Value();
            }
            // A row is over only when neither line is there. Otherwise a low line in the middle
            // would make the next high one count as the first again.
            if (!isSeen && !low->IsActive()) inRow = 0;
            wasSeen = isSeen;
            course.Pass(0.05s);
        }
        EXPECT_EQ(passed, enough);
        EXPECT_GT(gaps.size(), 1u);
        EXPECT_GT(leaps, 0);
        EXPECT_EQ(together, 0) << "one steps aside or leaps, never both at once";
        EXPECT_EQ(farOff, 0);
        // Exactly as many as have passed, not just more than none: each line has to strike whoever
        // ignores its gap.
        EXPECT_EQ(hurt, follows ? 0 : enough);
    }
}

// A rush may begin in the middle of it.
TEST(BossFights, WhereNoWashingComesAnyMoreNobodyIsStruck)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    LiveLong();
    StrikeNobody();
    const Fight fight(course, "EMY9003001");
    const auto line = fight.Behaviour().GetSkillAction("Line")->Self().Find("HighLine");
    const auto isRed = [&] { return !course.World().FindAll<WarningArea>(false).empty(); };
    // Both are needed: the line has to be there and the ground has to be red, or there would be no
    // mark left for the stun to clear away.
    const auto comes = [&] { return line->IsActive() && isRed(); };
    for (int i = 0; i < 600 && !comes(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(comes());
    // Twice his whole life in one blow, dealt as if by a character. It is expected to stun him
    // here, and with that the red ground has to go within 0.3 s.
    const DamageInfo blow{.Damage = 2 * fight.boss->GetMaxHP(), .SourceType = DamageSourceType::Character};
    fight.boss->SyncDamage({.Infos = {blow}});
    course.Pass(0.3s);
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_FALSE(isRed());
}

// Plays the same great attack once to its end and once with the boss felled in the middle. His end
// has to call off the flash, the blow and the wave, and the caller of the action may not be told
// that it was done.
TEST(BossFights, TheGreatestAttackEndsWithTheBoss)
{
    for (const bool isFelled : {false, true}) {
        EnemyCourse course;
        course.Begin();
        Fight fight(course, "EMY9002001");
        int flashes = 0;
        course.Run().Events.Flash.Subscribe([&](const auto&) { ++flashes; }).AddTo(course);
        const auto boss = fight.boss->Get<BossCustomizableBehaviour>();
        const auto special = boss->GetSkillAction("Special");
        const auto blow = special->Self().Find("Attackable");
        bool isOver = false;
        const auto skill = fight.boss->GetSkillIndex(*fight.boss->Emy()->Skills.back().SkillData);
        boss->CallEnemyAction(0, *special, EnemySkillActionParam{skill, {}}.Pack())
            .Subscribe([&](bool isDone) { isOver = isDone; })
            .AddTo(course);
        // At 1.5 s the wave is under way and the blow hasn't fallen; the next look is at 2.15 s,
        // shortly after it is due. So he is felled at a moment when there is still something to
        // call off.
        course.Pass(1.5s);
        EXPECT_TRUE(special->Self().Find("AoEObj")->IsActive());
        if (isFelled) fight.boss->ForceDamage(fight.boss->HP());
        course.Pass(0.65s);
        EXPECT_EQ(flashes, isFelled ? 0 : 1);
        EXPECT_EQ(blow->IsActive(), !isFelled);
        course.Pass(3s);
        // Asked again 3 s later, so that neither a second flash nor a late one after his fall goes
        // unnoticed.
        EXPECT_EQ(flashes, isFelled ? 0 : 1);
        EXPECT_EQ(isOver, !isFelled);
        EXPECT_FALSE(blow->IsActive());
        EXPECT_FALSE(special->Self().Find("AoEObj")->IsActive());
    }
}

// Waits until the boss has laid eggs of his own accord, fells him, and expects the world to be rid
// of them 0.1 s later. That they were there is asserted first, since with none to begin with the
// last check would prove nothing.
TEST(BossFights, NothingThatHeSentStaysWhenHeGivesIn)
{
    EnemyCourse course;
    course.Begin();
    Fight fight(course, "EMY9006001");
    StrikeNobody();
    const auto eggs = [&] { return course.World().FindAll<StayAndGoAttackObject>().size(); };
    // Waits at most 600 steps of 0.1 s, one minute. The party is refilled on the way, so that it
    // doesn't matter how often it is struck before the eggs come.
    for (int i = 0; i < 600 && eggs() == 0; ++i) {
        Refill();
        course.Pass(0.1s);
    }
    ASSERT_GT(eggs(), 0u);
    fight.boss->ForceDamage(fight.boss->HP());
    course.Pass(0.1s);
    EXPECT_EQ(eggs(), 0u);
}

// He has nothing else in mind until it burns again.
TEST(BossFights, RainPutsOutACandleAndFireDoesNot)
{
    for (const std::string hero : {"CHR1073002", "CHR1008001"}) {
        EnemyCourse course;
        course.Begin({hero});
        Fight fight(course, "EMY9008001");
        std::vector<std::string> motions;
        // Writes down every motion in order, and an empty name where a track has no entry. The
        // order is needed below, where the motion right after the first "doused" is asked for.
        fight.boss->Self()
            .GetInChildren<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([&](const engine::MotionTrack::Entry& entry) { motions.push_back(entry ? entry->name : ""); })
            .AddTo(course);
        while (fight.Current() != BehaviourState::Infight) course.Pass(0.5s);
        course.Pass(2.5s);  // he is about to leap
        bool isOffGuard = false;
        const auto rain = [&] {
            course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
            // Looks once a second for 8 s, and refills first so that the party lasts. It is enough
            // if in one of these looks he is doused while his shields are up.
            for (int second = 0; second < 8; ++second) {
                Refill();
                course.Pass(1s);
                isOffGuard |= motions.back() == "doused" && fight.AreShieldsUp();
            }
        };
        rain();
        EXPECT_EQ(isOffGuard, hero == "CHR1073002");
        const auto out = std::ranges::find(motions, "doused");
        // Asserted in both directions: rain has to put him out, and the other hero may not. After
        // it, the iterator is used only if something was found.
        ASSERT_EQ(out != motions.end(), hero == "CHR1073002");
        if (out != motions.end()) EXPECT_EQ(*std::next(out), "idle") << "he leaps in the dark";
        EXPECT_GT(fight.acts, 3) << "and then he goes on";
        rain();
        // The count is compared with a truth value, which is 1 or 0: after two rains the motion
        // "again" has come exactly once, and with the other hero not at all.
        EXPECT_EQ(std::ranges::count(motions, "again"), hero == "CHR1073002") << "he doesn't tell the same joke twice";
    }
}

// In the air he still comes down. And who looks at his candle has no eye for his shields.
TEST(BossFights, RainCallsOffTheLeapsThatHaveNotBegun)
{
    struct {
        // rains is the time at which the hero uses his skill. Leaps are due at 0 s to the left
        // half and at 1.4 s to the right, so at 0.3 s neither has left the ground, at 1 s only the
        // first has, and the other hero stops neither.
        const char* hero;
        float rains;
        bool leapsLeft, leapsRight;
    } const all[] = {
        {"CHR1073002", 0.3f, false, false}, {"CHR1073002", 1, true, false}, {"CHR1008001", 0.3f, true, true}};
    for (const auto& [hero, rains, leapsLeft, leapsRight] : all) {
        EnemyCourse course;
        course.Begin({hero});
        const Fight fight(course, "EMY9008001");
        // Offsets are counted from the lane of the boss, so a lane of the road has to be turned
        // into one first. Width 2 makes him land on this lane and the one to its right.
        const auto onto = [&](std::int16_t lane, float time) {
            const auto offset = LaneOffsetTo(lane, *fight.boss->LaneMovement());
            return EnemyAttackRange{.LaneOffset = *offset, .LineOffset = 1, .Width = 2, .Time = time};
        };
        const auto pounce = fight.Behaviour().GetSkillAction("Pounce")->Get<LineAttackAction>();
        fight.Play("Pounce", pounce->CreateParam({onto(0, 0), onto(2, 1.4f)}));
        course.Pass(std::chrono::duration<double>(rains));
        course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
        const auto& figure = fight.boss->MotionController()->Place();
        // The farthest point on each side is kept, since he comes back to the middle after a leap.
        // More than half a lane counts as having leapt there, so a small sway doesn't.
        float left = 0, right = 0;
        for (int i = 0; i < 35; ++i) {
            course.Pass(0.1s);
            left = std::min(left, figure.WorldPosition().x);
            right = std::max(right, figure.WorldPosition().x);
        }
        EXPECT_EQ(left < -LaneWidth / 2, leapsLeft) << hero << ", " << rains;
        EXPECT_EQ(right > LaneWidth / 2, leapsRight) << hero << ", " << rains;
    }
    for (const bool isOff : {false, true}) {
        EnemyCourse course;
        course.Begin();
        const Fight fight(course, "EMY9008001");
        while (fight.Current() != BehaviourState::Infight) course.Pass(0.5s);
        fight.Behaviour().BeDefenceless(true);
        // The second call either repeats the first or takes it back. The shields thus have to be
        // as strong as before when it is taken back, and may not stay weak from the first call.
        fight.Behaviour().BeDefenceless(isOff);
        const auto isStruck = [](const auto& shield) { return shield->Count() > 0; };
        for (int i = 0; i < 300 && std::ranges::none_of(fight.Shields(), isStruck); ++i) {
            // Every 50 steps of 0.02 s, once a second, the party is moved to the front of its
            // reach and onto the lane of the first shield, and attacks. This repeats because one
            // attack may miss, up to six times in all.
            if (i % 50 == 0) {
                const auto& run = course.Run();
                run.MyPlayer()->LaneMovement().ForceMove(run.BasePosition() + run.MoveLimitForward());
                StandOn(static_cast<int>(std::lround(fight.ShieldPlaces().front() / LaneWidth + 1.5f)));
                run.MyPlayer()->CurrentCharacter().Attacks().Charge();
            }
            course.Pass(0.02s);
        }
        const auto shields = fight.Shields();
        const auto struck = std::ranges::find_if(shields, isStruck);
        ASSERT_NE(struck, shields.end());
        // The first shield that has been struck decides: while he is defenceless this has broken
        // it, otherwise it has only been counted.
        EXPECT_EQ((*struck)->IsBroken(), isOff);
    }
}

// Whoever tells by himself what is coming turns the ground red late. It is still in time.
TEST(BossFights, GroundIsRedLongEnoughToLeaveIt)
{
    for (const std::string id : {"EMY9006001", "EMY9008001"}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        LiveLong();
        StrikeNobody();
        const Fight fight(course, id);
        // red is how long the ground under the party has been red without a break. shortest starts
        // at 10, which no blow can leave standing unless nothing strikes, and the last check uses
        // it for that.
        float red = 0, shortest = 10;
        engine::EveryPhysicsStep()
            .Subscribe([&red](engine::Unit) {
                const bool isRed = ShowsDanger(EnemyCourse::Run().MyPlayer()->Place().WorldPosition());
                // One physics step is added while it is red, and a single step without red starts
                // from 0 again. So a warning that flickers or moves away and back counts only from
                // its last beginning.
                red = isRed ? red + engine::physicsStep : 0;
            })
            .AddTo(course);
        course.Run()
            .Events.DamageEvent
            .Subscribe([&](const InGameEvents::DamageEventParam&) {
                const bool isFollowed = !course.World().FindAll<TrackingDebuffObject>().empty();  // one sees that come
                // Taken at the moment of the damage, so it is the warning that the party had for
                // this very blow. The smallest one in 90 s has to be at least 0.55 s.
                if (!isFollowed) shortest = std::min(shortest, red);
            })
            .AddTo(course);
        for (int second = 0; second < 90; ++second) {
            Refill();
            course.Pass(1s);
        }
        EXPECT_GE(shortest, 0.55f) << id;
        EXPECT_LT(shortest, 10) << id << " strikes nobody";
    }
}

// A candle burns down with his life, and never goes out of itself.
TEST(BossFights, TheShorterTheCandleTheDarkerTheEvening)
{
    EnemyCourse course;
    course.Begin();
    Fight fight(course, "EMY9008001");
    const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
    float burnt = 0, light = 1;
    // Percent of his full life that he is left with. They have to fall, as each round takes away
    // the difference: with 1000 at most, going from 70 to 40 takes 700 - 400 = 300.
    for (const int left : {70, 40, 1}) {
        fight.boss->ForceDamage(fight.boss->HP() - fight.boss->GetMaxHP() * left / 100);
        course.Pass(0.1s);
        // Both are compared with the round before, not with fixed numbers: the figure has to have
        // sunk further and the green of the fog has to be lower each time.
        EXPECT_GT(figure->Slip.y, burnt) << left;
        EXPECT_LT(engine::Environment::Current().FogColor.g, light) << left;
        burnt = figure->Slip.y;
        light = engine::Environment::Current().FogColor.g;
    }
    constexpr float candle = 200;
    EXPECT_LT(burnt, candle) << "his flame sits on his head";
}

// Whom he has met twice meets others next. They come where he is, as the flame tells, and then it is his turn again.
TEST(BossFights, WhoIsMetTwiceByALeapMeetsTheLittleOnesNext)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    LiveLong();
    StrikeNobody();
    const Fight fight(course, "EMY9008001");
    fight.Behaviour().SetEnabled(false);  // he does nothing by himself
    const auto onto = [&](std::int16_t lane) {
        return EnemyAttackRange{
            .LaneOffset = *LaneOffsetTo(lane, *fight.boss->LaneMovement()), .LineOffset = 1, .Width = 2, .Depth = 3};
    };
    const auto& figure = fight.boss->MotionController()->Place();
    const auto pounce = fight.Behaviour().GetSkillAction("Pounce")->Get<LineAttackAction>();
    // Two leaps that strike, then the little ones, then a leap again. The party is struck in each
    // round, which is what makes him count, so all four belong to one fight and none may be left
    // out.
    for (const bool leaps : {true, true, false, true}) {
        Refill();
        // Width 2 from lane 2 on also covers lane 3, so whoever stands here is struck although the
        // leap isn't aimed at his own lane.
        StandOn(3);
        if (leaps) {
            fight.Play("Pounce", pounce->CreateParam({onto(2)}));
        } else {
            // Played without ranges, so no leap is asked for. His figure then has to stay below 1,
            // and the party still has to be hurt.
            fight.Play("Pounce");
        }
        float highest = 0;
        for (int i = 0; i < 20; ++i) {
            course.Pass(0.1s);
            highest = std::max(highest, figure.position.y);
        }
        EXPECT_EQ(highest > 1, leaps);
        EXPECT_LT(course.Run().Hp.Value(), course.Run().MaxHp.Value());
        course.Pass(3s);
    }
    // Draws what he would do next without playing it. Since the little ones he has leapt only
    // once, so there has to be a range with a width again, as his leaps have.
    const auto next = pounce->CreateParamCreator(nullptr)().Read<LineAttackParam>().Ranges;
    EXPECT_TRUE(std::ranges::any_of(next, [](const auto& range) { return range.Width > 0; }));
}

// Two lanes at first, then three and the one between them, then also one of them again. One is always free.
TEST(BossFights, WhatHeDrumsGrowsFromTimeToTime)
{
    EnemyCourse course;
    course.Begin();
    LiveLong();
    StrikeNobody();
    const Fight fight(course, "EMY9004001");
    const auto& skills = fight.boss->Emy()->Skills;
    const auto skill = std::ranges::find(skills, "QuietDrum", &Models::EnemySkillData::SkillTemplateName);
    ASSERT_NE(skill, skills.end());
    const auto draw = fight.Behaviour().GetSkillAction("QuietDrum")->CreateParamCreator(&*skill);
    for (const std::vector<std::size_t>& blows : {std::vector<std::size_t>{2}, {3, 1}, {3, 2}}) {
        const ActionParam drawn = draw();
        // Sorted by time, so the blows come out in the order in which they fall. Each has a set of
        // lanes, and a lane that is named twice for the same time still counts once.
        std::map<float, std::set<int>> struck;
        for (const auto& range : drawn.Read<LineAttackParam>().Ranges) {
            constexpr int signs = 2;
            // Action indices 0 and 1 are only signs and strike nobody, so they are left out of the
            // count. A negative index is not a sign and counts as a blow.
            const bool isSign = range.ActionIndex >= 0 && range.ActionIndex < signs;
            if (!isSign) struck[range.Time].insert(range.LaneOffset);
        }
        std::vector<std::size_t> lanes;
        for (const auto& [time, all] : struck) lanes.push_back(all.size());
        // For {3, 1} the draw holds three lanes at its first time and a single one at the next.
        // With four lanes on the road, three at once leave one free.
        EXPECT_EQ(lanes, blows);
        fight.Play("QuietDrum", drawn);
        course.Pass(0.1s);
    }
}

// He comes down beside whoever has gone to the other half, and is soon home again.
TEST(BossFights, WhoLeapsSitsOnOneHalfAlone)
{
    for (const std::int16_t half : {0, 2}) {
        EnemyCourse course;
        course.Begin();
        Fight fight(course, "EMY9008001");
        course.Run().MyPlayer()->Movement().ForceChangeLane(1);
        const auto boss = fight.boss->Get<BossCustomizableBehaviour>();
        const auto pounce = boss->GetSkillAction("Pounce");
        // The party stands on lane 1. A leap to half 0 covers lanes 0 and 1 and strikes it; one to
        // half 2 covers 2 and 3 and passes it by. So half == 0 is the answer to all of the checks
        // below.
        const auto offset = LaneOffsetTo(half, *fight.boss->LaneMovement());
        const auto param = pounce->Get<LineAttackAction>()->CreateParam(
            {{.LaneOffset = *offset, .LineOffset = 1, .Width = 2, .Depth = 3, .ActionIndex = 0}});
        const auto skill = fight.boss->GetSkillIndex(*fight.boss->Emy()->Skills.front().SkillData);
        boss->CallEnemyAction(0, *pounce, EnemySkillActionParam{skill, param}.Pack()).Subscribe().AddTo(course);
        course.Pass(0.95s);
        EXPECT_FALSE(ShowsDanger(course.Run().MyPlayer()->Place().WorldPosition())) << "his flame tells it first";
        // At 2.15 s he has landed and still sits there. Damage, the flattened figure and the treat
        // are all read at this one moment, before he goes home.
        course.Pass(1.2s);
        const auto& figure = fight.boss->MotionController()->Place();
        const engine::Vector3 party = course.Run().MyPlayer()->Place().WorldPosition();
        EXPECT_EQ(std::abs(figure.WorldPosition().x - party.x) < LaneWidth, half == 0);
        EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), half == 0);
        const auto hero = course.Run().MyPlayer()->CurrentCharacter().Self().GetInChildren<engine::WorldFigure>();
        EXPECT_EQ(hero->Stretch.y < 0.5f, half == 0) << "he sits on him";
        // empty is true where he strikes: a treat lies there only if the party was on the other
        // half.
        EXPECT_EQ(course.World().FindByTag("Treat").empty(), half == 0) << "what falls off is for who has gone aside";
        course.Pass(1.6s);
        // The local position is compared, so this asks whether his figure is back at its own place
        // under the boss, 3.75 s after the leap began.
        EXPECT_EQ(figure.position, engine::Vector3());
    }
}

// While he sits his flame leans to where he leaps on to, and to neither side before he goes home.
TEST(BossFights, WhoLeapsOnShowsWhereWhileHeSits)
{
    EnemyCourse course;
    course.Begin();
    Fight fight(course, "EMY9008001");
    const auto boss = fight.boss->Get<BossCustomizableBehaviour>();
    const auto pounce = boss->GetSkillAction("Pounce");
    const auto onto = [&](std::int16_t lane, float time) {
        return EnemyAttackRange{
            .LaneOffset = *LaneOffsetTo(lane, *fight.boss->LaneMovement()), .LineOffset = 1, .Width = 2, .Time = time};
    };
    // Left at 0 s, right at 1.5 s, left again at 3 s. Sitting on the left he leans to the right,
    // then to the left, and after the last one there is nowhere to lean to, which gives the three
    // names that are expected.
    const auto param = pounce->Get<LineAttackAction>()->CreateParam({onto(0, 0), onto(2, 1.5f), onto(0, 3)});
    std::vector<std::string> sits;
    fight.boss->MotionController()
        ->Get<SkeletonAnimationController>()
        ->CurrentTrack()
        .Subscribe([&](const MotionTrack::Entry& entry) {
            // Other motions in between are left out, so that the list holds only how he sits and
            // how he excuses himself, in order.
            if (entry && (entry->name.starts_with("sit") || entry->name == "excuse")) sits.push_back(entry->name);
        })
        .AddTo(course);
    const auto skill = fight.boss->GetSkillIndex(*fight.boss->Emy()->Skills.front().SkillData);
    boss->CallEnemyAction(0, *pounce, EnemySkillActionParam{skill, param}.Pack()).Subscribe().AddTo(course);
    course.Pass(5s);
    EXPECT_EQ(sits, (std::vector<std::string>{"sit-right", "sit-left", "excuse"}));
}

// He also whirls past, and thinks better of it. Whoever follows his arrow is never hurt, and thanked.
TEST(BossFights, WhereHePointsItIsSafe)
{
    for (const bool follows : {true, false}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        LiveLong();
        const Fight fight(course, "EMY9006001");
        StrikeNobody();
        // Other enemies are taken off the course, or a blow of theirs would be counted as if it
        // had come from the place that he points at.
        for (const auto& other : course.World().FindAll<EnemyController>()) {
            if (!other->IsBoss()) other->Self().Destroy();
        }
        bool isPointing = false;
        int points = 0, ups = 0, hurt = 0, thanks = 0;
        fight.boss->MotionController()
            ->Get<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([&](const MotionTrack::Entry& entry) {
                // Set anew with each motion and not only when he points. Once he does something
                // else, hits no longer count and treats are no longer thanks.
                isPointing = entry && (entry->name.starts_with("point-") || entry->name.starts_with("turn-"));
                ups += entry && entry->name == "skyward";
                if (!isPointing) return;
                // The last character of the name is the lane counted from 1: '3' - '1' is 2, the
                // third lane from the left. A name that begins like these but doesn't end in such
                // a digit would send the party off the road.
                const int lane = entry->name.back() - '1';
                // The party moves in the same moment in which the motion begins, so whoever
                // follows has the whole time of the pointing to be there.
                StandOn(follows ? lane : (lane + 1) % 4);
                ++points;
            })
            .AddTo(course);
        course.Run()
            .Events.DamageEvent.Subscribe([&](const InGameEvents::DamageEventParam&) { hurt += isPointing; })
            .AddTo(course);
        // Ends after 15 arrows, or after two minutes. The number is checked, so that a boss who
        // hardly points can't pass by striking nobody.
        for (int i = 0; i < 1200 && points < 15; ++i) {
            Refill();
            thanks += isPointing && !course.World().FindByTag("Treat").empty();
            course.Pass(0.1s);
        }
        EXPECT_GE(points, 15);
        EXPECT_GT(ups, 0) << "on a map north is up";
        EXPECT_EQ(hurt > 0, !follows);
        EXPECT_EQ(thanks > 0, follows);
    }
}

// Every other time one of them hops into the only gap, in good time before they roll.
TEST(BossFights, AnEggThatCannotSitStillMovesTheGap)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    const Fight fight(course, "EMY9006001");
    const auto lanes = [&] {
        std::set<long> taken;
        for (const auto& egg : course.World().FindAll<StayAndGoAttackObject>()) {
            // Collects the lanes that are taken as numbers from 0 to 3. Three of them mean that
            // exactly one gap is left, whichever lane it is.
            taken.insert(std::lround(egg->Place().WorldPosition().x / LaneWidth + 1.5f));
        }
        return taken;
    };
    while (fight.Current() != BehaviourState::Infight) course.Pass(0.1s);
    const auto lay = fight.Behaviour().GetSkillAction("Lay")->Get<ReloadAttackAction>();
    // First they lie still and the second time one of them hops, so both rounds need the same
    // fight, and false has to come first.
    for (const bool hops : {false, true}) {
        lay->Reset();
        fight.Play("Lay");
        course.Pass(0.8s);
        // One look at 0.8 s and one at 1.6 s. There are three lanes both times, so the gap may
        // move but may neither close nor widen; with a hop the two sets differ.
        const auto before = lanes();
        course.Pass(0.8s);
        EXPECT_EQ(before.size(), 3u);
        EXPECT_EQ(lanes().size(), 3u);
        EXPECT_EQ(lanes() != before, hops);
    }
}

// What follows a great wave comes from behind, or only on one half. Who can't make up his mind lets it stop on its way.
TEST(BossFights, ASecondRowIsLeaptOverOrLeft)
{
    struct Case {
        std::string boss, action;
        int lane;
        double jump;  // seconds; below 0 there is none
        bool isHurt;
    };
    // CallHome on lane 1 strikes whoever doesn't leap or leaps at 0.2 s, and misses whoever leaps
    // at 1.4 s. March still strikes after a leap at 1.7 s, as the row has halted, and misses after
    // one at 2.45 s. RowLeft strikes lane 1 but not lane 2, and RowRight strikes lane 2.
    for (const auto& [id, action, lane, jump, isHurt] :
         {Case{"EMY9006001", "CallHome", 1, -1, true}, Case{"EMY9006001", "CallHome", 1, 0.2, true},
          Case{"EMY9006001", "CallHome", 1, 1.4, false}, Case{"EMY9006001", "March", 1, 1.7, true},
          Case{"EMY9006001", "March", 1, 2.45, false}, Case{"EMY9008001", "RowLeft", 1, -1, true},
          Case{"EMY9008001", "RowLeft", 2, -1, false}, Case{"EMY9008001", "RowRight", 2, -1, true}}) {
        EnemyCourse course;
        course.Begin();
        Fight fight(course, id);
        StandOn(lane);
        fight.Play(action);
        course.Pass(std::chrono::duration<double>(std::max(0.0, jump)));
        if (jump >= 0) course.Run().Events.JumpEvent.OnNext();
        // Each case is judged 3.8 s after the call: with a leap at 2.45 s this passes the
        // remaining 1.35 s. A jump of -1 is turned into 0 here as well, so the time stays the
        // same.
        course.Pass(std::chrono::duration<double>(3.8 - std::max(0.0, jump)));
        EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), isHurt) << action << lane << jump;
    }
}

// While the row halts it is there but the ground isn't red; 0.3 s later it is, still before the
// row runs on. Both looks are taken in one round, at 1.2 s and at 1.5 s, so they pin down when the
// warning begins and not only that there is one.
TEST(BossFights, WhereARowHaltsTheGroundTellsWhenItRunsOn)
{
    EnemyCourse course;
    course.Begin();
    Fight fight(course, "EMY9006001");
    StrikeNobody();
    fight.Play("March");
    const auto isRed = [&] { return ShowsDanger(course.Run().MyPlayer()->Place().WorldPosition()); };
    course.Pass(1.2s);
    EXPECT_TRUE(fight.boss->Self().Find("Actions/March/Attackable")->IsActive());
    EXPECT_FALSE(isRed());
    course.Pass(0.3s);
    EXPECT_TRUE(isRed());
}

// Plays the same action five times in one fight. After two leaps the sign to leap is left out; in
// the fourth round the party stays on the ground and is struck, and so in the fifth it is told
// again. What a round expects depends on what the party did in those before it.
TEST(BossFights, WhoHasLeaptTwiceIsNotToldToUntilHeIsHit)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    Fight fight(course, "EMY9006001");
    fight.Behaviour().Distract(true);
    LiveLong();
    StandOn(1);
    // Found once and asked in each round, since the mark belongs to the action and isn't made
    // anew.
    const auto mark = fight.Behaviour().GetSkillAction("CallHome")->Self().GetInChildren<WarningArea>();
    for (const auto& [isTold, leaps] :
         {std::pair(true, true), {true, true}, {false, true}, {false, false}, {true, false}}) {
        StrikeNobody();
        fight.Play("CallHome");
        course.Pass(1.4s);
        EXPECT_TRUE(mark->Self().IsActive());
        // Read before the party leaps, since this round's leap may only change what the next ones
        // are told. The mark itself is there in any case; only the request to leap comes and goes.
        EXPECT_EQ(mark->AsksToLeap(), isTold);
        if (leaps) course.Run().Events.JumpEvent.OnNext();
        course.Pass(4s);
    }
}

// All rush at him where he stands, also when that can't wait.
TEST(BossFights, WhoIsStunnedInHisLeapIsHomeAtOnce)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    LiveLong();
    StrikeNobody();
    const Fight fight(course, "EMY9008001");
    const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
    // A narrow figure alone isn't enough: his shields have to be shown too, so that the fight has
    // really begun and a stun can catch him in the leap.
    const auto isOut = [&] { return figure->Stretch.x < 0.6f && fight.Shields().front()->IsShown(); };
    for (int i = 0; i < 400 && !isOut(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(isOut());
    const DamageInfo blow{.Damage = fight.boss->GetMaxHP(), .SourceType = DamageSourceType::Character};
    fight.boss->SyncDamage({.Infos = {blow}});
    course.Pass(0.2s);
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    // Only 0.2 s after the blow his figure has to be at its own place and in its own shape. If the
    // leap went on moving or stretching it, he would be rushed at where he isn't.
    EXPECT_EQ(figure->Place().position, engine::Vector3());
    EXPECT_EQ(figure->Stretch, (engine::Vector2{1, 1}));
}

// He asks whether it is askew after the first rush; by then it has to be.
TEST(BossFights, EachThudShiftsTheCrownAndTheSecondBringsTheSun)
{
    EnemyCourse course;
    course.Begin();
    Fight fight(course, "EMY9001001");
    StrikeNobody();
    const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
    int sits = 0, ducks = 0;
    fight.boss->Self()
        .GetInChildren<SkeletonAnimationController>()
        ->CurrentTrack()
        .Subscribe([&](const engine::MotionTrack::Entry& entry) {
            sits += entry && entry->name == "sit";
            ducks += entry && entry->name == "duck";
        })
        .AddTo(course);
    EXPECT_EQ(figure->Slip.turn, 0);
    float before = 0;
    // Goes on until he has sat down four times, or for 40 s at most. By then the crown has to be
    // askew by more than 20 and he has to have ducked exactly once.
    for (int i = 0; i < 400 && sits < 4; ++i) {
        Refill();
        course.Pass(0.1s);
        // The turn is compared in every step: it may stay as it is or grow, but never fall back,
        // not even for a moment between two thuds.
        EXPECT_GE(figure->Slip.turn, before);
        before = figure->Slip.turn;
    }
    EXPECT_GT(before, 20);
    EXPECT_EQ(ducks, 1);
}

// He leans over the party's half of the road, then whistles with his spout upright. One steps aside or leaps, then
// leaps.
TEST(BossFights, HisSpoutTellsWhereTheSteamComes)
{
    struct Case {
        std::string name;
        std::vector<double> leaps;
        bool stepsAside, isHurt;
    };
    // The first steam covers the left half, the second the whole road. So whoever stays has to
    // leap over both, at 1.6 s and at 2.9 s, and whoever steps aside only over the second. A leap
    // at 0.1 s is over too early to help.
    for (const auto& [name, leaps, stepsAside, isHurt] :
         std::initializer_list<Case>{{"stands", {}, false, true},
                                     {"leaps with the short one", {0.1}, false, true},
                                     {"leaps once", {1.6}, false, true},
                                     {"leaps with each long one", {1.6, 2.9}, false, false},
                                     {"steps aside", {}, true, true},
                                     {"steps aside, then leaps", {2.9}, true, false}}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        Fight fight(course, "EMY9005001");
        StrikeNobody();
        StandOn(1);
        auto& boss = fight.Behaviour();
        boss.Distract(true);  // he does nothing of his own
        const auto& movement = *fight.boss->LaneMovement();
        const auto left = LaneOffsetTo(0, movement);
        ASSERT_TRUE(left);
        const auto action = boss.GetSkillAction("Whistles")->Get<LineAttackAction>();
        // Starting at lane 0 the first is 2 lanes wide and the second 4. Their last numbers, 0.65
        // and 1.95, lie 1.3 apart, just like the two leaps that get over them.
        fight.Play("Whistles", action->CreateParam({{*left, 1, 2, 3, 0, 0.65f}, {*left, 1, 4, 3, 2, 1.95f}}));
        if (stepsAside) StandOn(2);
        double now = 0;
        const auto passUntil = [&](double time) {
            // Turns a time since the beginning into the time still to pass. After the leap at 1.6
            // s, passUntil(2.9) passes 1.3 s and passUntil(4) another 1.1 s. The times have to
            // grow, or the difference is negative.
            course.Pass(std::chrono::duration<double>(time - std::exchange(now, time)));
        };
        for (const double leap : leaps) {
            passUntil(leap);
            course.Run().Events.JumpEvent.OnNext();
        }
        passUntil(4);
        EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), isHurt) << name;
    }
}

// Tea is served on the left edge. Who leaves it there has to leap over what boils over; who is busy is waited for.
TEST(BossFights, WhoTakesWhatIsServedIsSpared)
{
    using enum InGameEvents::InputDirection;
    for (const auto& [drinks, isBusy] : {std::pair(true, false), {true, true}, {false, false}}) {
        EnemyCourse course;
        course.Begin();
        Fight fight(course, "EMY9005001");
        StrikeNobody();
        // Three swipes are enough to get from any of the four lanes to the edge, with 0.4 s for
        // each. So the test needn't know where the party starts.
        for (int i = 0; i < 3; ++i) {
            course.Run().Events.SwipeEvent.OnNext(drinks ? Left : Right);
            course.Pass(0.4s);
        }
        auto& boss = fight.Behaviour();
        fight.Play("ServeLeft");
        // What boils over is the wave of another action, Special, and not of the one that is
        // played. So it is looked up there.
        const auto wave = boss.GetSkillAction("Special")->Self().Find("AoEObj");
        bool boilsOver = false, looksFirst = false;
        fight.boss->Self()
            .GetInChildren<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([&](const engine::MotionTrack::Entry& entry) {
                // Counts only while the wave hasn't been seen yet: he has to notice that his tea
                // gets cold before it boils over, not afterwards.
                looksFirst |= entry && entry->name == "cold" && !boilsOver;
            })
            .AddTo(course);
        for (int i = 0; i < 60; ++i) {
            // From 2 s to 3.5 s the party can't act. In that round it still drinks, and nothing
            // may boil over while it is busy.
            if (isBusy && (i == 20 || i == 35)) course.Run().PlayerControlForbid(RunHolder::Act, i == 20);
            course.Pass(0.1s);
            boilsOver |= wave->IsActive();
        }
        EXPECT_EQ(boilsOver, !drinks);
        EXPECT_EQ(looksFirst, !drinks);
    }
}

// What hangs above a lane is seen before its ground is red. A soft one does good, and he minds.
TEST(BossFights, ASoftCushionThrowsUpWhoWaitsBelowIt)
{
    for (const bool isSoft : {false, true}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        Fight fight(course, "EMY9001001");
        StrikeNobody();
        StandOn(1);
        int offended = 0;
        fight.boss->Self()
            .GetInChildren<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([&](const engine::MotionTrack::Entry& entry) { offended += entry && entry->name == "offended"; })
            .AddTo(course);
        auto& boss = fight.Behaviour();
        boss.Distract(true);  // he does nothing of his own
        const auto action = boss.GetSkillAction("Cushions");
        // The first falls where the party stands, with action index 4 if it is soft and 0 if not.
        // The second one, two lanes on, is a hard one in both rounds, so there are always two
        // shadows to be counted.
        const auto falls = action->Get<LineAttackAction>()->CreateParam(
            {{.LineOffset = 1, .Depth = 3, .ActionIndex = static_cast<std::int16_t>(isSoft ? 4 : 0)},
             {.LaneOffset = 2, .LineOffset = 1, .Depth = 3, .ActionIndex = 0}});
        fight.Play("Cushions", falls);
        const auto& party = *course.Run().MyPlayer();
        course.Pass(0.2s);
        EXPECT_EQ(course.World().FindAll<PounceShadow>(false).size(), 2) << "one sees at once how wide they are";
        // The looks are at 0.2, 1, 1.6 and 2.2 s. The shadow comes first, then the red ground, and
        // then the fall, after which no shadow may be left. Under the soft one the ground isn't
        // red at all.
        course.Pass(0.8s);
        EXPECT_FALSE(ShowsDanger(party.Place().WorldPosition()));
        course.Pass(0.6s);
        EXPECT_EQ(ShowsDanger(party.Place().WorldPosition()), !isSoft);
        course.Pass(0.6s);
        EXPECT_TRUE(course.World().FindAll<PounceShadow>(false).empty());
        // The count of jumps is compared with a truth value: exactly one under the soft one,
        // though no jump was asked for, and none under the hard one.
        EXPECT_EQ(party.Movement().JumpCount(), isSoft);
        EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), !isSoft);
        course.Pass(2s);
        // He is offended exactly once after a soft one. This is read 2 s later, since his motion
        // comes only after the party has been thrown up.
        EXPECT_EQ(offended, isSoft);
    }
}

// Who is still on his way in when it falls, or comes later, isn't hurt and doesn't get in.
TEST(BossFights, ACushionHurtsOnlyWhomItFallsOn)
{
    // steps is when the party, on lane 2, swipes towards lane 1, where the cushion falls. At 1.65
    // s it is there in time to be struck. From 1.85 s on it is still on its way or comes too late,
    // and has to end up on lane 2 again, unhurt.
    for (const auto& [steps, isHurt] :
         {std::pair(1.65, true), {1.85, false}, {1.96, false}, {2.02, false}, {2.3, false}}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        Fight fight(course, "EMY9001001");
        StrikeNobody();
        StandOn(2);
        auto& boss = fight.Behaviour();
        boss.Distract(true);  // he does nothing of his own
        const auto offset = LaneOffsetTo(1, *fight.boss->LaneMovement());
        ASSERT_TRUE(offset);
        fight.Play("Cushions",
                   boss.GetSkillAction("Cushions")
                       ->Get<LineAttackAction>()
                       ->CreateParam({{.LaneOffset = *offset, .LineOffset = 1, .Depth = 3, .ActionIndex = 0}}));
        course.Pass(std::chrono::duration<double>(steps));
        course.Run().Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Left);
        course.Pass(0.6s);
        EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), isHurt) << steps;
        EXPECT_EQ(course.Run().MyPlayer()->CurrentLaneIndex(), isHurt ? 1 : 2) << steps;
    }
}

// Who has used his bed hears a complaint, and may strike him meanwhile.
TEST(BossFights, ShieldsStandWhileARainKingComplains)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    StrikeNobody();
    const Fight fight(course, "EMY9001001");
    bool complains = false;
    fight.boss->Self()
        .GetInChildren<SkeletonAnimationController>()
        ->CurrentTrack()
        .Subscribe([&](const engine::MotionTrack::Entry& entry) { complains |= entry && entry->name == "offended"; })
        .AddTo(course);
    for (int i = 0; i < 600 && !complains; ++i) {
        // As soon as something with an active lure is there the party goes below it, since the
        // complaint comes only when his bed has been used. Until then his shields may not be up,
        // which is asked in each of these steps.
        for (const auto& one : course.World().FindAll<LineAttackObject>(false)) {
            const auto lure = one->Self().Find("Lure");
            if (!lure || !lure->IsActive()) continue;
            EXPECT_FALSE(fight.AreShieldsUp());
            StandOn(static_cast<int>(std::round(one->Place().WorldPosition().x / LaneWidth + 1.5f)));
        }
        course.Pass(0.1s);
    }
    ASSERT_TRUE(complains);
    // He complains first, and 0.2 s later the shields have to stand, so that whoever strikes him
    // meanwhile finds them.
    course.Pass(0.2s);
    EXPECT_TRUE(fight.AreShieldsUp());
}

// The next shower is on its way when this one strikes.
TEST(BossFights, ItRainsOnNobodyWhoStillBlinks)
{
    EnemyCourse course;
    course.Begin();
    const Fight fight(course, "EMY9001001");
    StrikeNobody();
    StandOn(1);
    auto& boss = fight.Behaviour();
    boss.Distract(true);  // he does nothing of his own
    const auto action = boss.GetSkillAction("Rain");
    const auto omen = action->Self().Find("Omen");
    const auto here = action->Get<LaneAttackAction>()->CreateParam({{}});
    const auto isFalling = [&] { return !course.World().FindAll<StayLaneAttackObject>(false).empty(); };
    const auto& hits = course.Run().MyPlayer()->Hits();
    fight.Play("Rain", here);
    course.Pass(0.1s);
    EXPECT_TRUE(omen->IsActive());
    while (!isFalling()) course.Pass(0.1s);
    // Played again while the first shower is still falling, so that its blow and the omen of the
    // next shower come close together.
    fight.Play("Rain", here);
    for (int i = 0; i < 20 && !hits.IsHurt(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(hits.IsHurt());
    // As long as the party blinks the omen may only be seen while something is still falling. Once
    // the first shower is over it has to be hidden, which means that the next one is held back.
    for (; hits.IsHurt(); course.Pass(0.1s)) EXPECT_TRUE(isFalling() || !omen->IsActive());
    // The step after the blinking has ended the omen has to be back: the shower was put off and
    // not called off.
    course.Pass(0.1s);
    EXPECT_TRUE(omen->IsActive());
}

// He looks at where a soft one will fall. Whoever has seen an arrow above it three times has to watch his eyes.
TEST(BossFights, HisEyesTellWhereASoftCushionFalls)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    Fight fight(course, "EMY9001001");
    StrikeNobody();
    StandOn(3);
    std::string looked;
    fight.boss->Self()
        .GetInChildren<SkeletonAnimationController>()
        ->CurrentTrack()
        .Subscribe([&](const engine::MotionTrack::Entry& entry) {
            if (entry && entry->name.starts_with("look")) looked = entry->name;
        })
        .AddTo(course);
    auto& boss = fight.Behaviour();
    boss.Distract(true);  // he does nothing of his own
    const auto action = boss.GetSkillAction("Cushions");
    // The party stays on lane 3 while the cushions fall on each lane once. The arrow is expected
    // in the first round alone, and his look in all four, so the rounds have to share one fight.
    for (const auto& [lane, isTold] : {std::pair(0, true), {2, false}, {1, false}, {3, false}}) {
        const auto offset = LaneOffsetTo(lane, *fight.boss->LaneMovement());
        ASSERT_TRUE(offset);
        const auto falls = action->Get<LineAttackAction>()->CreateParam(
            {{.LaneOffset = *offset, .LineOffset = 1, .Depth = 3, .ActionIndex = 4}});
        fight.Play("Cushions", falls);
        course.Pass(1s);
        // The motions count lanes from 1: for lane 2 he has to play look_3.
        EXPECT_EQ(looked, "look_" + std::to_string(lane + 1));
        const auto falling = course.World().FindAll<LineAttackObject>();
        ASSERT_EQ(falling.size(), 1);
        EXPECT_EQ(falling.front()->Self().Find("Soft/Arrow")->IsActive(), isTold) << lane;
        // Time enough for this cushion to be gone, since the next round asks that exactly one is
        // falling.
        course.Pass(5s);
    }
}

// Once he has been heard, the ground tells later, and still tells how long it takes.
TEST(BossFights, WhoKnowsTheWhistleIsToldLaterByTheGround)
{
    EnemyCourse course;
    course.Begin();
    Fight fight(course, "EMY9005001");
    StrikeNobody();
    auto& boss = fight.Behaviour();
    boss.Distract(true);  // he does nothing of his own
    // Before the second one he breathes in, and at first the ground tells from then on.
    for (const auto& [trick, blow, told] : {std::tuple("Whistles", 1.2, 1.15),
                                            {"Whistles", 1.2, 0.5},
                                            {"SecondWind", 1.85, 1.8},
                                            {"SecondWind", 1.85, 0.5}}) {
        const auto action = boss.GetSkillAction(trick)->Get<LineAttackAction>();
        fight.Play(trick, action->CreateParam({{.LineOffset = 1, .Width = 4, .Depth = 3, .ActionIndex = 2}}));
        // Ends 0.1 s before the mark is due. For a blow at 1.2 s that is told 0.5 s ahead, the
        // mark is due at 0.7 s: at 0.6 s there may be none yet, and 0.2 s later there has to be
        // one.
        course.Pass(std::chrono::duration<double>(blow - 0.1 - told));
        EXPECT_TRUE(course.World().FindAll<WarningArea>(false).empty()) << told;
        course.Pass(0.2s);
        const auto marks = course.World().FindAll<WarningArea>(false);
        ASSERT_EQ(marks.size(), 1) << told;
        // StrikesAfter is the whole time from the mark to the blow and not what is left of it: in
        // the example 0.1 s of the 0.5 s has already gone by when it is read. If it stayed at the
        // old value, the mark would fill up too slowly for the earlier blow.
        EXPECT_NEAR(marks.front()->StrikesAfter, told, 0.01);
        course.Pass(4s);
    }
}

// He knits for the second lane: that piece hangs from his needles, and the others are gaps. The third one comes later,
// when he turns it over.
TEST(BossFights, WhatComesAlongTheLanesIsForetold)
{
    // On lane 1 the party stands where he knits first, on lane 3 where nothing comes in the
    // meantime. What he shows has to be the same in both rounds, because it depends on his piece
    // and not on the party.
    for (const int lane : {1, 3}) {
        EnemyCourse course;
        course.Begin();
        Fight fight(course, "EMY9007001");
        StrikeNobody();
        StandOn(lane);
        auto& boss = fight.Behaviour();
        boss.Distract(true);  // he does nothing of his own
        const auto action = boss.GetSkillAction("Rib");
        fight.Play("Rib", action->Get<LaneAttackAction>()->CreateParam({{}, {.LaneOffset = 1, .LaneDelay = 1.1f}}));
        course.Pass(0.9s);
        // Refilled before the ball comes, so that what is missing at the end was lost to this
        // trick.
        Refill();
        const auto omen = action->Self().Find("Omen");
        EXPECT_TRUE(omen->IsActive());
        for (int i = 0; i < 4; ++i) {
            const auto number = std::to_string(i + 1);
            // The children are numbered from 1, so i == 1 is Piece2 and Gap2. For each lane
            // exactly one of the two may show, or the picture would contradict itself.
            EXPECT_EQ(omen->Find("Struck/Piece" + number)->IsActive(), i == 1) << i;
            EXPECT_EQ(omen->Find("Free/Gap" + number)->IsActive(), i != 1) << i;
        }
        EXPECT_FALSE(ShowsDanger(course.Run().MyPlayer()->Place().WorldPosition()));
        course.Pass(2.25s);
        EXPECT_FALSE(omen->IsActive());
        EXPECT_FALSE(course.World().FindAll<StayLaneAttackObject>().empty());
        // Both parties stand on lane 1 at the end. The one that came from lane 3 isn't hurt there,
        // while the one that was there from the beginning was.
        StandOn(1);  // its ball has passed, and what lies there is wool
        course.Pass(0.3s);
        EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), lane == 1);
    }
}

// His own flood takes his bed along, one lane beside whoever is there. Later it changes its lane once.
TEST(BossFights, AGreatWaveCarriesWhoWaitsForWhatRidesOnIt)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    Fight fight(course, "EMY9001001");
    auto& boss = fight.Behaviour();
    boss.Distract(true);  // he does nothing of his own
    const auto action = boss.GetSkillAction("Special");
    const auto& party = *course.Run().MyPlayer();
    // Four floods in one fight. In the first the bed is on lane 2, and in the second whoever waits
    // on lane 2 is no longer carried; in the third it reaches lane 3, and in the fourth whoever
    // stays on lane 1 isn't carried.
    for (const auto& [waits, isCarried] : {std::pair(2, true), {2, false}, {3, true}, {1, false}}) {
        StrikeNobody();
        // Each flood has to find the party on lane 1, because the bed chooses its lane beside
        // whoever is there. Only 0.4 s later does the party go to the lane where it waits.
        StandOn(1);
        Refill();
        fight.Play("Special");
        course.Pass(0.4s);
        StandOn(waits);
        course.Pass(0.8s);
        // Read before the flood arrives, 1.2 s after the call: the mark has to name the lane of
        // the bed as the soft one exactly when the party will be carried.
        EXPECT_EQ(action->Self().GetInChildren<WarningArea>()->SoftLane == waits, isCarried) << "told to jump";
        course.Pass(1s);
        // Being carried counts as one jump and costs nothing. Whoever waits on another lane is
        // hurt by the same flood.
        EXPECT_EQ(party.Movement().JumpCount(), isCarried) << waits;
        EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), !isCarried) << waits;
        course.Pass(3s);
    }
}

// Who has just used his skill isn't hurt, and one sees that the blow hasn't simply missed him.
TEST(BossFights, WhoIsSparedByHisSkillBlinks)
{
    for (const bool uses : {false, true}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        Fight fight(course, "EMY9002001");
        fight.Behaviour().Distract(true);  // he does nothing of his own
        course.Pass(18s);
        StrikeNobody();
        Refill();
        const auto& hits = course.Run().MyPlayer()->Hits();
        fight.Play("Special");
        // The skill is used 0.6 s after the call. At 1.9 s the blow hasn't fallen, so nobody may
        // blink yet; at 2.1 s it has, and then whoever used it blinks and the other one is hurt.
        course.Pass(0.6s);
        if (uses) course.Run().Events.ActivateSkillEvent.OnNext();
        course.Pass(1.3s);
        EXPECT_FALSE(hits.IsSpared());
        course.Pass(0.2s);
        EXPECT_EQ(hits.IsSpared(), uses);
        EXPECT_EQ(course.Run().Hp.Value() < course.Run().MaxHp.Value(), !uses);
    }
}

// Cushions that still hung in the air would fall into his storm.
TEST(BossFights, HisTemperWaitsUntilHisTrickIsOver)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    StrikeNobody();
    LiveLong();
    const Fight fight(course, "EMY9001001");
    // Four times in a row, since the blow that makes him angry meets his trick at another moment
    // each time.
    for (int storm = 0; storm < 4; ++storm) {
        while (!fight.Shields().front()->IsShown()) course.Pass(0.1s);
        while (engine::World::Current().FindAll<LineAttackObject>(false).empty()) course.Pass(0.1s);
        // He loses a hundredth of his life per step until the anger is full, and after that
        // nothing more. The loop still goes on as long as he stays in the fight, which is the time
        // that he takes to finish his trick.
        while (fight.Current() == BehaviourState::Infight) {
            if (fight.Behaviour().AngerRateValue() < 1) fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
            course.Pass(0.1s);
        }
        EXPECT_EQ(fight.Current(), BehaviourState::Anger);
        course.Pass(0.5s);
        // Half a second into his storm there may be no cushion left in the world, neither falling
        // nor lying.
        EXPECT_TRUE(engine::World::Current().FindAll<LineAttackObject>(false).empty());
        while (fight.Current() == BehaviourState::Anger) course.Pass(0.1s);
    }
}

// Who has understood a game plays it on: first the soft one changes places, then it goes for a walk.
TEST(BossFights, CushionsGetHarderToTellEachTime)
{
    EnemyCourse course;
    course.Begin();
    Fight fight(course, "EMY9001001");
    const auto& skills = fight.boss->Emy()->Skills;
    const auto skill = std::ranges::find(skills, "Beds", &Models::EnemySkillData::AttackParamName);
    ASSERT_NE(skill, skills.end());
    const auto draw = fight.Behaviour().GetSkillAction("Cushions")->CreateParamCreator(&*skill);
    // Indices from 4 on are soft and those from 5 on also move, so a cushion that moves is counted
    // in both lists.
    constexpr int soft = 4, softAndMoves = 5;
    std::vector<std::ptrdiff_t> all, moving;
    for (int i = 0; i < 5; ++i) {
        // Only drawn and not played: drawing alone moves him on to the next, harder pattern. An
        // additional draw anywhere before this loop would shift all the numbers expected below.
        const auto ranges = draw().Read<LineAttackParam>().Ranges;
        all.push_back(std::ranges::count_if(ranges, [](const auto& range) { return range.ActionIndex >= soft; }));
        moving.push_back(
            std::ranges::count_if(ranges, [](const auto& range) { return range.ActionIndex >= softAndMoves; }));
    }
    // Read together: the first draw has one soft one that stays, the second one that moves, the
    // third one of each, and the last two have three, two of which move.
    EXPECT_EQ(all, (std::vector<std::ptrdiff_t>{1, 1, 2, 3, 3}));
    EXPECT_EQ(moving, (std::vector<std::ptrdiff_t>{0, 1, 1, 2, 2}));
}

// He counts to three, and the next time he has to think before he knows what comes then.
TEST(BossFights, ARopeTurnsAnotherWayEachTime)
{
    EnemyCourse course;
    course.Begin();
    Fight fight(course, "EMY9007001");
    StrikeNobody();
    auto& boss = fight.Behaviour();
    boss.Distract(true);
    const auto count = boss.GetSkillAction("Count");
    const auto& skills = fight.boss->Emy()->Skills;
    const auto skill = std::ranges::find(skills, "Count", &Models::EnemySkillData::SkillTemplateName);
    ASSERT_NE(skill, skills.end());
    const auto draw = count->CreateParamCreator(&*skill);
    // The first two turns are the same each time; only the third changes, from RopeThree to
    // RopeWait. Both counts therefore have to happen in the same fight.
    for (const std::string third : {"RopeThree", "RopeWait"}) {
        fight.Play("Count");
        for (const auto& turn : {std::string("RopeOne"), std::string("RopeTwo"), third}) {
            // Each turn takes 1.8 s, and its scene is looked for in the middle of it, at 0.9, 2.7
            // and 4.5 s. So a small shift in time doesn't make it look at the neighbouring turn.
            course.Pass(0.9s);
            EXPECT_TRUE(boss.GetSkillAction(turn)->Self().Find("Scene")->IsActive()) << turn;
            course.Pass(0.9s);
        }
        course.Pass(3s);
    }
}

// Puts the boss on the course by hand and starts the battle only after somebody listens. The event
// comes once, at the start, and whoever subscribes later would miss it. It has to come exactly
// once.
TEST(BossFights, WhoNeverGetsAngryTellsItWhenTheDisplayKnowsHim)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    const auto boss = course.Put("EMY9004001", 24, 1, true);
    int told = 0;
    course.Run().Events.OffAngerGageEvent.Subscribe([&](engine::Unit) { ++told; }).AddTo(course);
    boss->StartBattle();
    EXPECT_EQ(told, 1);
}

// "When the ground at your feet turns red, a step back is enough": so it must be.
TEST(BossFights, TheFirstOfAllStrikesWhereOneStandsAndNotBehind)
{
    for (const bool obeys : {true, false}) {
        EnemyCourse course;
        course.Begin();
        auto& run = course.Run();
        Fight fight(course, "EMY9001004");
        // Waits for the first blow that he begins by himself, for a minute at most, and the next
        // line stops the test if there was none. Otherwise the party that obeys would pass without
        // having been in danger.
        const auto strikes = [&] { return course.World().FindAll<LineAttackObject>(); };
        for (int i = 0; i < 600 && strikes().empty(); ++i) course.Pass(0.1s);
        ASSERT_FALSE(strikes().empty());
        // Refilled when the blow has been announced, so that health is whole at the end exactly if
        // this one has missed.
        Refill();
        if (obeys) run.Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Down);
        course.Pass(1.7s);
        EXPECT_EQ(run.Hp.Value() == run.MaxHp.Value(), obeys);
    }
}

// What an anglerfish sends along the lanes from afar never comes where his lamp shines, and that is beside the party.
TEST(BossFights, AnAnglerfishSendsNothingIntoHisLight)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    StrikeNobody();
    LiveLong();
    const Fight fight(course, "EMY9010001");
    const auto laneOf = [](const auto& thing) {
        // Here the lane is found from its borders: lane 0 reaches from -2 to -1 lane widths, so
        // its middle at -1.5 gives floor(-1.5) + 2 = 0. A shot that flies anywhere within its lane
        // still gets the right number.
        return static_cast<int>(std::floor(thing->Place().WorldPosition().x / LaneWidth)) + 2;
    };
    std::set<int> struck;
    bool wasComing = false;
    int volleys = 0;
    for (int i = 0; i < 3000 && struck.size() < 4; ++i) {
        Refill();
        course.Pass(0.1s);
        auto coming = course.World().FindAll<ShotAttackObject>(false);
        const auto lights = course.World().FindAll<LampLight>(false);
        const float feet = course.Run().MyPlayer()->Place().WorldPosition().z;
        // What has already flown past the feet is no longer coming. If it stayed in the list, two
        // volleys could run into each other and be counted as one.
        std::erase_if(coming, [feet](const auto& shot) { return shot->Place().WorldPosition().z < feet; });
        if (wasComing && coming.empty()) ++volleys;
        // After each volley the party moves on by one lane, and from lane 3 back to lane 0. As the
        // light stands beside it, each lane is struck sooner or later, and the loop ends when all
        // four have been.
        StandOn(volleys % 4);
        for (const auto& shot : coming) {
            struck.insert(laneOf(shot));
            for (const auto& light : lights) ASSERT_NE(laneOf(shot), laneOf(light));
        }
        // Only in the first step of a volley: there has to be exactly one light, and one lane
        // beside the party. Later the party may already have moved.
        if (!coming.empty() && !std::exchange(wasComing, true)) {
            ASSERT_EQ(lights.size(), 1u);
            EXPECT_EQ(std::abs(laneOf(lights.front()) - course.Run().MyPlayer()->CurrentLaneIndex()), 1);
        }
        wasComing = !coming.empty();
    }
    EXPECT_EQ(struck.size(), 4u);
}

// Whoever goes along with his light to the end is given one. Who stays behind isn't, and the second walk hurries.
TEST(BossFights, AnAnglerfishThanksWhoWalksWithHim)
{
    for (const bool walks : {true, false}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9010001");
        const auto dark = fight.boss->Self().Find("Stroll/Dark");
        bool wasDark = false, isThanked = false;
        std::vector<int> lengths;  // in tenths of a second
        for (int i = 0; i < 3000 && lengths.size() < 3; ++i) {
            Refill();
            for (const auto& light : course.World().FindAll<LampLight>(false)) {
                // On the road the sum is above 0, so cutting off the fraction gives the lane: the
                // middle of lane 1 at -0.5 widths gives 1.5 and so 1.
                const int lane = static_cast<int>(light->Place().WorldPosition().x / LaneWidth + 2);
                // Whoever doesn't walk along is two lanes away, which is on the road and outside
                // the light from each of the four lanes.
                StandOn(walks ? lane : (lane + 2) % 4);
            }
            // A new walk begins when it gets dark, with a length of 0 that grows by one with each
            // step while it stays dark.
            if (dark->IsActive() && !std::exchange(wasDark, true)) lengths.push_back(0);
            wasDark = dark->IsActive();
            if (wasDark) ++lengths.back();
            course.Pass(0.1s);
            isThanked |= std::ranges::any_of(course.World().FindAll<EnemyAttackable>(false),
                                             [](const auto& gift) { return gift->Self().Name() == "OwnLight"; });
        }
        EXPECT_EQ(isThanked, walks);
        // The loop ends when the third walk begins, so the first two are complete and can be
        // compared. The third one has only just begun, and its length says nothing.
        ASSERT_EQ(lengths.size(), 3u);
        EXPECT_LT(lengths[1], lengths[0]);
    }
}

// His lamp tells where he won't strike, whatever he is about to do, also while it moves on, and when he has lost it.
// When he dives with it one sees where he comes up. Only his great attack takes all of the ground.
TEST(BossFights, WhoStaysInAnAnglerfishsLightIsSafe)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    StrikeNobody();
    const Fight fight(course, "EMY9010001");
    // Only the boss is left, since the light says nothing about the blows of others and each hit
    // is counted against him.
    for (const auto& other : course.World().FindAll<EnemyController>()) {
        if (other != fight.boss) other->Self().SetActive(false);
    }
    std::set<int> lanes;
    int hits = 0, finds = 0;
    course.Run()
        .Events.DamageEvent
        .Subscribe([&](const InGameEvents::DamageEventParam& hit) {
            // Hits during his anger don't count, because his great attack takes the whole ground.
            // Blows that cost nothing don't count either.
            hits += hit.Damage > 0 && fight.Current() != BehaviourState::Anger;
        })
        .AddTo(course);
    for (int i = 0; i < 1500; ++i) {
        Refill();
        for (const auto& light : course.World().FindAll<LampLight>(false)) {
            const int lane = static_cast<int>(light->Place().WorldPosition().x / LaneWidth + 2);
            lanes.insert(lane);
            StandOn(lane);
            const bool isLed = fight.boss->Self().Find("Stroll/Dark")->IsActive();
            // Above its lane within half a unit, except on the walk, when it is dark and the lamp
            // may be ahead of its light.
            if (!isLed) EXPECT_NEAR(light->Lamp.x, light->Place().WorldPosition().x, 0.5f) << "it hangs over its lane";
        }
        const auto party = course.Run().MyPlayer();
        const bool dives = fight.boss->Self().Find("Seek/Fin")->IsActive();
        // In the dive there is no lamp to stand under. So the party waits until the ground below
        // it gets red and then goes two lanes away, which has to be far enough.
        if (dives && ShowsDanger(party->Place().WorldPosition())) {
            StandOn((party->CurrentLaneIndex() + 2) % 4);
            ++finds;
        }
        course.Pass(0.1s);
    }
    EXPECT_EQ(lanes.size(), 4u) << "he shines everywhere in time";
    EXPECT_GT(finds, 0) << "he comes after whoever is there";
    EXPECT_EQ(hits, 0);
}

// When his life is nearly gone his lamp is out before he bites, and he dives among his shields, too.
TEST(BossFights, AnAnglerfishInNeedAsksOneToRememberHisLight)
{
    for (const bool isWeak : {false, true}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9010001");
        // Leaves him a quarter of his life. Everything else is the same in both rounds, so the
        // difference below comes from that alone.
        if (isWeak) fight.boss->ForceDamage(fight.boss->HP() * 3 / 4);
        const auto& self = fight.boss->Self();
        const auto stroll = self.Find("Stroll/Dark"), fin = self.Find("Seek/Fin");
        bool divesNear = false;
        int lit = 0, unlit = 0;
        for (int i = 0; i < 600; ++i) {
            Refill();
            course.Pass(0.1s);
            divesNear |= fight.Current() == BehaviourState::Infight && fin->IsActive();
            const bool bites =
                std::ranges::any_of(course.World().FindAll<LineAttackObject>(false), [](const auto& one) {
                    const auto mark = one->Self().template GetInChildren<WarningArea>(false);
                    // Only jaws whose mark hasn't been struck yet count: the question is whether
                    // the lamp still shines while he threatens to bite, and not afterwards.
                    return one->Self().Name() == "Jaws" && mark && !mark->IsStruck;
                });
            // The condition chooses which of the two numbers is raised: unlit if there is no
            // light, lit if there is one. Steps on the dark walk are left out.
            if (bites && !stroll->IsActive()) ++(course.World().FindAll<LampLight>(false).empty() ? unlit : lit);
        }
        // Even a weak one still has his lamp now and then while he bites; what is new in need is
        // that he also bites without it.
        EXPECT_GT(lit, 0);
        EXPECT_EQ(unlit > 0, isWeak);
        EXPECT_EQ(divesNear, isWeak);
    }
}

// In the dark he finds whoever stands still, and by that loses his lamp. He can be led to it: it rolls away, and
// whoever goes along with it gets a light as thanks. From then on he has lost it already.
TEST(BossFights, AnAnglerfishIsLedToHisLamp)
{
    for (const bool leads : {true, false}) {
        EnemyCourse course;
        course.Begin();
        const Fight fight(course, "EMY9010001");
        const auto lamp = fight.boss->Self().Find("Seek/LostLamp");
        const auto found = fight.boss->Self().Find("Seek/Found");
        for (const bool isFirst : {true, false}) {
            fight.Play("Seek");
            // The lanes where the lamp has lain. As long as it is empty the lamp hasn't been seen
            // in this round, and the check on the first blow relies on that.
            std::set<int> places;
            bool wasFound = false, strikes = false, strikesFirst = false;
            for (int i = 0; i < 120; ++i) {
                if (lamp->IsActive()) {
                    const int lane = static_cast<int>(std::floor(lamp->place.WorldPosition().x / LaneWidth)) + 2;
                    places.insert(lane);
                    // Whoever doesn't lead stands on the neighbouring lane: ^ 1 swaps 0 with 1 and
                    // 2 with 3, so he never leaves the road.
                    StandOn(leads ? lane : lane ^ 1);
                }
                Refill();
                course.Pass(0.1s);
                wasFound |= found->IsActive();
                for (const auto& rise : course.World().FindAll<LineAttackObject>(false)) {
                    if (rise->Self().Name() != "Surfacing") continue;
                    strikes = true;
                    strikesFirst |= places.empty();
                    const auto mark = rise->Self().GetInChildren<WarningArea>();
                    if (!lamp->IsActive() || !mark || !mark->Self().IsActive()) continue;
                    // The nearest edge of the red ground has to stay clear of the lamp: a mark 2
                    // wide has to have its middle more than 1 away from it.
                    const float away = mark->Place().WorldPosition().x - lamp->place.WorldPosition().x;
                    EXPECT_GT(std::abs(away), mark->Width / 2) << "nobody is struck in the light";
                }
            }
            EXPECT_GT(places.size(), leads ? 1u : 0u) << "it rolls away from him";
            EXPECT_EQ(wasFound, leads);
            // The first time he strikes before the lamp is lost, whoever leads him. The second
            // time it is lost already, so he strikes only if nobody leads him to it.
            EXPECT_EQ(strikes, isFirst || !leads);
            EXPECT_EQ(strikesFirst, isFirst);
        }
    }
}

// What he says when he comes up is true: he has found only who is hit.
TEST(BossFights, AnAnglerfishKnowsWhetherHeHasFoundSomebody)
{
    for (const bool flees : {true, false}) {
        EnemyCourse course;
        course.Begin();
        LiveLong();
        const Fight fight(course, "EMY9010001");
        const auto fin = fight.boss->Self().Find("Seek/Fin");
        const auto party = course.Run().MyPlayer();
        fight.Play("Seek");
        std::string said;
        for (int i = 0; i < 60 && said.empty(); ++i) {
            // Whoever flees goes two lanes away as soon as the ground below him is red; the other
            // one stays. Everything else is the same, so what he says depends only on whether he
            // has struck.
            if (flees && ShowsDanger(party->Place().WorldPosition())) StandOn((party->CurrentLaneIndex() + 2) % 4);
            course.Pass(0.1s);
            for (const auto& rise : course.World().FindAll<LineAttackObject>(false)) {
                const auto word = rise->GetInChildren<WorldText>(false);
                // The first text that a surfacing object carries ends the loop. If none comes
                // within 6 s it stays empty, and the comparison below fails.
                if (rise->Self().Name() == "Surfacing" && word) said = word->Text;
            }
        }
        EXPECT_FALSE(fin->IsActive());
        EXPECT_EQ(said, flees ? "あれ？" : "いた！");
    }
}

// Soft beats count lanes and hurt nobody; the loud one strikes these and no other. Later he remembers the
// lane that he left out, and strikes it afterwards.
TEST(BossFights, ThunderStrikesTheLanesThatItHasCounted)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    StrikeNobody();
    LiveLong();
    const std::set<std::size_t> sizes{1, 2, 3};
    const Fight fight(course, "EMY9004001");
    std::set<float> counted, red;
    std::set<std::size_t> struck;
    int since = 0;  // the last blow: some marks outlast it a little
    // Runs for at least a minute, even when all sizes have been seen, so that the lanes are
    // compared often enough. Then it goes on only while a size is missing, up to ten minutes.
    for (int i = 0; i < 600 || (i < 6000 && struck != sizes); ++i) {
        Refill();
        red.clear();
        for (const auto& beat : course.World().FindAll<LineAttackObject>(false)) {
            const auto first = beat->Self().Find("First"), next = beat->Self().Find("Next");
            if (!first) continue;  // another attack
            // Counted in half lanes, so the middles are at -3, -1, 1 and 3. These are whole
            // numbers, which makes it possible to compare them in a set of floats.
            const float lane = std::round(beat->Place().WorldPosition().x / LaneWidth * 2);
            if (first->IsActive() || next->IsActive()) counted.insert(lane);
            if (!beat->Self().GetAllInChildren<WarningArea>(false).empty()) red.insert(lane);
        }
        if (!red.empty()) {
            since = 0;
            struck.insert(red.size());
            // Whenever the ground is red, exactly the lanes that the soft beats have shown may be
            // red. It is asserted in every such step, so one lane too many or too few ends the
            // test.
            ASSERT_EQ(red, counted);
        } else if (++since <= 3) {
            counted.clear();
        }
        course.Pass(0.1s);
    }
    EXPECT_EQ(struck, sizes);
}

// A child that finds somebody before it laughs. Where nobody plays with it lightning comes. What is struck meanwhile is
// always the lane of who stays behind. The child's own isn't struck in the first game; later it is, and free again for
// a while before it looks.
TEST(BossFights, ThunderSparesWhoPlaysWithItsChild)
{
    for (const bool plays : {true, false}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9004001");
        // since counts the steps in which the lane of the child hasn't been red. It begins at 99,
        // so a child that looks before anything was struck passes.
        int laughs = 0, tears = 0, bolts = 0, games = 0, since = 99;
        std::set<int> struckGames;
        bool wasThere = false;
        for (int i = 0; i < 900; ++i) {
            Refill();
            const auto child = fight.boss->Self().Find("SearchThunder/Child");
            const int lane = static_cast<int>(std::floor(child->place.WorldPosition().x / LaneWidth)) + 2;
            // The child may hide beside the road, where the number would be below 0 or above 3.
            // The party then goes to the edge that is nearest to it.
            if (child->IsActive() && plays) StandOn(std::clamp(lane, 0, 3));
            laughs += child->Find("Laughing")->IsActive();
            tears += child->Find("Crying")->IsActive();
            std::set<int> red;
            for (const auto& mark : course.World().FindAll<WarningArea>(false)) {
                red.insert(static_cast<int>(std::floor(mark->Place().WorldPosition().x / LaneWidth)) + 2);
            }
            games += child->IsActive() && !wasThere;
            wasThere = child->IsActive();
            since = red.contains(lane) ? 0 : since + 1;
            // Before it looks, its lane has to have been free in at least four steps one after the
            // other, so whoever wants to be found can get there in time.
            if (child->Find("Peeping")->IsActive() && child->IsActive()) EXPECT_GE(since, 4);
            if (child->Find("Hidden")->IsActive() && child->IsActive() && !red.empty()) {
                struckGames.insert(games);
                EXPECT_EQ(red.size(), 2u);
                // While it hides two lanes are red. In the first game its own isn't one of them,
                // and from the second on it is.
                EXPECT_EQ(red.contains(lane), games > 1);
                if (!plays) EXPECT_TRUE(red.contains(EnemyCourse::Run().MyPlayer()->CurrentLaneIndex()));
            }
            // Red ground while the child cries is the lightning. It is counted apart from what is
            // struck while it hides, which comes in both rounds.
            bolts += child->Find("Crying")->IsActive() && child->IsActive() && !red.empty();
            course.Pass(0.1s);
        }
        EXPECT_EQ(laughs > 0, plays);
        EXPECT_EQ(tears > 0, !plays);
        EXPECT_EQ(bolts > 0, !plays);
        // Makes sure that the checks on the red lanes have run in a first and in a second game.
        // Without it a child that was never struck beside would pass.
        EXPECT_TRUE(struckGames.contains(1) && struckGames.contains(2));
    }
}

// Who runs through what a boss leaves by mistake is better for it, and sees it in his face.
TEST(BossFights, GiftsDoGoodAndTheBossSeesThemTaken)
{
    for (const auto& [id, reaction] : {std::pair("EMY9001001", "shy")}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        StrikeNobody();
        LiveLong();
        const Fight fight(course, id);
        std::set<std::string> motions;
        fight.boss->Self()
            .GetInChildren<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([&](const engine::MotionTrack::Entry& entry) {
                if (entry) motions.insert(entry->name);
            })
            .AddTo(course);
        int hits = 0;
        // Ends as soon as his face shows it, and after 250 s at the latest.
        for (int i = 0; i < 2500 && !motions.contains(reaction); ++i) {
            Refill();
            for (const auto& gift : course.World().FindAll<EnemyAttackable>(false)) {
                if (gift->Self().tag != "Treat") continue;
                const int lane = static_cast<int>(gift->Place().WorldPosition().x / LaneWidth + 2);
                StandOn(lane);
                // Asked right after the party has gone to the lane of the gift. Refilled at the
                // start of the step, it may not have lost anything.
                hits += course.Run().Hp.Value() < course.Run().MaxHp.Value();
            }
            course.Pass(0.1s);
        }
        EXPECT_TRUE(motions.contains(reaction)) << id;
        EXPECT_EQ(hits, 0) << id;
    }
}

// He would never burn a dumpling. Beside it his look is hot, and later he drops two at once.
TEST(BossFights, AStareSparesWhatItIsFixedOn)
{
    // aside is 0 for whoever goes with the dumpling and 1 for whoever keeps beside it. The third
    // round has two dumplings, and staying with the one that was looked at last has to do as well.
    for (const auto& [stare, aside] : {std::pair("Stare", 0), {"Stare", 1}, {"StareAtBoth", 0}}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9009003");
        fight.Behaviour().Distract(true);  // he does nothing of his own
        int taken = 0, hits = 0;
        for (int i = 0; i < 300; ++i) {
            // Played every 60 steps of 0.1 s, so five times in 30 s.
            if (i % 60 == 0) fight.Play(stare);
            for (const auto& treat : course.World().FindAll<EnemyAttackable>(false)) {
                if (treat->Self().Name() != "RollingDumpling") continue;
                const auto at = treat->Place().WorldPosition();
                // Whoever keeps aside is two lanes away while the dumpling is still far, and one
                // lane when it is within 1. With aside 0 both are 0 and he stays on its lane.
                const int lane = static_cast<int>(at.x / LaneWidth + 2), away = at.z > 1 ? 2 * aside : aside;
                // Goes to the right from lanes 0 and 1 and to the left from 2 and 3, so that even
                // two lanes stay on the road: 1 + 2 is 3, and 2 - 2 is 0.
                StandOn(lane + (lane < 2 ? away : -away));
                taken += treat->Self().Find("Thanks")->IsActive();
            }
            course.Pass(0.1s);
            hits += course.Run().Hp.Value() < course.Run().MaxHp.Value();
        }
        EXPECT_EQ(hits > 0, aside == 1) << stare;
        EXPECT_TRUE(taken > 0 || aside == 1) << stare;
    }
}

// What shines of him burns below, and only that; what he thinks better of doesn't.
TEST(BossFights, WhereAMoonIsDarkItIsSafe)
{
    for (const bool reads : {true, false}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9009001");
        const auto moon = fight.Behaviour().GetSkillAction("Phases")->Self().Find("Moon");
        int hits = 0;
        std::set<std::set<int>> phases;
        // Kept up to date while there is no moon. The first blow of a night has to strike this
        // lane, so that a party that doesn't move is struck; then it is emptied until the next
        // night.
        std::optional<int> sleeper;  // his lane, until the first blow of a night
        for (int i = 0; i < 900 && phases.size() < 6; ++i) {
            Refill();
            if (!moon->IsActive()) sleeper = course.Run().MyPlayer()->CurrentLaneIndex();
            course.Pass(0.1s);
            if (!moon->IsActive()) continue;
            std::set<int> lit, red;
            for (int lane = 0; lane < 4; ++lane) {
                // The children of Dark are in the order of the lanes, and each one covers its part
                // of the moon. Where it is off, the moon shines.
                if (!moon->Find("Dark")->Children()[static_cast<std::size_t>(lane)]->IsActive()) lit.insert(lane);
            }
            for (const auto& mark : course.World().FindAll<WarningArea>(false)) {
                red.insert(static_cast<int>(std::floor(mark->Place().WorldPosition().x / LaneWidth)) + 2);
            }
            if (!red.empty()) {
                // Compared only when something is red, since the moon is to be read before the
                // ground shows it. Once it does, it has to be exactly the lanes that shine.
                EXPECT_EQ(red, lit);
                if (sleeper) EXPECT_TRUE(red.contains(*sleeper)) << "nothing to do";
                sleeper.reset();
                phases.insert(lit);
            }
            for (int lane = 0; lane < 4; ++lane) {
                // Whoever reads the moon goes to a lane that isn't lit, and the other one to a lit
                // one. If several fit, the last call counts, which is the one farthest to the
                // right.
                if (lit.contains(lane) != reads) StandOn(lane);
            }
            hits += course.Run().Hp.Value() < course.Run().MaxHp.Value();
        }
        EXPECT_GE(phases.size(), 6u);
        EXPECT_EQ(hits > 0, !reads);
    }
}

// Plays two great attacks that both strike the party and compares what becomes of it: the one
// presses it flat on the ground, the other throws it up and leaves its figure tall. Afterwards it
// has to stand on the ground in both cases.
TEST(BossFights, WhomASkewerRollsOverLiesFlat)
{
    for (const auto& [id, action, isFlat] :
         {std::tuple("EMY9009001", "Special", true), {"EMY9001001", "Special", false}}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        StrikeNobody();
        LiveLong();
        const Fight fight(course, id);
        fight.Behaviour().Distract(true);
        fight.Play(action);
        const auto party = course.Run().MyPlayer();
        // Height is measured from where the party stands before the blow, so the check doesn't
        // depend on how high the road lies.
        const float ground = party->Place().WorldPosition().y;
        float highest = 0, flattest = 1;
        for (int i = 0; i < 80; ++i) {
            course.Pass(0.05s);
            // The highest and the flattest moment within 4 s are kept, since both are over when
            // the loop ends. Below 0.4 it has stayed down, and below 0.5 of its height it was
            // flat.
            highest = std::max(highest, party->Place().WorldPosition().y - ground);
            flattest = std::min(flattest, party->CurrentCharacter().Self().GetInChildren<WorldFigure>()->Stretch.y);
        }
        EXPECT_LT(course.Run().Hp.Value(), course.Run().MaxHp.Value()) << id;
        EXPECT_EQ(highest < 0.4f, isFlat) << id << ", " << highest;
        EXPECT_EQ(flattest < 0.5f, isFlat) << id << ", " << flattest;
        EXPECT_TRUE(party->IsGrounded());
    }
}

// As children play it: he looks up, and it gets hot for who moves. Who doesn't is a statue, and gets what statues get.
TEST(BossFights, WhoKeepsStillWhileAMoonLooksUpIsNotSeen)
{
    for (const bool moves : {false, true}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9009001");
        std::map<std::string, int> motions;
        std::string now;
        fight.boss->Self()
            .GetInChildren<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([&](const engine::MotionTrack::Entry& entry) {
                now = entry ? entry->name : "";
                ++motions[now];
            })
            .AddTo(course);
        const auto offer = fight.boss->Self().Find("Peek/Offer");
        int hits = 0;
        bool isOffered = false;
        for (int i = 0; i < 1500 && motions["peek"] < 4; ++i) {
            Refill();
            course.Pass(0.1s);
            isOffered |= offer->IsActive();
            const bool shines = !course.World().FindAll<StayLaneAttackObject>(false).empty();
            // In no step may the offer be there while something still shines on a lane, because it
            // is the sign that one may move again.
            EXPECT_FALSE(offer->IsActive() && shines) << "one may move again";
            // Changes the lane in each step, but only while he looks up. In all other moments both
            // parties stand still, so only this can give the one away.
            if (moves && now == "peek") StandOn(i % 4);
            // Counted only while he plays "seen", so that a blow from another trick isn't taken
            // for the punishment.
            hits += now == "seen" && course.Run().Hp.Value() < course.Run().MaxHp.Value();
        }
        EXPECT_GE(motions["peek"], 4);
        EXPECT_EQ(motions["seen"] > 0, moves);
        EXPECT_EQ(motions["envy"] > 0, !moves) << "who eats?";
        EXPECT_EQ(isOffered, !moves);
        EXPECT_EQ(hits > 0, moves);
    }
}

// Half his life is gone, and he eats them all. It gets day, and no rush wakes him.
TEST(BossFights, AMoonWhoIsFullSleepsByDay)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    StrikeNobody();
    LiveLong();
    const Fight fight(course, "EMY9009001");
    fight.boss->ForceDamage(fight.boss->HP() * 2 / 3);
    // A reference and not a copy, so that it follows the sky while time goes by.
    const auto& sky = engine::Environment::Current().Sky;
    const auto passUntil = [&](bool isDay) {
        // Waits for day or for its end, up to 30 s each. While it waits for the end it keeps
        // breaking his shields, and he still may not be stunned as long as it is day.
        for (int i = 0; i < 300 && (sky == "sky_noon") != isDay; ++i) {
            if (!isDay) fight.BreakShields();
            course.Pass(0.1s);
            EXPECT_FALSE(fight.Current() == BehaviourState::Stun && sky == "sky_noon");
        }
        return (sky == "sky_noon") == isDay;
    };
    EXPECT_TRUE(passUntil(true));
    EXPECT_TRUE(passUntil(false));
}

// Writes down the notes that a bell tells and those that it rings, and compares them while it
// rings. Where the rings fly is compared with the last note as well, so neither the order nor the
// side may differ from what was told.
TEST(BossFights, ABellRingsWhereItHasToldAndInThatOrder)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    StrikeNobody();
    LiveLong();
    const Fight fight(course, "EMY9002001");
    std::string told, rung;
    int melodies = 0;
    fight.boss->Self()
        .GetInChildren<SkeletonAnimationController>()
        ->CurrentTrack()
        .Subscribe([&](const engine::MotionTrack::Entry& entry) {
            if (!entry || fight.Current() != BehaviourState::Infight) return;
            if (entry->name.starts_with("tell_")) {
                // The first note told after some have been rung begins a new melody, so both are
                // emptied before it is added.
                if (!rung.empty()) told.clear(), rung.clear();
                told += entry->name.back();
            } else if (entry->name.starts_with("ring_")) {
                rung += entry->name.back();
                // Compared after each ring and not only at the end: if "lrm" was told, "l", "lr"
                // and "lrm" are right, and "m" as the first is wrong. The last of them is equal to
                // what was told and counts as a whole melody.
                EXPECT_TRUE(told.starts_with(rung)) << told << ", " << rung;
                melodies += told == rung;
            }
        })
        .AddTo(course);
    std::set<char> sides, lit;
    for (int i = 0; i < 900 && (melodies < 4 || sides.size() < 2); ++i) {
        Refill();
        course.Pass(0.05s);
        for (const auto& light : course.World().FindAll<Beam>(false)) {
            if (light->Self().Name() != "There") continue;
            const auto [x, y, z] = light->Place().WorldPosition();
            EXPECT_GT(z, -5) << "what begins farther behind the party isn't drawn";
            EXPECT_LT(z, 0) << "it doesn't reach the party";
            lit.insert(x < -1 ? 'l' : x > 1 ? 'r' : 'm');
        }
        if (rung.empty() || fight.Current() != BehaviourState::Infight) continue;
        for (const auto& ring : course.World().FindAll<ShotAttackObject>(false)) {
            const auto [x, y, z] = ring->Place().WorldPosition();
            // Rings that are nearer than 4 may still belong to the note before, and would be
            // compared with the wrong letter.
            if (z < 4) continue;  // the one before it
            // Rings of the sides can also fly less than a lane from the middle. So one counts as
            // 'm' only if it is that near and the last note was 'm'; otherwise its sign decides.
            const char side = std::abs(x) < LaneWidth && rung.back() == 'm' ? 'm' : x < 0 ? 'l' : 'r';
            EXPECT_EQ(side, rung.back()) << "after " << told;
            sides.insert(side);
        }
    }
    EXPECT_GE(melodies, 4);
    EXPECT_GE(sides.size(), 2u);
    EXPECT_TRUE(lit.contains('l') && lit.contains('r'));
}

// Which lanes are red there, from the left.
std::string RedLanes(float z)
{
    std::string lanes;
    for (int lane = 0; lane < 4; ++lane) {
        const float x = (static_cast<float>(lane) - 1.5f) * LaneWidth;
        const bool isRed =
            std::ranges::any_of(engine::World::Current().FindAll<WarningArea>(false), [&](const auto& area) {
                const auto from = area->Place().WorldPosition();
                // A lane is red if its middle lies within the mark. One that is 2 lanes wide and
                // centred between lanes 0 and 1 takes in both middles, half a lane away, but not
                // that of lane 2, which is 1.5 away. Along the road it reaches from Before behind
                // its place to Length ahead of it.
                return std::abs(from.x - x) < area->Width / 2 && z > from.z - area->Before && z < from.z + area->Length;
            });
        if (isRed) lanes += std::to_string(lane);
    }
    return lanes;
}

// The first time a note stays on each lane that he has hummed, until the ground says it itself.
TEST(BossFights, WhatABellHumsLiesThereUntilItIsRed)
{
    EnemyCourse course;
    course.Begin();
    LiveLong();
    const Fight fight(course, "EMY9002001");
    fight.boss->Get<BossCustomizableBehaviour>()->SetEnabled(false);  // he does nothing by himself
    const auto notes = [&] {
        std::vector<engine::Vector3> lying;
        for (const auto& sprite : course.World().FindAll<engine::WorldSprite>(false)) {
            // The notes are known by their picture, since other sprites may be in the world at the
            // same time.
            if (sprite->Picture == "run/note.svg") lying.push_back(sprite->Place().WorldPosition());
        }
        return lying;
    };
    for (const bool isKnown : {false, true}) {
        fight.Play("Toll");
        std::set<int> lanes;
        for (int i = 0; i < 100; ++i) {
            course.Pass(0.05s);
            for (const auto& place : notes()) {
                const int lane = static_cast<int>(std::floor(place.x / LaneWidth)) + 2;
                // A note may not lie where the ground is red at the same spot: the lane number is
                // looked for in the lanes that are red at the note's own z.
                EXPECT_EQ(RedLanes(place.z).find(std::to_string(lane)), std::string::npos);
                lanes.insert(lane);
            }
        }
        // The first time each of the four lanes has had a note, and the second time none has. The
        // fight has to be the same, as he counts as known only after the first song.
        EXPECT_EQ(lanes, isKnown ? std::set<int>() : std::set({0, 1, 2, 3}));
        EXPECT_TRUE(notes().empty());
    }
}

// Looks for 8 s at which lanes are red 3 ahead of the middle of the world and collects every
// pattern. The list has to match exactly: nothing in between the blows, each pair of neighbours,
// and the two outer lanes together with the middle free.
TEST(BossFights, ASongOfFourAlsoRingsOnBothSidesAtOnce)
{
    EnemyCourse course;
    course.Begin();
    LiveLong();
    const Fight fight(course, "EMY9002001");
    fight.boss->Get<BossCustomizableBehaviour>()->SetEnabled(false);
    fight.Play("WholeToll");
    std::set<std::string> red;
    for (int i = 0; i < 160; ++i) {
        course.Pass(0.05s);
        red.insert(RedLanes(3));
    }
    EXPECT_EQ(red, (std::set<std::string>{"", "01", "12", "23", "03"}));
}

// Whoever remembers a song of three wants to be asked for all of it: in order, or from the back if he turns round.
TEST(BossFights, NothingCutsOffABellsSong)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    StrikeNobody();
    LiveLong();
    Fight fight(course, "EMY9002003");
    std::string told, rung;
    bool hasTurned = false;
    fight.boss->Self()
        .GetInChildren<SkeletonAnimationController>()
        ->CurrentTrack()
        .Subscribe([&](const engine::MotionTrack::Entry& entry) {
            if (!entry) return;
            if (entry->name.starts_with("tell_")) {
                if (!rung.empty()) told.clear(), rung.clear();
                // A song begins with its first note, and only then is the turn forgotten. This has
                // to be asked before the note is added, or told would no longer be empty.
                if (told.empty()) hasTurned = false;
                told += entry->name.back();
            }
            if (entry->name.starts_with("ring_")) rung += entry->name.back();
            hasTurned |= entry->name == "turn";
        })
        .AddTo(course);
    std::set<bool> ways;
    for (int meeting = 0; meeting < 12 && ways.size() < 2; ++meeting) {
        while (!fight.Shields().front()->IsShown()) course.Pass(0.1s);
        // Thrown away, since a meeting may begin with a shorter song. The song that is wanted is
        // the one after it.
        told.clear(), rung.clear();
        while (rung.empty()) course.Pass(0.1s);
        while (!rung.empty()) course.Pass(0.1s);  // his songs grow
        while (fight.Current() == BehaviourState::Infight) {
            Refill();
            // Breaks his shields as soon as the third note has been told, before the rings are
            // over. He still has to ring all three before he leaves the fight.
            if (told.size() == 3) fight.BreakShields();  // not in the short one that he may begin with
            course.Pass(0.1s);
        }
        EXPECT_EQ(told.size(), 3u);
        // If he has turned round, he rings from the back: "lrm" has to come as "mrl". The loop
        // goes on until both ways have been seen.
        if (hasTurned) std::ranges::reverse(told);
        EXPECT_EQ(rung, told);
        ways.insert(hasTurned);
    }
    EXPECT_EQ(ways.size(), 2u);
}

// Each melody strikes both halves, so that nobody can sleep through it.
TEST(BossFights, ABellThanksWhoHasListened)
{
    for (const bool listens : {false, true}) {
        EnemyCourse course;
        course.Begin();
        course.Run().StopStage();
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9002001");
        bool hasRung = false, isOver = false, isThanked = false, sulks = false;
        fight.boss->Self()
            .GetInChildren<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([&](const engine::MotionTrack::Entry& entry) {
                if (!entry || isOver) return;
                const bool rings = entry->name.starts_with("ring_");
                // From a ring on the left the party goes to lane 3, and from each of the others to
                // lane 0, so it is outside the two lanes that are struck.
                if (rings && listens) StandOn(entry->name == "ring_l" ? 3 : 0);
                isThanked |= entry->name == "heard";
                sulks |= entry->name == "missed";
                // Over is the first motion after the rings that is neither a ring nor idle. It is
                // set after his answer has been noted and before hasRung is, so that the answer
                // itself still counts and the first ring can't end the song.
                isOver = hasRung && !rings && entry->name != "idle";
                hasRung |= rings;
            })
            .AddTo(course);
        for (int i = 0; i < 200 && !isOver; ++i) course.Pass(0.1s);
        EXPECT_TRUE(hasRung);
        EXPECT_EQ(isThanked, listens);
        EXPECT_EQ(sulks, !listens);
        std::set<float> lanes;  // where the way of what he gives is green
        for (int i = 0; i < 40; ++i) {
            course.Pass(0.03s);
            for (const auto& way : course.World().FindAll<Beam>(false)) {
                // Rounded to twentieths, so that tiny differences in the position don't count as
                // another lane. In 1.2 s there has to be one single value if he gives something,
                // and none if he doesn't.
                if (way->Self().Name() == "Way") lanes.insert(std::round(way->ShownAt().x * 20) / 20);
            }
        }
        EXPECT_EQ(lanes.size(), listens ? 1 : 0) << "it never leads to another lane first";
    }
}

// Weather is somebody's mood: an anglerfish whose courage sinks brings the night, and it goes with him.
TEST(BossFights, TheLightFollowsTheMoodOfABoss)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    StrikeNobody();
    const auto& sky = engine::Environment::Current().Sky;
    // day is a copy, while sky is a reference that follows the light. Otherwise the two would be
    // equal at the end whatever had happened.
    const auto day = sky;
    {
        const Fight fight(course, "EMY9010001");
        course.Pass(1s);
        EXPECT_EQ(sky, day);
        // A third of his life is left, and 0.2 s later it has to be night. When he is felled the
        // sky changes once more, and only after he has been taken off the course is it the one
        // from the beginning.
        fight.boss->ForceDamage(fight.boss->HP() * 2 / 3);
        course.Pass(0.2s);
        EXPECT_EQ(sky, "sky_blackout");
        fight.boss->ForceDamage(fight.boss->HP());
        course.Pass(1s);
        EXPECT_EQ(sky, "sky_lanterns");
        fight.boss->Self().Destroy();
    }
    course.Pass(0.1s);
    EXPECT_EQ(sky, day);
}
