#include "tools/runner/quest_run.h"

#include <gtest/gtest.h>

#include <set>
#include <tuple>

#include "engine/core/json.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_names.h"
#include "game/sound/sound_player.h"
#include "tools/month/regular.h"

using namespace tools;
using Orvane::EnemyManager;

// Whoever plays as most people do comes through the first quests, by touches alone and without a picture.
TEST(Runner, WinsTheFirstQuests)
{
    for (const char* quest : {"QST1000001", "QST1001001"}) {
        for (const char* skill : {"average", "child"}) {
            const auto report = Play({.quest = quest, .skill = skill});
            EXPECT_EQ(report.end, QuestEnd::Won) << quest << ", " << skill << ", hurt by " << report.last;
            EXPECT_GT(report.coins, 50) << quest << ", " << skill;
        }
    }
}

TEST(Runner, PlaysTheSameWithTheSameSeed)
{
    const QuestRun run{.quest = "QST1001001", .seed = 7};
    const auto once = Play(run), again = Play(run);
    EXPECT_EQ(once.seconds, again.seconds);
    EXPECT_EQ(once.damage, again.damage);
    EXPECT_EQ(once.coins, again.coins);
    EXPECT_NE(Play({.quest = "QST1001001", .seed = 8}).coins, once.coins);
}

// Sounds are loaded frame by frame. Whoever has more or fewer of them meets the same run, alone and with a friend.
TEST(Runner, PlaysTheSameHoweverLongTheRunLoads)
{
    const auto play = [](int members, const std::vector<std::string>& music, int& frames) {
        const auto look = [&](std::size_t member) {
            if (member > 0) return;
            if (frames == 1) std::ignore = Orvane::SoundPlayer::Instance().LoadAudios(music, music);
            const auto run = Orvane::RunCoordinator::TryInstance();
            frames += !run || !run->WasRunning.Value();
        };
        return engine::ToJson(Play({.quest = "QST1001002", .members = members, .seed = 3}, {.eachGame = look}));
    };
    for (const auto& [members, music] : {std::pair(1, "bgm_g"), std::pair(2, "bgm_t")}) {
        int soon = 0, late = 0;
        const auto first = play(members, {}, soon), second = play(members, Orvane::SoundsNamed({music}), late);
        ASSERT_NE((late - soon) % 6, 0) << "steps and frames meet anew in each sixth frame: choose other music";
        EXPECT_EQ(first, second) << members;
    }
}

// Friends are a help, and find a fight of their own: his shields fall more than once, and he has time to hurt them.
TEST(Runner, BeatsABossTogetherWithFriends)
{
    int won = 0;
    float damage = 0;
    for (const int members : {2, 4}) {
        const auto report = Play({.quest = "QST1001003", .level = 2, .members = members, .seed = 2});
        won += report.end == QuestEnd::Won;
        damage += report.fightDamage;
        EXPECT_GT(report.rushes, 0) << members;
    }
    EXPECT_GT(won, 0);
    EXPECT_GT(damage, 0);
}

// Behind the first boss there is somebody else, and only who has met both has won.
TEST(Runner, MeetsASecondBossWhereThereIsOne)
{
    const std::pair<const char*, std::set<std::string>> quests[] = {{"QST1001016", {"EMY9001006", "EMY9003002"}},
                                                                    {"QST6004203", {"EMY9010003", "EMY9001002"}}};
    for (const auto& [quest, bosses] : quests) {
        std::set<std::string> felled;
        const auto look = [&] {
            const auto boss = EnemyManager::Instance().Target.Value();
            if (boss && boss->IsDead()) felled.insert(boss->Emy()->ID);
        };
        const auto report = Play({.quest = quest, .level = 60, .skill = "expert"}, {.eachFrame = look});
        EXPECT_EQ(report.end, QuestEnd::Won) << quest << ", hurt by " << report.last;
        EXPECT_EQ(felled, bosses) << quest;
    }
}

// Whoever sets out comes back, won or lost.
class EveryQuest : public testing::TestWithParam<int> {};

TEST_P(EveryQuest, EndsForWhoPlaysIt)
{
    const auto quests = PlayableQuests();
    constexpr std::size_t shares = 6;
    for (auto i = static_cast<std::size_t>(GetParam()); i < quests.size(); i += shares) {
        const auto report = Play({.quest = quests[i].id, .level = quests[i].level});
        EXPECT_NE(report.end, QuestEnd::Stuck) << quests[i].id;
        if (quests[i].boss.empty()) EXPECT_EQ(report.end, QuestEnd::Won) << quests[i].id << ", by " << report.last;
        if (!quests[i].boss.empty()) EXPECT_LT(report.bossLife, 0.9f) << quests[i].id << ", " << quests[i].boss;
    }
}
INSTANTIATE_TEST_SUITE_P(All, EveryQuest, testing::Range(0, 6));

// The second evening begins with what the first one has brought.
TEST(Regular, GrowsFromEveningToEvening)
{
    const auto diary = Live({.runs = 2}, 2);
    ASSERT_EQ(diary.days.size(), 2u);
    EXPECT_EQ(diary.days[1].runs, 2);
    EXPECT_GT(diary.days[0].story, 0);
    EXPECT_GT(diary.days[1].power, diary.days[0].power);
    const auto& gold = diary.goods.at("ゴールド");
    EXPECT_GT(gold.used, 0);
    EXPECT_EQ(gold.in - gold.used, gold.left);
}
