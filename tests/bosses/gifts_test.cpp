/*
 * Checks in simulated fights that a gift fills a hero's skill and that a rush waits for gifts and
 * skills to be seen. The first test follows one gift from the boss's offering to its receiver,
 * then calls Fill itself; the second times the start of a rush after the stun. Both watch events
 * through subscriptions tied to the course.
 */
#include <chrono>

#include "engine/app/engine.h"
#include "game/run/skill_gifts.h"
#include "tests/bosses/fight.h"

using namespace std::chrono_literals;

namespace {

void UseSkill(EnemyCourse& course)
{
    course.Run().Events.ActivateSkillEvent.OnNext();
    course.Pass(4s);
}

}

// Whose face it bears has his skill ready as soon as somebody takes it: who leads, or else whoever waits.
TEST(GiftsInFights, FillTheRingThatTheyShow)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    fight.WaitForPlay();
    auto& party = *course.Run().MyPlayer();
    const auto rest = [&](int hero) {
        return party.AllCharacter()[static_cast<std::size_t>(hero)]->RemainSkillCoolTime().Value();
    };
    UseSkill(course);
    EXPECT_GT(rest(0), 1);
    // Taken from the gifts themselves, as after the swipe below it isn't settled beforehand who
    // receives the next one.
    std::vector<int> receivers;
    Own<SkillGifts>()
        .OnGiven()
        .Subscribe([&](const SkillGifts::Gift& gift) { receivers.push_back(gift.Hero); })
        .AddTo(course);
    StandOn(1);
    fight.Play("Offering");
    course.Pass(1s);
    StandOn(2);  // it falls onto the other half
    course.Pass(2s);
    EXPECT_EQ(receivers, std::vector{0});
    EXPECT_EQ(rest(0), 0);

    UseSkill(course);
    course.Run().Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Right);
    Own<SkillGifts>().Fill(party, "");
    course.Pass(0.1s);
    EXPECT_EQ(rest(receivers.back()), 0);

    std::vector<std::string> words;
    // Subscribed only now, so that the first word belongs to the four fills below.
    Own<SkillGifts>()
        .OnGiven()
        .Subscribe([&](const SkillGifts::Gift& gift) { words.push_back(gift.Word); })
        .AddTo(course);
    UseSkill(course);
    for (int i = 0; i < 4; ++i) {
        Own<SkillGifts>().Fill(party, SkillGifts::Usual);
        course.Pass(0.1s);
    }
    EXPECT_EQ(words.front(), SkillGifts::Usual);
    EXPECT_NE(words.back(), SkillGifts::Usual) << "all are full";
}

TEST(GiftsInFights, AndSkillsAreSeenBeforeARushBegins)
{
    // They name the cases and are compared as such; the waits below do the timing. After the stun
    // a plain rush begins within 0.2 seconds, one after a gift between 0.2 and 1, one after a
    // skill between 0.8 and 1.6.
    constexpr double soon = 0.3, gift = 0.8, skill = 1.6;
    for (const double latest : {soon, gift, skill}) {
        SCOPED_TRACE(latest);
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        bool rushes = false;
        course.Run()
            .Events.StartRushAttack.Subscribe([&](const InGameEvents::AlloutParameter&) { rushes = true; })
            .AddTo(course);
        while (!fight.AreShieldsUp()) course.Pass(0.1s);
        if (latest == skill) course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
        while (fight.Current() != BehaviourState::Stun) {
            fight.BreakShields();
            // Given again at each step, so that the last gift is fresh when the stun begins.
            if (latest == gift) Own<SkillGifts>().Fill(*course.Run().MyPlayer(), "");
            course.Pass(0.1s);
        }
        course.Pass(0.2s);
        EXPECT_EQ(rushes, latest == soon);
        if (latest == skill) {
            course.Pass(0.6s);
            EXPECT_FALSE(course.Run().MyPlayer()->IsUsingSkill());
            EXPECT_FALSE(rushes) << "what it has called outlasts it";
        }
        course.Pass(0.8s);
        EXPECT_TRUE(rushes);
    }
}
