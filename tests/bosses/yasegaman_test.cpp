#include <map>

#include "engine/core/random.h"
#include "engine/scenery/environment.h"
#include "engine/scenery/world_figure.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/player/player_skills.h"
#include "tests/bosses/fight.h"

// ヤセガマン, the moon who is always hungry.

// He would never burn a dumpling. Beside it his look is hot, and later he drops two at once.
TEST(BossFights, AStareSparesWhatItIsFixedOn)
{
    for (const auto& [stare, aside] : {std::pair("Stare", 0), {"Stare", 1}, {"StareAtBoth", 0}}) {
        WatchedCourse course;
        engine::SharedRandom() = engine::RandomSource(2);  // the ways on which they roll
        const Fight fight(course, "EMY9009003");
        fight.WaitForPlay();
        int taken = 0, hits = 0;
        for (int i = 0; i < 300; ++i) {
            if (i % 60 == 0) fight.Play(stare);
            for (const auto& treat : course.World().FindAll<EnemyAttackable>(false)) {
                if (treat->Self().Name() != "RollingDumpling") continue;
                const auto at = treat->Place().WorldPosition();
                const int lane = LaneAt(at.x), away = at.z > 1 ? 2 * aside : aside;
                StandOn(lane + (lane < 2 ? away : -away));
                taken += treat->Self().Find("Thanks")->IsActive();
            }
            course.Pass(0.1s);
            hits += HasLostLife();
        }
        EXPECT_EQ(hits > 0, aside == 1) << stare;
        EXPECT_TRUE(taken > 0 || aside == 1) << stare;
    }
}

// What shines of him burns below, and only that; what he thinks better of doesn't.
TEST(BossFights, WhereAMoonIsDarkItIsSafe)
{
    for (const bool reads : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9009001");
        const auto moon = fight.Behaviour().GetSkillAction("Phases")->Self().Find("Moon");
        int hits = 0;
        std::set<std::set<int>> phases;
        std::optional<int> sleeper;  // his lane, until the first blow of a night
        for (int i = 0; i < 900 && phases.size() < 6; ++i) {
            Refill();
            if (!moon->IsActive()) sleeper = course.Run().MyPlayer()->CurrentLaneIndex();
            course.Pass(0.1s);
            if (!moon->IsActive()) continue;
            std::set<int> lit;
            for (int lane = 0; lane < 4; ++lane) {
                if (!moon->Find("Dark")->Children()[static_cast<std::size_t>(lane)]->IsActive()) lit.insert(lane);
            }
            const auto red = LanesOf<WarningArea>();
            if (!red.empty()) {
                EXPECT_EQ(red, lit);
                if (sleeper) EXPECT_TRUE(red.contains(*sleeper)) << "nothing to do";
                sleeper.reset();
            }
            phases.insert(lit);
            for (int lane = 0; lane < 4; ++lane) {
                if (lit.contains(lane) != reads) StandOn(lane);
            }
            const auto burning = LanesOf<StayLaneAttackObject>();
            EXPECT_TRUE(std::ranges::includes(lit, burning)) << "he had thought better of it";
            hits += HasLostLife() && !burning.empty();
        }
        EXPECT_TRUE(phases.size() >= 6 || !reads);  // a night ends with whom he has burnt
        EXPECT_EQ(hits > 0, !reads);
    }
}

// Whoever has got away from him all night knows his face by now. Whom he has burnt the ground tells for longer, the
// next night as well.
TEST(BossFights, AMoonGivesTimeToWhomHeHasBurnt)
{
    for (const bool isBurnt : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9009001");
        fight.WaitForPlay();
        course.Pass(1s);
        float shortest = 0;  // that the ground was red this night, in seconds
        for (const bool isLater : {false, true}) {
            shortest = 10;
            fight.Play("Phases");
            float red = 0;
            for (int i = 0; i < 240; ++i) {
                course.Pass(0.05s);
                const auto lit = LanesOf<WarningArea>();
                if (lit.empty() && red > 0) shortest = std::min(shortest, red);
                red = lit.empty() ? 0 : red + 0.05f;
                for (int lane = 0; lane < 4 && !lit.empty(); ++lane) {
                    if (lit.contains(lane) == (isBurnt && !isLater)) StandOn(lane);
                }
            }
        }
        EXPECT_EQ(HasLostLife(), isBurnt);
        EXPECT_EQ(shortest > 1, isBurnt) << shortest;
    }
}

// The first time that a single lane is left the ground says so as early as it told his first bites.
TEST(BossFights, AMoonTellsOfANarrowWayOutInGoodTime)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9009001");
    fight.WaitForPlay();
    std::vector<float> red;  // seconds, each time that three lanes were
    for (int night = 0; night < 2; ++night) {
        fight.Play("Waxing");
        bool wasNarrow = false;
        for (int i = 0; i < 200; ++i) {
            course.Pass(0.05s);
            const auto lanes = LanesOf<WarningArea>();
            const bool isNarrow = lanes.size() == 3;
            if (isNarrow && !wasNarrow) red.push_back(0);
            if (isNarrow) red.back() += 0.05f;
            wasNarrow = isNarrow;
            for (int lane = 0; lane < 4 && !lanes.empty(); ++lane) {
                if (!lanes.contains(lane)) StandOn(lane);
            }
        }
    }
    ASSERT_EQ(red.size(), 4u);
    EXPECT_GT(red.front(), 1.7f);
    EXPECT_LT(red.back(), 1);
    EXPECT_FALSE(HasLostLife());
}

// A rush costs him his temper, and he plays. He is never out of reach for long: one can strike him whatever he does.
TEST(BossFights, AMoonPlaysAfterHisFirstRush)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9009001");
    std::vector<std::string> motions;
    fight.OnMotion([&](const std::string& motion) { motions.push_back(motion); });
    for (int i = 0; i < 200 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 10);
    fight.BreakShields();
    for (int i = 0; i < 100 && fight.Current() != BehaviourState::Stun; ++i) course.Pass(0.1s);
    for (int i = 0; i < 600 && fight.Current() == BehaviourState::Stun; ++i) course.Pass(0.1s);
    motions.clear();
    int since = 0, longest = 0;
    for (int i = 0; i < 300; ++i) {
        Refill();
        course.Pass(0.1s);
        since = fight.AreShieldsUp() ? 0 : since + 1;
        longest = std::max(longest, since);
    }
    EXPECT_LT(longest, 40);
    const auto played = std::ranges::find(motions, "count"), ate = std::ranges::find(motions, "special");
    EXPECT_LT(played, ate);
    EXPECT_NE(ate, motions.end());
}

// He holds out for a moment, and gives in a step further on.
TEST(BossFights, AMoonInDoubtLeavesTheGroundAlone)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9009001");
    fight.WaitForPlay();
    fight.Play("GiveIn");
    std::set<std::set<int>> red, burning;
    for (int i = 0; i < 40; ++i) {
        course.Pass(0.1s);
        red.insert(LanesOf<WarningArea>());
        burning.insert(LanesOf<StayLaneAttackObject>());
    }
    EXPECT_EQ(red.size(), 2u) << "none, and those that he means";
    EXPECT_EQ(red, burning);
}

TEST(BossFights, WhomASkewerOrTheMoonMeetsLiesFlat)
{
    for (const auto& [id, action, isFlat] :
         {std::tuple("EMY9009001", "Special", true), {"EMY9009001", "Thud", true}, {"EMY9001001", "Special", false}}) {
        WatchedCourse course;
        const Fight fight(course, id);
        fight.WaitForPlay();
        fight.Play(action);
        const auto party = course.Run().MyPlayer();
        const float ground = party->Place().WorldPosition().y;
        float highest = 0, flattest = 1;
        for (int i = 0; i < 80; ++i) {
            course.Pass(0.05s);
            highest = std::max(highest, party->Place().WorldPosition().y - ground);
            flattest = std::min(flattest, party->CurrentCharacter().Self().GetInChildren<WorldFigure>()->Stretch.y);
        }
        EXPECT_TRUE(HasLostLife()) << id;
        EXPECT_EQ(highest < 0.4f, isFlat) << id << ", " << action << ", " << highest;
        EXPECT_EQ(flattest < 0.5f, isFlat) << id << ", " << flattest;
        EXPECT_TRUE(party->IsGrounded());
    }
}

// As children play it: one strikes and steps while he covers his eyes. When he looks up he sees whoever still steps.
// Heroes keep still by themselves, and who does it as well is taken for a statue. No button gives anybody away.
TEST(BossFights, AMoonWhoLooksUpSeesWhoMoves)
{
    enum class Way { Sleeps, StepsInTime, StepsTooLate, PressesTooLate };
    std::map<std::string, int> blows;
    for (const auto way : {Way::Sleeps, Way::StepsInTime, Way::StepsTooLate, Way::PressesTooLate}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9009001");
        for (int i = 0; i < 200 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
        fight.WaitForPlay();
        course.Pass(10s);  // what he has begun he plays to its end
        Refill();
        const auto party = course.Run().MyPlayer();
        std::string now;
        std::map<std::string, int> motions;
        engine::Life life;
        fight.OnMotion([&](const std::string& motion) { ++motions[now = motion]; });
        party->OnAction()
            .Subscribe([&](ActionType action) { blows[now] += action == ActionType::AutoAttack; })
            .AddTo(life);
        const auto hat = fight.boss->Self().Find("Peek/Honour");
        int since = 0;
        bool isHonoured = false;
        for (int i = 0; i < 240; ++i) {
            if (i % 120 == 0) fight.Play("Peek");
            const auto before = now;
            party->LaneMovement().ForceMove(course.Run().BasePosition() + course.Run().MoveLimitForward());
            course.Pass(0.1s);
            since = before == now ? since + 1 : 0;
            isHonoured |= hat->IsActive();
            const bool isLate = way != Way::StepsInTime;
            if (way == Way::Sleeps || since != (isLate ? 6 : 2) || (now == "peek") != isLate) continue;
            using enum InGameEvents::InputDirection;
            auto& events = course.Run().Events;
            if (way != Way::PressesTooLate) {
                events.SwipeEvent.OnNext(party->CurrentLaneIndex() < 2 ? Right : Left);
                continue;
            }
            const int leader = party->CurrentCharacterIndex().Value();
            events.ActivateSkillEvent.OnNext();
            events.CharaChangeEvent.OnNext(Right);
            events.JumpEvent.OnNext();
            EXPECT_FALSE(party->IsUsingSkill());
            EXPECT_EQ(party->CurrentCharacterIndex().Value(), leader);
        }
        const bool isSeen = way == Way::StepsTooLate;
        EXPECT_EQ(motions["seen"], isSeen ? 2 : 0);
        EXPECT_EQ(HasLostLife(), isSeen);
        EXPECT_EQ(isHonoured, !isSeen);
        EXPECT_TRUE(party->Skills().IsCanUseActiveSkill());
    }
    EXPECT_GT(blows["count"], 0);
    EXPECT_EQ(blows["peek"], 0);
}

// Half his life is gone, and he eats them all. It gets day, and no rush wakes him.
TEST(BossFights, AMoonWhoIsFullSleepsByDay)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9009001");
    fight.boss->ForceDamage(fight.boss->HP() * 2 / 3);
    const auto& sky = engine::Environment::Current().Sky;
    const auto passUntil = [&](bool isDay) {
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

// From near and from far. Only who still blinks from the last time isn't hit.
TEST(BossFights, AMoonsLightReachesWhoeverStandsInIt)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9009003");
    const auto party = course.Run().MyPlayer();
    const auto shines = [&party] { return LanesOf<StayLaneAttackObject>().contains(party->CurrentLaneIndex()); };
    std::map<BehaviourState, int> blows;
    bool shone = false;
    for (int i = 0; i < 5000 && blows.size() < 2; ++i) {
        course.Pass(0.02s);
        if (std::exchange(shone, shines()) || !shone || party->IsInvincible()) continue;
        const auto state = fight.Current();
        for (int wait = 0; wait < 30 && !HasLostLife(); ++wait) course.Pass(0.02s);
        EXPECT_TRUE(HasLostLife()) << static_cast<int>(state);
        ++blows[state];
        Refill();
    }
    EXPECT_EQ(blows.size(), 2u) << "near and far";
}

// Whoever has struck everything out of his hand needn't wait until he has given in as well.
TEST(BossFights, AMoonWhoThinksHeIsSlimIsStopped)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9009001");
    std::string now;
    fight.OnMotion([&](const std::string& motion) { now = motion; });
    fight.boss->ForceDamage(fight.boss->HP() * 2 / 3);
    for (int i = 0; i < 600 && now != "crave"; ++i) course.Pass(0.1s);
    ASSERT_EQ(now, "crave");
    course.Pass(1s);
    fight.BreakShields();
    int held = 0;
    bool wasSlim = false;
    for (; held < 100 && fight.Current() != BehaviourState::Stun; ++held) {
        course.Pass(0.1s);
        wasSlim |= now == "slim";
    }
    EXPECT_TRUE(wasSlim);
    EXPECT_LT(held, 30);
}

// Blows take no more of his life: who is through with his shields needn't wait for the end of a night.
TEST(BossFights, AMoonWithNothingLeftDoesNotHoldOn)
{
    for (const bool isSpent : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9009001");
        const auto moon = fight.Behaviour().GetSkillAction("Phases")->Self().Find("Moon");
        for (int i = 0; i < 600 && !(fight.Shields().front()->IsShown() && moon->IsActive()); ++i) course.Pass(0.1s);
        const int least = fight.boss->GetMaxHP() / 25;
        if (isSpent) fight.boss->ForceDamage(fight.boss->HP() - least);
        fight.BreakShields();
        int held = 0;
        for (; held < 100 && fight.Current() != BehaviourState::Stun; ++held) course.Pass(0.1s);
        EXPECT_EQ(held < 10, isSpent) << held;
        EXPECT_LT(held, 100);
    }
}
