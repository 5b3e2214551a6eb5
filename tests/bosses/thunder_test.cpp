#include <array>
#include <map>

#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_sprite.h"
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

// Soft beats count lanes and hurt nobody; the loud one strikes these and no other, and each is seen until then. Later
// it wakes who sleeps on him, and that drums on the lane that he left out.
TEST(BossFights, ThunderStrikesTheLanesThatItHasCounted)
{
    WatchedCourse course;
    const std::set<std::size_t> sizes{1, 2, 3};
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

// It isn't deep asleep. What is loud opens one eye, and the next time it wakes, once he has drummed. Until it is quiet
// again only that strikes, one lane and only for a skill, and one may strike him.
TEST(BossFights, ThunderHushesWhatSleepsOnHimWhenItIsLoudTwice)
{
    for (const bool isSkill : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        const auto figure = fight.boss->Self().GetInChildren<engine::WorldFigure>();
        const std::string asleep = figure->Figure;
        std::vector<std::string> hushes;
        fight.OnMotion([&](const std::string& motion) {
            if (motion.starts_with("hush") || motion.starts_with("lulls")) hushes.push_back(motion);
        });
        const auto cry = [&] {
            const auto party = EnemyCourse::Run().MyPlayer();
            if (isSkill) return party->CurrentCharacter().ActivateSkill();
            EnemyCourse::Run().Events.DamageEvent.OnNext({party.Get(), 1, false});
        };
        const auto waitForHush = [&](std::size_t count) {
            for (int i = 0; i < 100 && hushes.size() < count; ++i) course.Pass(0.1s);
        };
        while (fight.Current() != BehaviourState::Infight) course.Pass(0.1s);
        cry();
        course.Pass(0.1s);
        const std::string listens = figure->Figure;
        course.Pass(1.4s);
        cry();
        while (!fight.AreShieldsUp()) course.Pass(0.1s);
        EXPECT_TRUE(hushes.empty()) << "nobody has seen yet what he does";
        EXPECT_NE(listens, asleep);
        cry();
        waitForHush(1);
        ASSERT_EQ(hushes, std::vector<std::string>{isSkill ? "hush-you" : "hush"});
        std::set<int> struck;
        for (int i = 0; i < 20; ++i) {
            course.Pass(0.1s);
            struck.merge(LanesOf<WarningArea>());
            EXPECT_TRUE(fight.AreShieldsUp());
        }
        EXPECT_EQ(struck.size(), isSkill ? 1u : 0u) << "who has just been hurt is spared";
        for (int i = 0; i < 100 && figure->Figure != asleep; ++i) course.Pass(0.1s);
        ASSERT_EQ(figure->Figure, asleep);
        cry();
        for (int i = 0; i < 30 && figure->Figure == asleep; ++i) course.Pass(0.1s);
        EXPECT_EQ(figure->Figure, listens);
        EXPECT_EQ(hushes.size(), 1u) << "once is not enough";
        for (int i = 0; i < 400 && hushes.size() == 1; ++i) {
            if (i % 20 == 0) cry();
            course.Pass(0.1s);
        }
        fight.BreakShields();
        course.Pass(1.8s);
        EXPECT_EQ(fight.Current(), BehaviourState::Infight) << "nobody has seen that he falls asleep himself";
        course.Pass(0.8s);
        EXPECT_EQ(fight.Current(), BehaviourState::Stun) << "he sleeps, and his last shield still holds";
    }
}

// Later his hushing doesn't help. What noise has woken takes one lane more of each of his blows until it has been
// quiet for a while. Beside a big one, and where he has just struck, one is always safe.
TEST(BossFights, ThundersLittleOneDrumsAlongAsLongAsItIsAwake)
{
    for (const bool staysAwake : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, staysAwake ? "EMY9004003" : "EMY9004001");
        const auto cry = [] {
            EnemyCourse::Run().Events.DamageEvent.OnNext({EnemyCourse::Run().MyPlayer().Get(), 1, false});
        };
        const auto struckLanes = [&] {
            std::set<int> lanes;
            for (int i = 0; i < 20; ++i) {
                course.Pass(0.1s);
                for (const auto& mark : course.World().FindAll<WarningArea>(false)) {
                    for (int lane = 0; lane < 4; ++lane) {
                        const float away =
                            mark->Place().WorldPosition().x - (static_cast<float>(lane) - 1.5f) * LaneWidth;
                        if (std::abs(away) < mark->Width / 2) lanes.insert(lane);
                    }
                }
            }
            return lanes;
        };
        bool isHushed = false;
        fight.OnMotion([&](const std::string& motion) { isHushed |= motion == "hush"; });
        for (int i = 0; i < 900 && !isHushed; ++i) {
            if (i % 10 == 0) cry();
            course.Pass(0.1s);
        }
        ASSERT_TRUE(isHushed);
        fight.WaitForPlay();
        course.Pass(2.5s);
        fight.WaitForPlay();
        std::map<float, std::vector<int>> inOrder;
        const auto order = fight.Behaviour().GetSkillAction("OrderedDrum");
        for (const auto& range :
             order->CreateParamCreator (&fight.Skill("OrderedDrum"))().Read<LineAttackParam>().Ranges) {
            if (range.Time > 2.5f) inOrder[range.Time].push_back(range.LaneOffset);
        }
        EXPECT_EQ(inOrder.size(), 4u);
        int before = -99;
        for (const auto& [time, lanes] : inOrder) {
            EXPECT_EQ(lanes.size(), staysAwake ? 2u : 1u);
            EXPECT_EQ(std::ranges::count(lanes, std::exchange(before, lanes.front())), 0) << "there one is safe";
        }
        StandOn(0);
        fight.Play("BigDrum");
        StandOn(2);
        EXPECT_EQ(struckLanes(), (staysAwake ? std::set{0, 1, 3} : std::set{0, 1}));
        course.Pass(4s);
        const auto draw = fight.Behaviour().GetSkillAction("BigDrum")->CreateParamCreator(&fight.Skill("BigDrum"));
        EXPECT_EQ(draw().Read<LineAttackParam>().Ranges.size(), 1u) << "it sleeps again";
    }
}

// Nobody strikes him, but one shield after the other falls, down to the last one. Noise costs them that.
TEST(BossFights, ThunderThanksForQuietWithAShield)
{
    for (const bool isLoud : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        while (!fight.AreShieldsUp()) course.Pass(0.1s);
        const auto broken = [&] { return std::ranges::count_if(fight.Shields(), &WeaknessPoint::IsBroken); };
        std::ptrdiff_t most = 0;
        for (int i = 0; i < 400 && fight.Current() == BehaviourState::Infight; ++i) {
            StandOn(i / 10 % 4);
            if (isLoud && i % 20 == 0) {
                EnemyCourse::Run().Events.DamageEvent.OnNext({EnemyCourse::Run().MyPlayer().Get(), 1, false});
            }
            course.Pass(0.1s);
            most = std::max(most, broken());
        }
        EXPECT_EQ(most > 0, !isLoud);
        EXPECT_LT(most, std::ssize(fight.Shields()));
    }
}

// Later he naps himself where it is quiet, and strikes nobody meanwhile.
TEST(BossFights, ThunderNapsWhereItIsQuiet)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9004003");
    std::string motion;
    fight.OnMotion([&](const std::string& begun) { motion = begun; });
    const auto& party = EnemyCourse::Run().MyPlayer();
    for (int i = 0; i < 600 && motion != "naps"; ++i) {
        const auto red = LanesOf<WarningArea>();
        for (int lane = 0; lane < 4 && red.contains(party->CurrentLaneIndex()); ++lane) {
            if (!red.contains(lane)) StandOn(lane);
        }
        course.Pass(0.1s);
    }
    ASSERT_EQ(motion, "naps");
    course.Pass(1.5s);
    EXPECT_EQ(motion, "naps");
    EXPECT_TRUE(LanesOf<WarningArea>().empty());
}

// Whoever steps back to the lane that has just been struck is safe: each is struck once, and red alone.
TEST(BossFights, ThunderStrikesInTheOrderInWhichItHasCounted)
{
    WatchedCourse course;
    const Fight fight(course, "EMY9004001");
    fight.WaitForPlay();
    for (int time = 0; time < 3; ++time) {
        std::vector<int> counted, struck;
        fight.Play("OrderedDrum");
        for (int i = 0; i < 80; ++i) {
            course.Pass(0.1s);
            for (const auto& beat : course.World().FindAll<LineAttackObject>(false)) {
                const int lane = LaneAt(beat->Place().WorldPosition().x);
                const bool isSeen = std::ranges::any_of(std::array{"First", "Next", "Copy"}, [&](const char* sign) {
                    return beat->Self().Find(sign)->IsActive();
                });
                if (isSeen && std::ranges::count(counted, lane) == 0) counted.push_back(lane);
            }
            const auto red = LanesOf<WarningArea>();
            ASSERT_LE(red.size(), 1u);
            if (!red.empty() && (struck.empty() || struck.back() != *red.begin())) struck.push_back(*red.begin());
        }
        EXPECT_EQ(counted.size(), 4u);
        EXPECT_EQ(struck, counted);
    }
}

// The little one drums last. It has fallen asleep by then, unless somebody has been loud: then it does its part.
TEST(BossFights, ThundersLittleOneSleepsThroughItsPartWhereItIsQuiet)
{
    for (const bool isLoud : {false, true}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        const auto& party = EnemyCourse::Run().MyPlayer();
        fight.WaitForPlayNear(course);
        bool misses = false;
        fight.OnMotion([&](const std::string& motion) { misses |= motion == "misses"; });
        std::set<int> struck;
        fight.Play("OrderedDrum");
        for (int i = 0; i < 70; ++i) {
            const auto red = LanesOf<WarningArea>();
            struck.insert(red.begin(), red.end());
            if (red.contains(party->CurrentLaneIndex())) StandOn((party->CurrentLaneIndex() + 1) % 4);
            if (isLoud && i % 10 == 0) EnemyCourse::Run().Events.DamageEvent.OnNext({party.Get(), 1, false});
            course.Pass(0.1s);
        }
        EXPECT_EQ(misses, !isLoud);
        EXPECT_EQ(struck.size(), isLoud ? 4u : 3u);
    }
}

// No noise wakes him but his own snore. What it will strike lies there before it is red: all of the side to which he
// rolls over, and nothing of the other one. The first time it is red for twice as long.
TEST(BossFights, ThundersOwnSnoreWakesHim)
{
    constexpr struct {
        int lane, safe;
        const char* rolls;
    } places[] = {{0, 2, "snores-left"}, {1, 2, "snores-left"}, {2, 1, "snores-right"}, {3, 1, "snores-right"}};
    for (const auto& [lane, safe, rolls] : places) {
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
            int told = 0;  // tenths of a second
            for (; red.empty() && told < 30; ++told) {
                for (const auto& bolt : course.World().FindAll<LineAttackObject>(false)) {
                    const auto omen = bolt->Self().Find("Omen");
                    if (omen && omen->IsActive()) foretold.insert(LaneAt(bolt->Place().WorldPosition().x));
                }
                course.Pass(0.1s);
                red = LanesOf<WarningArea>();
            }
            EXPECT_GE(told, 5);
            EXPECT_LE(told, 7);
            EXPECT_EQ(foretold, red);
            EXPECT_TRUE(red.contains(lane));
            EXPECT_FALSE(red.contains(safe));
            if (leaves) StandOn(safe);
            waitFor("wakes-up");
            EXPECT_EQ(motions, (std::vector<std::string>{"sleeps-on", rolls, "wakes-up"}));
            course.Pass(0.3s);
            EXPECT_EQ(HasLostLife(), !leaves);
            if (!leaves) continue;
            fight.WaitForPlay();
            course.Pass(2s);
            fight.Play("Snore");
            for (told = 0; told < 30 && LanesOf<WarningArea>().empty(); ++told) course.Pass(0.1s);
            EXPECT_GE(told, 11) << "by now he is known";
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
