#include "engine/scenery/environment.h"
#include "engine/scenery/world_figure.h"
#include "game/bosses/rush_wonder.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/player/character_attacks.h"
#include "game/run/pace_maker.h"
#include "tests/bosses/fight.h"

// カエラズ, the frog who leaps, with a candle on his head.

namespace {

// In a rush, whose end it waits for.
void BlowOut(EnemyCourse& course, const Fight& fight)
{
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    fight.BreakShields();
    while (fight.Current() != BehaviourState::Stun) course.Pass(0.1s);
    const auto blow = fight.boss->Self().Find("Blow")->Get<RushWonder>();
    blow->Fall();
    course.Pass(0.5s);
    blow->Self().SetActive(false);
    while (fight.Current() == BehaviourState::Stun) course.Pass(0.05s);
}

}

// He has nothing else in mind until it burns again, and strikes by its light.
TEST(BossFights, RainPutsOutACandleAndFireDoesNot)
{
    for (const std::string hero : {"CHR1073002", "CHR1008001"}) {
        EnemyCourse course;
        course.Begin({hero});
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9008001");
        std::vector<std::string> motions;
        fight.OnMotion([&](const std::string& motion) { motions.push_back(motion); });
        while (fight.Current() != BehaviourState::Infight) course.Pass(0.5s);
        course.Pass(2.5s);  // he is about to leap
        bool isOffGuard = false;
        const auto rain = [&] {
            course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
            for (int second = 0; second < 8; ++second) {
                Refill();
                course.Pass(1s);
                isOffGuard |=
                    motions.back() == "doused" && fight.AreShieldsUp() && fight.Behaviour().Shields().BlowsCount() > 1;
            }
        };
        rain();
        EXPECT_EQ(isOffGuard, hero == "CHR1073002");
        const auto out = std::ranges::find(motions, "doused");
        ASSERT_EQ(out != motions.end(), hero == "CHR1073002");
        if (out != motions.end()) EXPECT_TRUE(std::next(out)->starts_with("lean-")) << "he strikes by its light";
        EXPECT_GT(fight.acts, 3) << "and then he goes on";
        rain();
        EXPECT_EQ(std::ranges::count(motions, "again"), hero == "CHR1073002") << "he doesn't tell the same joke twice";
    }
}

// Also in his rage: what he has begun comes to its end, the rest he forgets.
TEST(BossFights, RainIsWorthItInARageToo)
{
    EnemyCourse course;
    course.Begin({"CHR1073002"});
    StrikeNobody();
    LiveLong();
    const Fight fight(course, "EMY9008001");
    const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
    const auto isRed = [] { return !engine::World::Current().FindAll<WarningArea>(false).empty(); };
    for (int i = 0; i < 300 && !(fight.Current() == BehaviourState::Anger && isRed()); ++i) {
        Refill();
        course.Pass(0.1s);
    }
    ASSERT_EQ(fight.Current(), BehaviourState::Anger);
    bool speaks = false;
    fight.OnMotion([&](const std::string& motion) { speaks |= motion == "doused"; });
    course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
    while (isRed()) course.Pass(0.1s);
    int quiet = 0;  // tenths of a second
    for (; quiet < 100 && !isRed(); ++quiet) course.Pass(0.1s);
    EXPECT_TRUE(speaks);
    EXPECT_GE(quiet, 15);
}

// They follow his flame: without it none of them arrives.
TEST(BossFights, RainStopsARowOfStoneFrogs)
{
    struct {
        const char* hero;
        float rains;
        bool arrives;
    } const all[] = {{"CHR1073002", 0.3f, false}, {"CHR1073002", 0.9f, false}, {"CHR1008001", 0.3f, true}};
    for (const auto& [hero, rains, arrives] : all) {
        EnemyCourse course;
        course.Begin({hero});
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9008001");
        fight.WaitForPlay();
        StandOn(0);
        fight.Play("RowLeft");
        course.Pass(std::chrono::duration<double>(rains));
        course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
        course.Pass(2.5s);
        EXPECT_EQ(HasLostLife(), arrives) << hero << ", " << rains;
    }
}

// While his family sits on him, one of them hops down to whoever strikes him, unless it has been sent home before. The
// very first comes down beside the party, when nobody calls for blows any more.
TEST(BossFights, AFrogsFamilyComesDownOntoTheLaneOfTheParty)
{
    enum Answer { Stays, Leaves, SendsThemHome };
    for (const auto answer : {Stays, Leaves, SendsThemHome}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9008001");
        fight.WaitForPlayNear(course);
        course.Pass(1s);
        StandOn(1);
        fight.Play("Fetched");
        const auto call = fight.Behaviour().GetSkillAction("Fetched")->Self().Find("Call");
        const auto isRed = [&] { return !course.World().FindAll<WarningArea>(false).empty(); };
        bool isCalled = false;
        for (int i = 0; i < 20 && !isRed(); ++i) {
            isCalled |= call->IsActive();
            course.Pass(0.1s);
        }
        EXPECT_TRUE(isCalled);
        EXPECT_TRUE(isRed());
        EXPECT_FALSE(call->IsActive());
        EXPECT_FALSE(IsPartyWarned());
        for (int i = 0; i < 30 && !IsPartyWarned(); ++i) course.Pass(0.1s);
        EXPECT_FALSE(HasLostLife());
        EXPECT_TRUE(IsPartyWarned());
        if (answer == Leaves) StandOn(2);
        if (answer == SendsThemHome) fight.BreakShields();
        course.Pass(0.1s);
        EXPECT_EQ(IsPartyWarned(), answer == Stays) << "one lane alone";
        course.Pass(1.1s);
        EXPECT_EQ(HasLostLife(), answer == Stays) << answer;
    }
}

// Whoever strikes one away that is about to hop sees that this was why its ground isn't red any more.
TEST(BossFights, AFrogThatIsSentHomeInTimeIsSeenToBe)
{
    for (const bool strikes : {false, true}) {
        EnemyCourse course;
        course.Begin();
        LiveLong();
        const Fight fight(course, "EMY9008001");
        fight.WaitForPlayAtShields(course);
        if (!strikes) StrikeNobody();
        fight.Play("Fetched");
        const auto spared = fight.Behaviour().GetSkillAction("Hop")->Self().Find("Spared");
        bool isSeen = false;
        for (int i = 0; i < 45; ++i) {
            if (strikes) StrikeFirstShield(fight);
            course.Pass(0.1s);
            isSeen |= spared->IsActive();
        }
        EXPECT_EQ(isSeen, strikes);
    }
}

// Also who comes out of a rush in anger, and stands there before he does anything.
TEST(BossFights, AFrogStrikesTwiceBeforeTheNextRush)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
    int rushes = 0, strikes = 0;
    bool wasRed = false, wasStunned = false;
    for (int i = 0; i < 900 && rushes < 2; ++i) {
        Refill();
        if (fight.AreShieldsUp()) fight.BreakShields();
        if (fight.Current() == BehaviourState::Outrange) fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
        course.Pass(0.1s);
        const bool isStunned = fight.Current() == BehaviourState::Stun;
        const bool isRed = !isStunned && !engine::World::Current().FindAll<WarningArea>(false).empty();
        rushes += isStunned && !std::exchange(wasStunned, isStunned);
        wasStunned = isStunned;
        if (rushes == 1) strikes += !std::exchange(wasRed, isRed) && isRed;
    }
    EXPECT_EQ(rushes, 2);
    EXPECT_GE(strikes, 2);
}

// Far away nobody would have anything of it: he says nothing before one reaches his shields.
TEST(BossFights, WhoseCandleGoesOutFarAwayComesNear)
{
    EnemyCourse course;
    course.Begin({"CHR1073002"});
    StrikeNobody();
    LiveLong();
    const Fight fight(course, "EMY9008001");
    for (int i = 0; i < 600 && fight.Current() != BehaviourState::Outrange; ++i) {
        Refill();
        course.Pass(0.1s);
    }
    course.Pass(1.2s);  // he is there
    ASSERT_EQ(fight.Current(), BehaviourState::Outrange);
    std::string motion;
    fight.OnMotion([&motion](const std::string& next) { motion = next; });
    const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
    course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
    course.Pass(0.1s);
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);  // the rain's own blow, over which he'd lose his temper
    for (int i = 0; i < 30 && motion != "doused"; ++i) course.Pass(0.1s);
    ASSERT_EQ(motion, "doused");
    constexpr float line = 8.5f;  // from the foremost place of the party
    const float party = EnemyCourse::Run().PaceMakerManager().ForwardLimitPosition();
    int tenths = 0;
    while (fight.Behaviour().Shields().AreDefenceless()) {
        EXPECT_LT(fight.Place().z - party, line + 1);
        EXPECT_TRUE(fight.AreShieldsUp());
        course.Pass(0.1s);
        ++tenths;
    }
    EXPECT_GE(tenths, 15);
}

// Also out of a rush, when all skills are ready: while he sits there in the dark, or when he has hardly lit it and is
// about to come near for something else.
TEST(BossFights, WhoseCandleGoesOutAgainAfterARushComesNear)
{
    for (const double seconds : {0.3, 0.9}) {
        EnemyCourse course;
        course.Begin({"CHR1073002"});
        StrikeNobody();
        LiveLong();
        const Fight fight(course, "EMY9008001");
        BlowOut(course, fight);
        course.Pass(std::chrono::duration<double>(seconds));
        std::string motion;
        fight.OnMotion([&motion](const std::string& next) { motion = next; });
        course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
        for (int i = 0; i < 40 && motion != "doused"; ++i) course.Pass(0.1s);
        EXPECT_EQ(motion, "doused") << seconds;
        EXPECT_TRUE(fight.Behaviour().IsInReach()) << seconds;
    }
}

// That is what whoever put it out has won: his shields fall, he says that he is going home, and is rushed in the dark.
// But who hasn't seen him do anything yet sees it first. In his first rush it burns again, for something is about to
// blow it out.
TEST(BossFights, ACandleStaysOutInARushUnlessItIsBlownOutThere)
{
    struct {
        bool isEarly, isFirst;
    } const all[] = {{false, true}, {true, true}, {false, false}};
    for (const auto& [isEarly, isFirst] : all) {
        EnemyCourse course;
        course.Begin({"CHR1073002"});
        const Fight fight(course, "EMY9008001");
        StrikeNobody();
        LiveLong();
        if (!isFirst) BlowOut(course, fight);
        const auto isTime = [&] {
            return isEarly ? fight.Current() == BehaviourState::Infight
                           : fight.AreShieldsUp() && fight.Behaviour().Tricks().HasPlayed();
        };
        for (int i = 0; i < 300 && !isTime(); ++i) {
            Refill();
            course.Pass(0.1s);
        }
        const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
        const std::string lit = figure->Figure;
        std::string motion;
        fight.OnMotion([&](const std::string& next) {
            if (fight.Current() != BehaviourState::Stun) motion = next;
        });
        course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
        course.Pass(0.5s);
        EXPECT_NE(figure->Figure, lit);
        for (int i = 0; i < 150 && fight.Current() != BehaviourState::Stun; ++i) {
            Refill();
            for (const auto& shield : fight.Shields()) shield->ForceAddValue(shield->Left());
            course.Pass(0.1s);
        }
        ASSERT_EQ(fight.Current(), BehaviourState::Stun);
        EXPECT_EQ(motion == "doused", !isEarly) << "he has said it first";
        constexpr int lights = 19;  // tenths
        for (int i = 0; i < 300 && fight.Current() == BehaviourState::Stun; ++i) {
            if (std::abs(i - lights) > 1) EXPECT_EQ(figure->Figure == lit, isEarly || (isFirst && i > lights)) << i;
            course.Pass(0.1s);
        }
        course.Pass(1s);
        EXPECT_EQ(figure->Figure, lit);
        if (!isFirst) continue;                                               // by now he may lose his temper instead
        for (int i = 0; i < 25 && motion != "leave"; ++i) course.Pass(0.1s);  // he comes near first
        EXPECT_EQ(motion, "leave");
        course.Pass(0.2s);
        EXPECT_TRUE(fight.AreShieldsUp());
    }
}

// The last one breaks when they are at the feet of whoever was quick enough, and blows them away. Who wasn't feels it
// before the rush.
TEST(BossFights, ALastShieldBlowsAwayWhatComesDown)
{
    for (const bool isQuick : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9008001");
        const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
        while (!fight.AreShieldsUp()) course.Pass(0.1s);
        fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
        const auto areas = [&] { return course.World().FindAll<WarningArea>(false); };
        for (int i = 0; i < 200 && !(fight.Current() == BehaviourState::Anger && !areas().empty()); ++i) {
            Refill();
            course.Pass(0.1s);
        }
        ASSERT_EQ(fight.Current(), BehaviourState::Anger);
        const float strikesAfter = areas().front()->StrikesAfter;
        constexpr float read = 0.7f;
        course.Pass(std::chrono::duration<double>(read));
        for (int i = 0; i < 40 && !isQuick && !HasLostLife(); ++i) course.Pass(0.05s);
        fight.BreakShields();
        float seconds = 0;
        for (; seconds < 4 && fight.Current() != BehaviourState::Stun; seconds += 0.05f) course.Pass(0.05s);
        EXPECT_EQ(fight.Current(), BehaviourState::Stun);
        EXPECT_GE(seconds, isQuick ? strikesAfter - read - 0.4f : 0.4f);
        EXPECT_EQ(HasLostLife(), !isQuick);
    }
}

// First one learns in which order they come. Then it never helps to count.
TEST(BossFights, WhoCountsStoneFrogsIsWrongTheNextTime)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    fight.WaitForPlay();
    std::vector<std::string> order, before;
    fight.OnMotion([&](const std::string& motion) {
        if (motion.starts_with("lean-") || motion.starts_with("waver-") || motion == "special") order.push_back(motion);
    });
    for (int time = 0; time < 6; ++time) {
        Refill();
        StandOn(time % 4);
        fight.Play("Rage");
        course.Pass(8s);
        EXPECT_EQ(order.size(), 3u);
        EXPECT_NE(order, before);
        if (time == 0) EXPECT_EQ(order, (std::vector<std::string>{"special", "lean-left", "lean-left"}));
        before = std::exchange(order, {});
    }
}

// Out of the air he drops where he is. And who looks at his candle has no eye for his shields.
TEST(BossFights, RainCallsOffHisLeaps)
{
    struct {
        const char* hero;
        float rains;
        bool leaps, arrives;
    } const all[] = {
        {"CHR1073002", 0.3f, false, false}, {"CHR1073002", 1.4f, true, false}, {"CHR1008001", 0.3f, true, true}};
    for (const auto& [hero, rains, leaps, arrives] : all) {
        EnemyCourse course;
        course.Begin({hero});
        const Fight fight(course, "EMY9008001");
        const auto onto = [&](std::int16_t lane, float time) {
            const auto offset = LaneOffsetTo(lane, *fight.boss->LaneMovement());
            return EnemyAttackRange{.LaneOffset = *offset, .LineOffset = 1, .Width = 2, .Time = time};
        };
        const auto pounce = fight.Behaviour().GetSkillAction("Pounce")->Get<LineAttackAction>();
        fight.Play("Pounce", pounce->CreateParam({onto(0, 0), onto(2, 1.4f)}));
        course.Pass(std::chrono::duration<double>(rains));
        course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
        const auto& figure = fight.boss->MotionController()->Place();
        float left = 0, right = 0, highest = 0;
        int dazed = 0;
        fight.OnMotion([&dazed](const std::string& motion) { dazed += motion == "dazed"; });
        for (int i = 0; i < 45; ++i) {
            course.Pass(0.1s);
            left = std::min(left, figure.WorldPosition().x);
            right = std::max(right, figure.WorldPosition().x);
            highest = std::max(highest, figure.position.y);
        }
        EXPECT_EQ(highest > 0.5f, leaps) << hero << ", " << rains;
        EXPECT_EQ(left < -0.9f * LaneWidth, arrives) << hero << ", " << rains;
        EXPECT_EQ(right > 0.9f * LaneWidth, arrives) << hero << ", " << rains;
        EXPECT_EQ(dazed, leaps && !arrives) << hero << ", " << rains;
    }
    for (const bool isOff : {false, true}) {
        EnemyCourse course;
        course.Begin();
        const Fight fight(course, "EMY9008001");
        while (fight.Current() != BehaviourState::Infight) course.Pass(0.5s);
        auto defenceless = fight.Behaviour().Shields().BeDefenceless();
        if (!isOff) defenceless = {};
        const auto isStruck = [](const auto& shield) { return shield->Count() > 0; };
        for (int i = 0; i < 300 && std::ranges::none_of(fight.Shields(), isStruck); ++i) {
            if (i % 50 == 0) StrikeFirstShield(fight);
            course.Pass(0.02s);
        }
        const auto shields = fight.Shields();
        const auto struck = std::ranges::find_if(shields, isStruck);
        ASSERT_NE(struck, shields.end());
        EXPECT_EQ((*struck)->IsBroken(), isOff);
    }
}

// A candle burns down with his life, and never goes out of itself.
TEST(BossFights, TheShorterTheCandleTheDarkerTheEvening)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
    float burnt = 0, light = 1;
    for (const int left : {70, 40, 1}) {
        fight.boss->ForceDamage(fight.boss->HP() - fight.boss->GetMaxHP() * left / 100);
        course.Pass(0.1s);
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
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    fight.WaitForPlay();
    const auto onto = [&](std::int16_t lane) {
        return EnemyAttackRange{
            .LaneOffset = *LaneOffsetTo(lane, *fight.boss->LaneMovement()), .LineOffset = 1, .Width = 2, .Depth = 3};
    };
    const auto& figure = fight.boss->MotionController()->Place();
    const auto pounce = fight.Behaviour().GetSkillAction("Pounce")->Get<LineAttackAction>();
    for (const bool leaps : {true, true, false, true}) {
        Refill();
        StandOn(3);
        if (leaps) {
            fight.Play("Pounce", pounce->CreateParam({onto(2)}));
        } else {
            fight.Play("Pounce");
        }
        float highest = 0;
        for (int i = 0; i < 28; ++i) {
            course.Pass(0.1s);
            highest = std::max(highest, figure.position.y);
        }
        EXPECT_EQ(highest > 1, leaps);
        EXPECT_TRUE(HasLostLife());
        course.Pass(3s);
    }
    const auto next = pounce->CreateParamCreator(nullptr)().Read<LineAttackParam>().Ranges;
    EXPECT_TRUE(std::ranges::any_of(next, [](const auto& range) { return range.Width > 0; }));
}

// He leaps to whoever strikes him, and sits down where one can strike him, too.
TEST(BossFights, AFrogLeapsOntoWhoeverStandsThereAndIsWithinReach)
{
    for (const int lane : {0, 1, 2, 3}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9008001");
        bool wereUp = false, areUp = false;
        fight.OnMotion([&](const std::string& motion) {
            if (motion == "hop") wereUp |= fight.AreShieldsUp();
        });
        StandOn(lane);
        for (int i = 0; i < 150 && !HasLostLife(); ++i) course.Pass(0.1s);
        EXPECT_TRUE(HasLostLife()) << lane;
        course.Pass(0.3s);
        areUp = fight.AreShieldsUp();
        EXPECT_FALSE(wereUp) << "nobody has seen him leap yet";
        EXPECT_TRUE(areUp);
    }
}

// His flame tells where they come, twice to the party and then beside it. Once it has leant, to whichever side, it is
// red only when they set off.
TEST(BossFights, AFlameThatOneKnowsIsFollowedByRedMuchLater)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    fight.WaitForPlay();
    std::string leant;
    fight.OnMotion([&leant](const std::string& motion) {
        if (motion.starts_with("lean-")) leant = motion;
    });
    const auto isRed = [&] { return !course.World().FindAll<WarningArea>(false).empty(); };
    struct {
        int lane;
        std::string leans;
        bool isRedSoon;
    } const all[] = {
        {1, "lean-left", true}, {2, "lean-right", false}, {1, "lean-right", false}, {1, "lean-left", false}};
    for (const auto& [lane, leans, isRedSoon] : all) {
        StandOn(lane);
        fight.Play("Chase");
        course.Pass(1.2s);
        EXPECT_EQ(leant, leans);
        EXPECT_EQ(isRed(), isRedSoon) << leans;
        StandOn(leans == "lean-left" ? 2 : 1);
        course.Pass(0.4s);
        EXPECT_TRUE(isRed()) << leans;
        course.Pass(3s);
        EXPECT_FALSE(HasLostLife()) << leans;
    }
}

// Such a short candle tips over: they come where his flame didn't lean at first. The third time it means it. He falls
// over with it if that was in vain, and each blow counts twice.
TEST(BossFights, AFlameOnAShortCandleTipsOverToTheParty)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    fight.WaitForPlay();
    fight.boss->ForceDamage(fight.boss->GetMaxHP() * 6 / 10);
    std::string motion;
    fight.OnMotion([&motion](const std::string& next) {
        if (!next.empty()) motion = next;
    });
    constexpr int there = 1, aside = 2;
    struct {
        std::string leans;
        int goesTo;
        bool isStruck;
    } const all[] = {{"waver-left", there, true},
                     {"waver-left", aside, false},
                     {"lean-left", aside, false},
                     {"waver-left", aside, false}};
    for (const auto& [leans, goesTo, isStruck] : all) {
        Refill();
        StandOn(there);
        fight.Play("Chase");
        course.Pass(0.1s);
        EXPECT_EQ(motion, leans);
        course.Pass(1s);
        if (leans.starts_with("waver")) EXPECT_TRUE(course.World().FindAll<WarningArea>(false).empty());
        course.Pass(0.35s);
        StandOn(goesTo);
        course.Pass(2s);
        EXPECT_EQ(HasLostLife(), isStruck) << leans;
        const bool hasFallen = leans.starts_with("waver") && !isStruck;
        EXPECT_EQ(motion == "falls-left", hasFallen) << leans;
        EXPECT_EQ(fight.Behaviour().Shields().BlowsCount(), hasFallen ? 2 : 1) << leans;
    }
}

// Whoever has read the flame stands rightly until it tips over. Even right before him there is time to go.
TEST(BossFights, AFlameThatTipsOverLeavesTimeToGo)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    fight.WaitForPlayNear(course);
    course.Pass(1s);
    auto& run = EnemyCourse::Run();
    StandOn(1);
    fight.Play("WaverLeft");
    int hundredths = 0;
    for (int i = 0; i < 400 && !HasLostLife(); ++i) {
        run.MyPlayer()->LaneMovement().ForceMove(run.BasePosition() + run.MoveLimitForward());
        course.Pass(0.01s);
        hundredths += IsPartyWarned();
    }
    EXPECT_TRUE(HasLostLife());
    EXPECT_GE(hundredths, 100);
}

// Else two rows would come at once, and only one of them would be seen.
TEST(BossFights, WhoStrikesByHisCandleAgainRagesLater)
{
    EnemyCourse course;
    course.Begin({"CHR1073002"});
    const Fight fight(course, "EMY9008001");
    StrikeNobody();
    LiveLong();
    while (!(fight.AreShieldsUp() && fight.Behaviour().Tricks().HasPlayed())) course.Pass(0.1s);
    std::string motion;
    fight.OnMotion([&motion](const std::string& next) { motion = next; });
    course.Run().MyPlayer()->CurrentCharacter().ActivateSkill();
    for (int i = 0; i < 150 && motion != "doused"; ++i) course.Pass(0.1s);
    ASSERT_EQ(motion, "doused");
    for (int i = 0; i < 50 && !motion.starts_with("lean-"); ++i) course.Pass(0.1s);
    ASSERT_TRUE(motion.starts_with("lean-")) << motion;
    const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
    for (int i = 0; i < 15; ++i) {
        course.Pass(0.1s);
        EXPECT_NE(fight.Current(), BehaviourState::Anger);
    }
    for (int i = 0; i < 100 && fight.Current() != BehaviourState::Anger; ++i) course.Pass(0.1s);
    EXPECT_EQ(fight.Current(), BehaviourState::Anger);
}

// Alone each blow on his shields counts twice. But one of them comes back, down onto whoever strikes on.
TEST(BossFights, WhoHasForgottenSomethingComesBackOntoTheLaneOfTheParty)
{
    for (const bool stays : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9008001");
        fight.WaitForPlayNear(course);
        course.Pass(1s);
        StandOn(1);
        fight.boss->MotionController()->PlayAction("left-behind", 1);
        course.Pass(0.8s);
        EXPECT_TRUE(IsPartyWarned());
        if (!stays) StandOn(2);
        course.Pass(0.1s);
        EXPECT_EQ(IsPartyWarned(), stays);
        course.Pass(1.3s);
        EXPECT_EQ(HasLostLife(), stays);
    }
}

// He comes down beside whoever has gone to the other half, and is soon home again.
TEST(BossFights, WhoLeapsSitsOnOneHalfAlone)
{
    for (const std::int16_t half : {0, 2}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9008001");
        course.Run().MyPlayer()->Movement().ForceChangeLane(1);
        const auto pounce = fight.Behaviour().GetSkillAction("Pounce");
        const auto offset = LaneOffsetTo(half, *fight.boss->LaneMovement());
        const auto param = pounce->Get<LineAttackAction>()->CreateParam(
            {{.LaneOffset = *offset, .LineOffset = 1, .Width = 2, .Depth = 3, .ActionIndex = 0}});
        fight.Play("Pounce", param);
        course.Pass(0.95s);
        EXPECT_FALSE(IsPartyWarned()) << "his flame tells it first";
        course.Pass(1.65s);
        const auto& figure = fight.boss->MotionController()->Place();
        const engine::Vector3 party = course.Run().MyPlayer()->Place().WorldPosition();
        EXPECT_EQ(std::abs(figure.WorldPosition().x - party.x) < LaneWidth, half == 0);
        EXPECT_EQ(HasLostLife(), half == 0);
        const auto hero = course.Run().MyPlayer()->CurrentCharacter().Self().GetInChildren<engine::WorldFigure>();
        EXPECT_EQ(hero->Stretch.y < 0.5f, half == 0) << "he sits on him";
        course.Pass(0.8s);
        EXPECT_EQ(course.World().FindByTag("Treat").empty(), half == 0) << "what falls off is for who has gone aside";
        course.Pass(1.2s);
        EXPECT_EQ(figure.position, engine::Vector3());
    }
}

// While he sits his flame leans to where he comes down next, also if it is there again, and to neither side before he
// goes home.
TEST(BossFights, WhoLeapsOnShowsWhereWhileHeSits)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    fight.WaitForPlay();
    const auto pounce = fight.Behaviour().GetSkillAction("Pounce");
    const auto onto = [&](std::int16_t lane, float time) {
        return EnemyAttackRange{
            .LaneOffset = *LaneOffsetTo(lane, *fight.boss->LaneMovement()), .LineOffset = 1, .Width = 2, .Time = time};
    };
    const auto param =
        pounce->Get<LineAttackAction>()->CreateParam({onto(0, 0), onto(2, 1.5f), onto(2, 3), onto(0, 4.5f)});
    std::vector<std::string> sits;
    fight.OnMotion([&](const std::string& motion) {
        if (motion.starts_with("sit") || motion == "excuse") sits.push_back(motion);
    });
    fight.Play("Pounce", param);
    course.Pass(7.2s);
    EXPECT_EQ(sits, (std::vector<std::string>{"sit-right", "sit-right", "sit-left", "excuse"}));
}

// All rush at him where he stands, also when that can't wait.
TEST(BossFights, WhoIsStunnedInHisLeapIsHomeAtOnce)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
    const auto isOut = [&] { return figure->Stretch.x < 0.7f && fight.Shields().front()->IsShown(); };
    for (int i = 0; i < 400 && !isOut(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(isOut());
    const DamageInfo blow{.Damage = fight.boss->GetMaxHP(), .SourceType = DamageSourceType::Character};
    fight.boss->SyncDamage({.Infos = {blow}});
    course.Pass(0.2s);
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_EQ(figure->Place().position, engine::Vector3());
    EXPECT_EQ(figure->Stretch, (engine::Vector2{1, 1}));
}

// He believes that his candle is out, and one may slap his back. But it drips behind it, lane after lane towards the
// party: whoever goes to where it has just fallen is safe, and whoever flees from it is met in the end.
TEST(BossFights, WhoseCandleStillBurnsDripsLaneAfterLane)
{
    struct {
        int lane, goesTo;
        bool rains, isStruck;
    } const all[] = {{1, 1, false, true},  {1, 2, false, false}, {1, 0, false, true},
                     {2, 1, false, false}, {0, 1, false, false}, {1, 1, true, false}};
    for (const auto& [lane, goesTo, rains, isStruck] : all) {
        WatchedCourse course;
        const Fight fight(course, "EMY9008001");
        fight.WaitForPlay();
        StandOn(lane);
        fight.Play("Homeward");
        const int before = lane < 2 ? 3 - lane : lane;  // lanes
        constexpr double first = 2.4, apart = 0.55, late = 0.3;
        course.Pass(std::chrono::duration<double>(first + apart * before - late));
        EXPECT_FALSE(HasLostLife());
        EXPECT_TRUE(IsPartyWarned());
        StandOn(goesTo);
        const auto defenceless = rains ? fight.Behaviour().Shields().BeDefenceless() : Scoped();
        course.Pass(2s);
        EXPECT_EQ(HasLostLife(), isStruck) << lane << " to " << goesTo;
    }
}

// The second time he turns round at the edge of the road: whoever has slipped through behind him does so once more.
TEST(BossFights, WhoWantsToGoHomeAgainTurnsRoundAtTheEdge)
{
    for (const bool slipsBack : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9008001");
        fight.WaitForPlay();
        for (const bool isAgain : {false, true}) {
            StandOn(1);
            fight.Play("Homeward");
            course.Pass(3.2s);
            StandOn(2);
            course.Pass(2.25s);
            if (isAgain && slipsBack) StandOn(1);
            course.Pass(2.2s);
            EXPECT_EQ(HasLostLife(), isAgain && !slipsBack);
        }
    }
}

// A rush may blow it out. One sees him in the dark before he lights it again, and then he goes on as ever.
TEST(BossFights, ACandleThatIsBlownOutInARushIsSeenToBe)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9008001");
    const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
    const std::string lit = figure->Figure;
    BlowOut(course, fight);
    course.Pass(0.5s);
    EXPECT_NE(figure->Figure, lit);
    course.Pass(0.5s);
    EXPECT_EQ(figure->Figure, lit);
    bool leaves = false;
    fight.OnMotion([&leaves](const std::string& motion) { leaves |= motion == "leave"; });
    course.Pass(2.5s);
    EXPECT_TRUE(leaves);
}

// Turned away he is within reach, also right after a rush, and nothing takes his mind off it: neither shields nor
// temper.
TEST(BossFights, WhoLeavesAfterARushShowsHisShields)
{
    WatchedCourse course;
    LiveLong();
    const Fight fight(course, "EMY9008001");
    for (int i = 0; i < 400 && !fight.AreShieldsUp(); ++i) course.Pass(0.1s);
    fight.BreakShields();
    for (int i = 0; i < 100 && fight.Current() != BehaviourState::Stun; ++i) course.Pass(0.1s);
    ASSERT_EQ(fight.Current(), BehaviourState::Stun);
    std::vector<std::string> told;
    fight.OnMotion([&told](const std::string& motion) { told.push_back(motion); });
    const auto has = [&told](const std::string& motion) { return std::ranges::count(told, motion) > 0; };
    for (int i = 0; i < 400 && !has("leave"); ++i) course.Pass(0.1s);
    ASSERT_TRUE(has("leave"));
    course.Pass(0.2s);
    EXPECT_TRUE(fight.AreShieldsUp());
    const_cast<Models::BossEnemy&>(*fight.boss->Emy()->BossInfo).AngerMaxValue = 1;
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 100);
    course.Pass(3.6s);
    EXPECT_NE(fight.Current(), BehaviourState::Anger);
    EXPECT_TRUE(has("stays-left") || has("stays-right"));
}
