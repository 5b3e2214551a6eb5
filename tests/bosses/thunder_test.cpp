#include <map>

#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attacks/line_attack_object.h"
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

// Soft beats count lanes and hurt nobody; the loud one strikes these and no other. Later it wakes
// who sleeps on him, and that drums on the lane that he left out.
TEST(BossFights, ThunderStrikesTheLanesThatItHasCounted)
{
    WatchedCourse course;
    const std::set<std::size_t> sizes{1, 2, 3};
    const Fight fight(course, "EMY9004001");
    std::set<float> counted, red;
    std::set<std::size_t> struck;
    int since = 0;  // the last blow: some marks outlast it a little
    for (int i = 0; i < 600 || (i < 6000 && struck != sizes); ++i) {
        Refill();
        red.clear();
        for (const auto& beat : course.World().FindAll<LineAttackObject>(false)) {
            const auto first = beat->Self().Find("First"), next = beat->Self().Find("Next");
            const auto copy = beat->Self().Find("Copy");
            if (!first) continue;  // another attack
            const float lane = std::round(beat->Place().WorldPosition().x / LaneWidth * 2);
            if (first->IsActive() || next->IsActive() || copy->IsActive()) counted.insert(lane);
            if (!beat->Self().GetAllInChildren<WarningArea>(false).empty()) red.insert(lane);
        }
        if (!red.empty()) {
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

// It isn't deep asleep. He strikes nobody until it is quiet again, and one may strike him.
TEST(BossFights, ThunderHushesWhatSleepsOnHimWhenItIsLoud)
{
    for (const bool isSkill : {true, false}) {
        WatchedCourse course;
        const Fight fight(course, "EMY9004001");
        std::vector<std::string> hushes;
        fight.OnMotion([&](const std::string& motion) {
            if (motion.starts_with("hush") || motion.starts_with("lulls")) hushes.push_back(motion);
        });
        while (fight.Current() != BehaviourState::Infight) course.Pass(0.1s);
        const auto cry = [&] {
            const auto party = EnemyCourse::Run().MyPlayer();
            if (isSkill) return party->CurrentCharacter().ActivateSkill();
            EnemyCourse::Run().Events.DamageEvent.OnNext({party.Get(), 1, false});
        };
        cry();
        for (int i = 0; i < 100 && hushes.empty(); ++i) course.Pass(0.1s);
        ASSERT_EQ(hushes, std::vector<std::string>{isSkill ? "hush-you" : "hush"});
        for (int i = 0; i < 20; ++i) {
            course.Pass(0.1s);
            EXPECT_TRUE(LanesOf<WarningArea>().empty());
            EXPECT_TRUE(fight.AreShieldsUp());
        }
        cry();
        course.Pass(3s);
        EXPECT_EQ(hushes.size(), 1u) << "it hasn't slept yet";
        course.Pass(6s);
        while (fight.Current() != BehaviourState::Infight) course.Pass(0.1s);
        cry();
        for (int i = 0; i < 100 && hushes.size() == 1; ++i) course.Pass(0.1s);
        fight.BreakShields();
        course.Pass(1.8s);
        EXPECT_EQ(fight.Current(), BehaviourState::Infight) << "nobody has seen that he falls asleep himself";
        course.Pass(0.8s);
        EXPECT_EQ(fight.Current(), BehaviourState::Stun) << "he sleeps, and his last shield still holds";
    }
}
