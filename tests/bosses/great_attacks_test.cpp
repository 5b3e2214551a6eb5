/*
 * Plays single boss attacks on a simulated course and checks at chosen seconds whether the party
 * is warned, loses life or is told how it did. Every case but the last puts a Fight on a
 * WatchedCourse, starts one action and steps the clock with Pass or Frame, so the sequence of
 * calls is a timetable: changing one Pass shifts each check after it. Rounds get a course of their
 * own, except where the boss has to remember the round before. Two cases also carry a measured
 * value from their first round into the later ones, so the order of those rounds counts.
 */
#include "engine/object/template.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/motions/effect_manager.h"
#include "game/player/player_hits.h"
#include "tests/bosses/fight.h"

// The greatest attack of a boss, and the row that may follow it.

namespace {

// Words of luck at the own party.
bool IsSaid(const std::string& word)
{
    const auto& party = EnemyCourse::Run().MyPlayer()->Self();
    // Only the start of the name has to fit, and a word that is there but switched off doesn't
    // count as said.
    return std::ranges::any_of(party.Children(),
                               [&](const auto* one) { return one->IsActive() && one->Name().starts_with(word); });
}

}

// Who jumps when the sign tells it gets over it, and who jumps at the last moment as well.
TEST(BossFights, WhoIsInTheAirGetsOverTheGreatestAttack)
{
    struct {
        // strikes is the second after the call at which the blow lands; isRedAtOnce tells whether
        // the ground is already marked 0.4 s after the call.
        const char *id, *action, *name;
        float strikes;
        bool isRedAtOnce;
    } const greatest[] = {{"EMY9001001", "Special", "大あらし", 2, true},
                          {"EMY9002001", "Special", "祭りの一打", 2, true},
                          {"EMY9007001", "RopeOne", "毛糸とび", 1.5f, false},
                          {"EMY9009001", "Special", "満月", 2, false},
                          {"EMY9010001", "AttackSpecial", "もぐる", 2, true}};
    for (const auto& [id, action, name, strikes, isRedAtOnce] : greatest) {
        // 0 stands for no jump at all, and it is the only one of the three that may cost life.
        for (const float jump : {0.0f, strikes - WarningArea::Leap_Time, strikes - 0.1f}) {
            WatchedCourse course;
            const Fight fight(course, id);
            int flashes = 0;
            course.Run().Events.Flash.Subscribe([&](const auto&) { ++flashes; }).AddTo(course);
            const auto boss = fight.boss->Get<BossCustomizableBehaviour>();
            const auto& skills = fight.boss->Emy()->Skills;
            const auto skill = std::ranges::find(skills, name, [](const auto& one) { return one.SkillData->Name; });
            ASSERT_NE(skill, skills.end()) << name;
            const EnemySkillActionParam param{fight.boss->GetSkillIndex(*skill->SkillData), {}};
            boss->CallEnemyAction(0, *boss->GetSkillAction(action), param.Pack()).Subscribe().AddTo(course);
            constexpr float early = 0.4f;
            course.Pass(std::chrono::duration<double>(early));
            EXPECT_EQ(IsPartyWarned(), isRedAtOnce) << id;
            // Whatever the jump, the three waits add up to strikes + 0.08. With strikes 2 and a
            // jump at 1.9 they are 0.4, 1.5 and 0.18, so the first look at the life comes at 2.08,
            // just after the blow. Without a jump this wait is 0 instead of negative.
            course.Pass(std::chrono::duration<double>(std::max(0.0f, jump - early)));
            if (jump > 0) course.Run().Events.JumpEvent.OnNext();
            course.Pass(std::chrono::duration<double>(strikes + 0.08f - std::max(early, jump)));
            EXPECT_EQ(HasLostLife(), jump == 0) << id << ", " << jump;
            EXPECT_EQ(flashes, 0) << "nobody is dazzled before it is over";
            // Looks again later, so that a blow which lingers and catches the party as it lands
            // would show.
            course.Pass(0.6s);
            EXPECT_EQ(HasLostLife(), jump == 0) << id << ", " << jump;
        }
    }
}

// The second time the dark alone tells of it at first. It strikes as fast as ever, and the ground is red in time. But
// whoever has been hit or brought to another lane a moment ago sees red at once, as the first time.
TEST(BossFights, WhoKnowsTheGreatestAttackIsWarnedLater)
{
    // One course for all four rounds, as the boss must know that the party has seen the attack
    // before.
    WatchedCourse course;
    const Fight fight(course, "EMY9010001");
    fight.WaitForPlay();
    const auto blackout = fight.boss->Self().Find("AttackSpecial/Blackout");
    const struct {
        std::chrono::duration<double> rest;
        bool isBrought, isTold;
    } times[] = {{0s, false, true}, {7s, false, false}, {1s, false, true}, {7s, true, true}};
    // Each round ends with a hit and one more second. A rest of 7 s therefore leaves that hit at
    // least 8 s back, while a rest of 1 s leaves it fresh enough for red at once. The last round
    // rests long as well, but the change of lane just before the call brings the early warning
    // back.
    for (const auto& [rest, isBrought, isTold] : times) {
        const bool isFirst = rest == 0s;
        course.Pass(rest);
        if (isBrought) course.Run().MyPlayer()->ForceChangeLaneRushFinish(0);
        // The round before has cost life, which would otherwise still be missing at the check
        // before the blow.
        Refill();
        auto& boss = fight.Behaviour();
        const auto dive = boss.GetSkillAction("AttackSpecial");
        boss.CallEnemyAction(0, *dive, EnemySkillActionParam{}.Pack()).Subscribe().AddTo(course);
        course.Pass(0.9s);
        EXPECT_EQ(IsPartyWarned(), isTold);
        // The dark comes in each later round, even in those where the ground is red at once: it
        // depends on the first time only, not on the recent hit.
        EXPECT_EQ(blackout->IsActive(), !isFirst);
        // Now 1.3 s after the call: red in every round, but nobody hit yet. The blow has to fall
        // within the next 0.8 s.
        course.Pass(0.4s);
        EXPECT_TRUE(IsPartyWarned());
        EXPECT_FALSE(HasLostLife());
        course.Pass(0.8s);
        EXPECT_TRUE(HasLostLife());
        course.Pass(1s);
    }
}

// Whoever fells or stuns him in the middle of it is safe.
TEST(BossFights, TheGreatestAttackEndsWithTheBoss)
{
    for (const bool isFelled : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9002001");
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
        course.Pass(1.5s);
        EXPECT_TRUE(special->Self().Find("AoEObj")->IsActive());
        // Takes all his life at 1.5 s, when the mark is out but the blow hasn't fallen.
        if (isFelled) fight.boss->ForceDamage(fight.boss->HP());
        course.Pass(0.65s);
        EXPECT_EQ(flashes, isFelled ? 0 : 1);
        EXPECT_EQ(blow->IsActive(), !isFelled);
        // Long enough for a blow that was merely delayed to show up. The count of flashes must
        // stay as it was, and isOver turns true only if the action ran to its end.
        course.Pass(3s);
        EXPECT_EQ(flashes, isFelled ? 0 : 1);
        EXPECT_EQ(isOver, !isFelled);
        EXPECT_FALSE(blow->IsActive());
        EXPECT_FALSE(special->Self().Find("AoEObj")->IsActive());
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
    // The jumps are paired to tell the rows apart: 1.4 s gets over what follows CallHome, while
    // 1.45 s is still too early for March, which needs 2.2.
    for (const auto& [id, action, lane, jump, isHurt] :
         {Case{"EMY9006001", "CallHome", 1, -1, true}, Case{"EMY9006001", "CallHome", 1, 0.2, true},
          Case{"EMY9006001", "CallHome", 1, 1.4, false}, Case{"EMY9006001", "March", 1, 1.45, true},
          Case{"EMY9006001", "March", 1, 2.2, false}, Case{"EMY9008001", "RowLeft", 1, -1, true},
          Case{"EMY9008001", "RowLeft", 2, -1, false}, Case{"EMY9008001", "RowRight", 2, -1, true}}) {
        WatchedCourse course;
        const Fight fight(course, id);
        StandOn(lane);
        fight.Play(action);
        course.Pass(std::chrono::duration<double>(std::max(0.0, jump)));
        if (jump >= 0) course.Run().Events.JumpEvent.OnNext();
        // Every case ends 3.8 s after the start: 1.4 + 2.4 with a jump, 0 + 3.8 without one.
        course.Pass(std::chrono::duration<double>(3.8 - std::max(0.0, jump)));
        EXPECT_EQ(HasLostLife(), isHurt) << action << lane << jump;
    }
}

// Whoever has read a blow and steps aside at the last moment isn't hit on his way.
TEST(BossFights, WhoIsOnHisWayOutIsntHit)
{
    // Only an upper bound for the first round, which stands still until it is hit and so measures
    // the true time. The second round must come after it: if the hit came at 2.00, it stops at the
    // first frame from 1.96 on, still unhurt.
    double strikes = 10;
    for (const bool steps : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9008001");
        StandOn(1);
        fight.Play("RowLeft");
        const double began = engine::Time().game;
        const auto passed = [&] { return engine::Time().game - began; };
        constexpr double justBefore = 0.04;
        while (passed() < strikes - justBefore && !HasLostLife()) course.Frame();
        EXPECT_EQ(HasLostLife(), !steps);
        strikes = passed();
        if (!steps) continue;
        // From lane 1 to lane 2, which RowLeft doesn't reach. The half second after it covers the
        // moment of the blow.
        course.Run().MyPlayer()->Movement().ChangeLane(LaneGroupAnchor::Direction::Right);
        course.Pass(0.5s);
        EXPECT_FALSE(HasLostLife());
    }
}

// And whoever has just seen the rim around him still counts on it.
TEST(BossFights, ASkillBearsHalfOfABlow)
{
    constexpr double never = 100;
    float whole = 0;
    std::set<bool> seen;
    // The round without a skill has to be first, since its loss is the whole blow against which
    // the others are measured.
    for (const double uses : {never, 0.1, 0.3, 0.5, 0.7, 0.9, 1.1}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9005001");
        fight.WaitForPlay();
        course.Run().IsBossBattle.Set(true);
        StandOn(1);
        const auto left = LaneOffsetTo(0, *fight.boss->LaneMovement());
        ASSERT_TRUE(left);
        const auto rim = course.Run().MyPlayer()->Self().Find("Guarded");
        ASSERT_TRUE(rim);
        const auto action = fight.Behaviour().GetSkillAction("Whistles")->Get<LineAttackAction>();
        fight.Play("Whistles", action->CreateParam({{*left, 1, 2, 3, 0, 0.65f}}));
        if (uses < never) {
            course.Pass(std::chrono::duration<double>(uses));
            course.Run().Events.ActivateSkillEvent.OnNext();
        }
        // The last time the rim was seen before the hit. If it never shows this stays 0, and since
        // becomes the full reading of the clock.
        double shown = 0;
        for (int i = 0; i < 200 && !HasLostLife(); ++i) {
            if (rim->IsActive()) shown = engine::Time().game;
            course.Frame();
        }
        ASSERT_TRUE(HasLostLife()) << uses;
        const auto lost = static_cast<float>(course.Run().MaxHp.Value() - course.Run().Hp.Value());
        if (uses == never) whole = lost;
        const double since = engine::Time().game - shown;
        // 0.7 lies between a half and a whole blow: of 100, a loss of 50 is below 70 and a loss of
        // 100 isn't. The first round compares its loss with itself and so is never half.
        const bool isHalf = lost < 0.7f * whole;
        EXPECT_EQ(isHalf, since <= 0.3) << uses << ": " << since;
        EXPECT_EQ(IsSaid("Halved"), isHalf);
        EXPECT_FALSE(IsSaid("Spared")) << "he has lost life";
        seen.insert(isHalf);
    }
    // Both outcomes must have occurred, or the uses above would no longer lie on both sides of the
    // limit of 0.3 s.
    EXPECT_EQ(seen.size(), 2u);
}

// It is praised only when it was close, and when nothing of that blow has reached him after all.
TEST(BossFights, WhoSlipsAwayAtTheLastMomentHearsIt)
{
    struct Case {
        // How long the party has been off the mark when it strikes: 0.1 s is close, 0.6 s isn't.
        std::chrono::duration<double> before;
        bool isHit, isPraised;
    };
    for (const auto& [before, isHit, isPraised] :
         {Case{0.1s, false, true}, Case{0.6s, false, false}, Case{0.1s, true, false}}) {
        WatchedCourse course;
        EffectManager::Instance();  // which every run has
        StandOn(1);
        auto& mark = engine::Instantiate("Templates/InGame/Boss/AoE", &course.Run().ObjectRoot());
        const auto party = course.Run().MyPlayer()->Place().WorldPosition();
        mark.place.SetWorldPosition(party - engine::Vector3::Forward);
        mark.SetActive(true);
        course.Pass(0.5s);
        StandOn(2);
        course.Pass(before);
        EXPECT_FALSE(IsSaid("Dodged"));
        // No boss is here, so the blow is declared by hand.
        mark.Get<WarningArea>()->IsStruck = true;
        course.Pass(0.3s);
        EXPECT_FALSE(IsSaid("Dodged")) << "it may still come";
        // Falls into the wait between blow and praise, so even one point of damage takes the
        // praise back.
        if (isHit) course.Run().MyPlayer()->Hits().SyncDamage({.Infos = {{.Damage = 1}}});
        course.Pass(0.3s);
        EXPECT_EQ(IsSaid("Dodged"), isPraised);
    }
}
