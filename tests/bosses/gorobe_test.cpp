#include <array>
#include <map>

#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_sprite.h"
#include "game/bosses/rush_gift.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attacks/line_attack_object.h"
#include "game/player/status_notification.h"
#include "tests/bosses/fight.h"

// ゴロベエ, the thunder who drums and has a child.

// Two lanes at first, then three and the one between them, then also one of them again. One is always free.
TEST(BossFights, WhatHeDrumsGrowsFromTimeToTime)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9004001");
    const auto draw = fight.Behaviour().GetSkillAction("QuietDrum")->CreateParamCreator(&fight.Skill("QuietDrum"));
    for (const std::vector<std::size_t>& blows : {std::vector<std::size_t>{2}, {3, 1}, {3, 2}}) {
        const ActionParam drawn = draw();
        std::map<float, std::set<int>> struck;
        for (const auto& range : drawn.Read<LineAttackParam>().Ranges) {
            constexpr int signs = 3;
            const bool isSign = range.ActionIndex >= 0 && range.ActionIndex < signs;
            if (!isSign) struck[range.Time].insert(range.LaneOffset);
        }
        std::vector<std::size_t> lanes;
        for (const auto& [time, all] : struck) lanes.push_back(all.size());
        EXPECT_EQ(lanes, blows);
        fight.Play("QuietDrum", drawn);
        course.Pass(0.1s);
    }
}

// Soft beats count lanes and hurt nobody; the loud one strikes these and no other, and each is seen until then.
TEST(BossFights, ThunderStrikesTheLanesThatItHasCounted)
{
    WatchedCourse course;
    const std::set<std::size_t> sizes{2, 3};
    const Fight fight(course, "EMY9004001");
    std::set<float> counted, seen, red;
    std::set<std::size_t> struck;
    int since = 0;  // the last blow: some marks outlast it a little
    for (int i = 0; i < 600 || (i < 6000 && struck != sizes); ++i) {
        Refill();
        red.clear();
        seen.clear();
        bool isStruck = false;
        for (const auto& beat : course.World().FindAll<LineAttackObject>(false)) {
            const auto first = beat->Self().Find("First"), next = beat->Self().Find("Next");
            const auto copy = beat->Self().Find("Copy");
            if (!first) continue;  // another attack
            const float lane = std::round(beat->Place().WorldPosition().x / LaneWidth * 2);
            if (first->IsActive() || next->IsActive() || copy->IsActive()) seen.insert(lane);
            for (const auto& mark : beat->Self().GetAllInChildren<WarningArea>(false)) {
                red.insert(lane);
                isStruck |= mark->IsStruck;
            }
        }
        counted.insert(seen.begin(), seen.end());
        if (!red.empty()) {
            EXPECT_TRUE(isStruck || std::ranges::includes(seen, red)) << "it looks as if he had called it off";
            since = 0;
            struck.insert(red.size());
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
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        int laughs = 0, tears = 0, bolts = 0, games = 0, since = 99;
        std::set<int> struckGames;
        bool wasThere = false;
        for (int i = 0; i < 900; ++i) {
            Refill();
            const auto child = fight.boss->Self().Find("SearchThunder/Child");
            const int lane = LaneAt(child->place.WorldPosition().x);
            if (child->IsActive() && plays) StandOn(std::clamp(lane, 0, 3));
            laughs += child->Find("Laughing")->IsActive();
            tears += child->Find("Crying")->IsActive();
            const auto red = LanesOf<WarningArea>();
            games += child->IsActive() && !wasThere;
            wasThere = child->IsActive();
            since = red.contains(lane) ? 0 : since + 1;
            if (child->Find("Peeping")->IsActive() && child->IsActive()) EXPECT_GE(since, 4);
            if (child->Find("Hidden")->IsActive() && child->IsActive() && !red.empty()) {
                struckGames.insert(games);
                EXPECT_EQ(red.size(), 2u);
                EXPECT_EQ(red.contains(lane), games > 1);
                if (!plays) EXPECT_TRUE(red.contains(EnemyCourse::Run().MyPlayer()->CurrentLaneIndex()));
            }
            bolts += child->Find("Crying")->IsActive() && child->IsActive() && !red.empty();
            course.Pass(0.1s);
        }
        EXPECT_EQ(laughs > 0, plays);
        EXPECT_EQ(tears > 0, !plays);
        EXPECT_EQ(bolts > 0, !plays);
        EXPECT_TRUE(struckGames.contains(1) && struckGames.contains(2));
    }
}

namespace {

void UseSkill(EnemyCourse& course)
{
    EnemyCourse::Run().MyPlayer()->CurrentCharacter().ActivateSkill();
    course.Pass(1.6s);
}

constexpr int First_Signs = 4;

std::ptrdiff_t SignsOfSleep(const Fight& fight)
{
    return std::ranges::count_if(fight.boss->Self().Find("ActionPlayer/Slumber/Signs")->Children(),
                                 [](const auto* sign) { return sign->IsActiveSelf(); });
}

}

// Each skill takes a sign, and nothing else does. With the last one it is awake, and he hushes it: meanwhile only that
// strikes, one lane, and one may strike him. It stays awake until a rush, and that is worth less then.
TEST(BossFights, EachSkillTakesASignFromWhatSleepsOnAThunder)
{
    for (const int skills : {First_Signs - 1, First_Signs}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        const bool wakes = skills == First_Signs;
        bool isHushed = false;
        fight.OnMotion([&](const std::string& motion) { isHushed |= motion == "hush-you"; });
        while (!fight.AreShieldsUp()) course.Pass(0.1s);
        for (int i = 0; i < 5; ++i) {
            EnemyCourse::Run().Events.DamageEvent.OnNext({EnemyCourse::Run().MyPlayer().Get(), 1, false});
        }
        for (int used = 0; used < skills; ++used) {
            EXPECT_EQ(SignsOfSleep(fight), First_Signs - used);
            UseSkill(course);
        }
        EXPECT_EQ(SignsOfSleep(fight), First_Signs - skills);
        for (int i = 0; i < 50 && !isHushed; ++i) course.Pass(0.1s);
        EXPECT_EQ(isHushed, wakes);
        if (wakes) {
            std::set<int> struck;
            for (int i = 0; i < 10; ++i) {
                course.Pass(0.1s);
                struck.merge(LanesOf<WarningArea>());
                EXPECT_TRUE(fight.AreShieldsUp());
            }
            EXPECT_EQ(struck.size(), 1u);
        }
        const auto gift = fight.boss->Self().Find("ActionPlayer/Slumber/Thanks");
        EXPECT_FALSE(gift->IsActive());
        for (int i = 0; i < 200 && fight.Current() != BehaviourState::Stun; ++i) {
            fight.BreakShields();
            course.Pass(0.1s);
        }
        ASSERT_EQ(fight.Current(), BehaviourState::Stun);
        EXPECT_EQ(gift->IsActive(), !wakes);
        if (!wakes) EXPECT_EQ(gift->Get<RushGift>()->Sign(), "×1.4") << "one sign is left";
        while (fight.Current() == BehaviourState::Stun) course.Pass(0.1s);
        EXPECT_FALSE(gift->IsActive());
        EXPECT_GT(SignsOfSleep(fight), First_Signs) << "it has been rocked";
    }
}

// What he does loudly himself it is used to: a skill at that moment takes nothing from it.
TEST(BossFights, ThundersOwnNoiseHidesASkill)
{
    for (const bool snores : {true, false}) {
        SCOPED_TRACE(snores ? "snores" : "drums");
        WatchedCourse course;
        const Fight fight(course, snores ? "EMY9004003" : "EMY9004001");
        bool isLoud = false;
        fight.OnMotion([&](const std::string& motion) { isLoud |= snores && motion.starts_with("snores"); });
        while (!fight.AreShieldsUp()) course.Pass(0.1s);
        for (int i = 0; i < 1000 && !isLoud; ++i) {
            course.Pass(0.02s);
            const auto marks = course.World().FindAll<WarningArea>(false);
            isLoud |= !snores && std::ranges::any_of(marks, [](const auto& mark) { return mark->IsStruck; });
        }
        ASSERT_TRUE(isLoud);
        UseSkill(course);
        EXPECT_EQ(SignsOfSleep(fight), First_Signs);
    }
}

// Whoever has woken it plays it to sleep again, and nobody rushes before that is decided. Sleeping himself he doesn't
// hear it: then it comes when he has woken.
TEST(BossFights, WhoHasWokenAThundersLittleOneMayPlayItToSleep)
{
    for (const bool dozes : {false, true}) {
        for (const bool plays : {true, false}) {
            SCOPED_TRACE(testing::Message() << "dozes " << dozes << ", plays " << plays);
            WatchedCourse course;
            const Fight fight(course, dozes ? "EMY9004003" : "EMY9004001");
            std::string motion;
            fight.OnMotion([&](const std::string& begun) { motion = begun; });
            while (!fight.AreShieldsUp()) course.Pass(0.1s);
            while (SignsOfSleep(fight) > 1) UseSkill(course);  // his own noise may hide one
            for (int i = 0; i < 300 && dozes && motion != "nods-off"; ++i) course.Pass(0.1s);
            UseSkill(course);
            const auto child = fight.boss->Self().Find("Comfort/Child");
            for (int i = 0; i < 200 && !child->IsActive(); ++i) course.Pass(0.1s);
            ASSERT_TRUE(child->IsActive());
            EXPECT_EQ(motion, "hush-you");
            EXPECT_EQ(SignsOfSleep(fight), 0);
            while (child->IsActive()) {
                if (plays) StandOn(LaneAt(child->place.WorldPosition().x));
                fight.BreakShields();
                EXPECT_NE(fight.Current(), BehaviourState::Stun);
                course.Pass(0.1s);
            }
            EXPECT_EQ(SignsOfSleep(fight) > 0, plays);
        }
    }
}

// Awake it takes a lane more of each of his blows. Beside a big one, and where he has just struck, one is always safe.
TEST(BossFights, ThundersLittleOneDrumsAlongAsLongAsItIsAwake)
{
    for (const bool isAwake : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        while (!fight.AreShieldsUp()) course.Pass(0.1s);
        for (int i = 0; i < (isAwake ? First_Signs : 1); ++i) UseSkill(course);
        using ByTime = std::map<float, std::set<int>>;
        const auto draw = [&](const char* trick, int signs) {
            std::pair<ByTime, ByTime> drawn;  // signs and blows
            const auto action = fight.Behaviour().GetSkillAction(trick);
            const auto param = action->CreateParamCreator(&fight.Skill(trick))();
            for (const auto& range : param.Read<LineAttackParam>().Ranges) {
                const bool isSign = range.ActionIndex >= 0 && range.ActionIndex < signs;
                auto& lanes = (isSign ? drawn.first : drawn.second)[range.Time];
                for (int lane = 0; lane < range.Width; ++lane) lanes.insert(range.LaneOffset + lane);
            }
            return drawn;
        };
        for (int time = 0; time < 10; ++time) {
            EXPECT_EQ(draw("BigDrum", 0).second.begin()->second.size(), isAwake ? 3u : 2u);
            const auto [signs, blows] = draw("OrderedDrum", 3);
            ASSERT_EQ(blows.size(), 2u);
            const auto &first = blows.begin()->second, &then = blows.rbegin()->second;
            EXPECT_EQ(first.size(), isAwake ? 3u : 2u);
            EXPECT_EQ(then.size(), isAwake ? 3u : 2u);
            for (const auto& [blow, lanes] : blows) {
                std::set<int> told;
                const bool isLater = blow > blows.begin()->first;
                const float from =
                    isLater && isAwake ? blows.begin()->first : blow - 2;  // what was told before is struck
                for (const auto& [when, marked] : signs) {
                    if (when < blow && when > from) told.insert(marked.begin(), marked.end());
                }
                EXPECT_TRUE(std::ranges::includes(told, lanes));
            }
            const int start = *signs.begin()->second.begin();
            const auto isSafe = [&](int lane) { return then.contains(lane) && !first.contains(lane); };
            EXPECT_TRUE(isSafe(start - 1) || isSafe(start + 1)) << "one step from where he began";
            const auto isStep = [&](int lane) {
                return !first.contains(lane) && (!then.contains(lane - 1) || !then.contains(lane + 1));
            };
            EXPECT_TRUE(std::ranges::any_of(then, isStep)) << "from where it is safe first to where it is then";
        }
    }
}

// Two by two: whoever steps to where he has just struck is safe.
TEST(BossFights, ThunderStrikesTwoByTwoAsHeHasCounted)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9004001");
    fight.WaitForPlay();
    for (int time = 0; time < 3; ++time) {
        std::vector<int> counted;
        std::vector<std::set<int>> struck;
        fight.Play("OrderedDrum");
        for (int i = 0; i < 60; ++i) {
            course.Pass(0.1s);
            for (const auto& beat : course.World().FindAll<LineAttackObject>(false)) {
                const int lane = LaneAt(beat->Place().WorldPosition().x);
                const bool isSeen = std::ranges::any_of(
                    std::array{"First", "Next"}, [&](const char* sign) { return beat->Self().Find(sign)->IsActive(); });
                if (isSeen && std::ranges::count(counted, lane) == 0) counted.push_back(lane);
            }
            const auto red = LanesOf<WarningArea>();
            if (!red.empty() && (struck.empty() || struck.back() != red)) struck.push_back(red);
        }
        ASSERT_EQ(counted.size(), 4u);
        EXPECT_EQ(struck, (std::vector<std::set<int>>{{counted[0], counted[1]}, {counted[2], counted[3]}}));
    }
}

// The little one drums on the lane that he has left out. It misses that, unless somebody has woken it.
TEST(BossFights, ThundersLittleOneSleepsThroughItsPart)
{
    for (const bool isAwake : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        fight.WaitForPlayNear(course);
        for (int i = 0; i < First_Signs && isAwake; ++i) UseSkill(course);
        bool misses = false;
        fight.OnMotion([&](const std::string& motion) { misses |= motion == "misses"; });
        std::set<int> struck;
        const auto action = fight.Behaviour().GetSkillAction("QuietDrum");
        const auto draw = action->CreateParamCreator(&fight.Skill("QuietDrum"));
        auto ground = draw();
        while (ground.Read<LineAttackParam>().Ranges.size() < 8) {
            fight.Play("QuietDrum", ground);
            course.Pass(0.1s);
            ground = draw();
        }
        course.Pass(8s);
        fight.Play("QuietDrum", ground);
        for (int i = 0; i < 70; ++i) {
            struck.merge(LanesOf<WarningArea>());
            course.Pass(0.1s);
        }
        EXPECT_EQ(misses, !isAwake);
        EXPECT_EQ(struck.size(), isAwake ? 4u : 3u);
    }
}

// No noise wakes him but his own snore, and the first one only lets him smack his lips. It strikes the side to which he
// rolls over, and one step aside is enough; the second one comes where the party is then. Blows count twice all the
// while. The first time all of that is red at once; whoever knows it sees what he breathes out lie there before.
TEST(BossFights, ThundersOwnSnoreWakesHim)
{
    constexpr struct {
        int lane, safe;
        const char *rolls, *rollsFromThere;
    } places[] = {{0, 1, "snores-left", "snores-left"},
                  {1, 2, "snores-left", "snores-right"},
                  {2, 1, "snores-right", "snores-left"},
                  {3, 2, "snores-right", "snores-right"}};
    for (const auto& [lane, safe, rolls, rollsFromThere] : places) {
        for (const bool leaves : {false, true}) {
            SCOPED_TRACE(lane);
            WatchedCourse course;
            const Fight fight(course, "EMY9004003");
            StandOn(lane);
            std::vector<std::string> motions;
            fight.OnMotion([&](const std::string& motion) { motions.push_back(motion); });
            const auto waitFor = [&](const std::string& motion) {
                for (int i = 0; i < 300 && (motions.empty() || motions.back() != motion); ++i) course.Pass(0.1s);
            };
            waitFor("nods-off");
            course.Pass(0.5s);
            EXPECT_TRUE(fight.AreShieldsUp()) << "sleeping he is worth a blow";
            motions.clear();
            for (int i = 0; i < 3; ++i) {
                EnemyCourse::Run().Events.DamageEvent.OnNext({EnemyCourse::Run().MyPlayer().Get(), 1, false});
                course.Pass(0.3s);
            }
            waitFor(rolls);
            Refill();
            std::set<int> foretold, red;
            const auto untilRed = [&] {  // tenths of a second
                int told = 0;
                for (red.clear(), foretold.clear(); red.empty() && told < 30; ++told) {
                    course.Pass(0.1s);
                    for (const auto& bolt : course.World().FindAll<LineAttackObject>(false)) {
                        const auto omen = bolt->Self().Find("Omen");
                        if (!omen) continue;  // another attack
                        (omen->IsActive() ? foretold : red).insert(LaneAt(bolt->Place().WorldPosition().x));
                    }
                }
                return told;
            };
            EXPECT_LE(untilRed(), 2);
            EXPECT_TRUE(red.contains(lane));
            EXPECT_FALSE(red.contains(safe));
            if (leaves) StandOn(safe);
            waitFor("smacks-lips");
            course.Pass(0.3s);
            EXPECT_EQ(HasLostLife(), !leaves);
            fight.boss->ForceDamage(1);
            course.Pass(0.1s);
            EXPECT_EQ(motions.back(), "smacks-lips") << "no blow wakes him";
            const auto again = leaves ? rollsFromThere : rolls;
            waitFor(again);
            if (leaves) StandOn(3 - safe);
            waitFor("wakes-up");
            EXPECT_EQ(motions, (std::vector<std::string>{"sleeps-on", rolls, "smacks-lips", again, "wakes-up"}));
            if (!leaves) continue;  // who has just been hit is told early again
            course.Pass(0.4s);
            fight.Play("Snore");
            EXPECT_GE(untilRed(), 7);
            EXPECT_EQ(foretold, red);
        }
    }
}

// However loud it is in his anger: the rush waits until he has snored, and then nothing is kept from it.
TEST(BossFights, ThunderSnoresInHisAngerBeforeAnyRush)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9004003");
    while (!fight.AreShieldsUp()) course.Pass(0.1s);
    fight.boss->ForceDamage(fight.boss->GetMaxHP() / 2);
    while (fight.Current() != BehaviourState::Outrange) course.Pass(0.1s);
    bool hasWoken = false;
    fight.OnMotion([&](const std::string& motion) { hasWoken |= motion == "wakes-up"; });
    for (int i = 0; i < 600 && fight.Current() != BehaviourState::Stun; ++i) {
        Refill();
        if (i % 10 == 0) EnemyCourse::Run().Events.DamageEvent.OnNext({EnemyCourse::Run().MyPlayer().Get(), 1, false});
        if (fight.AreShieldsUp()) fight.BreakShields();
        course.Pass(0.1s);
    }
    EXPECT_EQ(fight.Current(), BehaviourState::Stun);
    EXPECT_TRUE(hasWoken);
    EXPECT_EQ(fight.Behaviour().KeptLife(), 0);
}

// It is seen on the button and above who leads, and on both as long.
TEST(BossFights, ThunderLocksASkillNoLongerThanItShows)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9004001");
    fight.WaitForPlay();
    const auto& party = *EnemyCourse::Run().MyPlayer();
    const auto sign = party.Self().GetInChildren<StatusNotification>()->Self().GetInChildren<engine::WorldSprite>();
    const auto isLocked = [&] { return party.GetStateManager().IsActionSkillLock(*party.CurrentStatus().Value()); };
    const auto isSeen = [&] { return sign->Self().IsActive() && sign->Place().scale.x > 0; };
    fight.Play("BigDrum");
    for (int i = 0; i < 40 && !isLocked(); ++i) course.Pass(0.1s);
    ASSERT_TRUE(isLocked());
    course.Pass(0.5s);
    EXPECT_TRUE(isSeen());
    while (isLocked()) course.Pass(0.1s);
    course.Pass(0.2s);
    EXPECT_FALSE(isSeen());
}
