#include <gtest/gtest.h>

#include "engine/scenery/world_figure.h"
#include "game/combat/damage_event.h"
#include "game/player/player_hits.h"
#include "game/run/quest_mission.h"
#include "tests/enemies/course.h"

using namespace Orvane;

TEST(Enemy, WalksIsThrownBackAndFalls)
{
    EnemyCourse course;
    course.Begin();
    const auto enemy = course.Put("EMY7001001", 60);
    const auto at = [&] { return enemy->LaneMovement()->Position(); };
    const float start = at();
    course.Pass(1s);
    EXPECT_NEAR(at(), start - 1, 0.1);
    EXPECT_NEAR(enemy->Place().WorldPosition().y, 0.01, 0.01);
    EXPECT_NEAR(enemy->Place().WorldPosition().x, -0.75, 0.01);

    enemy->ForceDamage(30);
    EXPECT_EQ(enemy->HP(), 100);
    EXPECT_TRUE(enemy->IsUntouchable());
    course.Pass(0.2s);
    EXPECT_GT(enemy->Place().WorldPosition().y, 0.3);
    course.Pass(1s);
    EXPECT_FALSE(enemy->IsUntouchable());
    EXPECT_NEAR(at(), start - 1 + 6, 1);

    int defeated = 0;
    const QuestMission::QuestMissionManager missions(course.Run());
    course.Run().Events.DefeatEnemyEvent.Subscribe([&](const EnemyController*) { ++defeated; }).AddTo(course);
    enemy->ForceDamage(200);
    enemy->ForceDamage(200);
    EXPECT_EQ(defeated, 1);
    course.Put("EMY7001001", 60, 1, true)->ForceDamage(200);
    EXPECT_EQ(defeated, 2);
    EXPECT_EQ(missions.DefeatEnemy, 1) << "a boss counts by himself";
    EXPECT_TRUE(enemy->IsDead());
    const auto living = EnemyManager::Instance().EnemyList();
    EXPECT_EQ(std::ranges::find(living, enemy), living.end());
    course.Pass(4s);
    EXPECT_FALSE(enemy);
}

TEST(Enemy, IsThrownAboutForTheEyeAloneWhenAHeroStrikesIt)
{
    for (const bool isFelled : {false, true}) {
        SCOPED_TRACE(isFelled);
        EnemyCourse course;
        course.Begin();
        const auto enemy = course.Put("EMY7001001", 2);
        const auto figure = enemy->Self().GetInChildren<engine::WorldFigure>();
        const auto& hero = course.Run().MyPlayer()->Place();
        enemy->SyncDamage({.Infos = {{.Damage = isFelled ? 500 : 1, .SourceType = DamageSourceType::Character}}});
        course.Pass(0.1s);
        EXPECT_GT(std::abs(figure->ShownAt().x - hero.WorldPosition().x), 1);  // or he would hide it
        EXPECT_EQ(enemy->IsDead(), isFelled);
        course.Pass(isFelled ? 1.9s : 0.8s);
        EXPECT_EQ(!enemy, isFelled);
        if (enemy) EXPECT_EQ(figure->ShownAt(), ShownPlace(enemy->Self()));
    }
}

TEST(Enemy, DropsTreasuresOfItsThreeSizes)
{
    EnemyCourse course;
    course.Begin();
    std::vector<int> got;
    course.Run()
        .Events.CountUpDownTreHunItemEvent
        .Subscribe([&](const auto& all) { got = {all.SmallCount, all.MediumCount, all.LargeCount}; })
        .AddTo(course);
    for (const auto& expected : std::vector<std::vector<int>>{{3, 0, 0}, {0, 2, 0}, {0, 0, 1}}) {
        const auto enemy = course.Put("EMY7010001", 20);
        auto& drops = const_cast<Models::Enemy&>(*enemy->Emy()).DropItems;
        const auto all = drops;
        drops = {all.at(std::ranges::find_if(expected, std::identity()) - expected.begin())};
        enemy->ForceDamage(1000);
        EXPECT_EQ(got, expected);
        drops = all;
    }
}

TEST(Enemy, IsGivenUpFarBehindThePartyWithoutADefeat)
{
    EnemyCourse course;
    course.Begin();
    const auto enemy = course.Put("EMY7001001", 10);
    course.Run().Events.DefeatEnemyEvent.Subscribe([&](const EnemyController*) { ADD_FAILURE(); }).AddTo(course);
    course.Pass(3s);
    EXPECT_TRUE(enemy);
    course.Pass(2s);
    EXPECT_FALSE(enemy);
}

// Who falls in the middle of his skill must not fell the boss with the rest of it, and who has won can't lose any more.
TEST(Enemy, AndPartyAreSafeFromEachOtherOnceTheRunIsDecided)
{
    for (const bool isLost : {true, false}) {
        EnemyCourse course;
        course.Begin();
        auto& run = course.Run();
        const auto boss = course.Put("EMY7001001", 60, 1, true);
        const auto party = run.MyPlayer();
        const int life = boss->HP();
        if (isLost) {
            party->Hits().SyncDamage({.Infos = {{.Damage = run.Hp.Value()}}});  // to the last point
            boss->ForceDamage(life);
            course.Pass(0.2s);
            EXPECT_TRUE(run.IsGameOver());
            EXPECT_FALSE(boss->IsDead());
            EXPECT_EQ(boss->HP(), life);
            continue;
        }
        run.Stop();
        party->Hits().SyncDamage({.Infos = {{.Damage = run.MaxHp.Value() + 1}}});
        EXPECT_EQ(run.Hp.Value(), run.MaxHp.Value());
    }
}

TEST(Enemy, AThornCloudFallsOnWhoRunsOn)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(1s);
    auto& run = course.Run();
    run.PlayerControlForbid(RunHolder::Gimmick, true);  // nobody strikes him before
    course.Put("EMY7002001", 40, run.MyPlayer()->CurrentLaneIndex());
    course.Pass(5s);
    EXPECT_LT(run.Hp.Value(), run.MaxHp.Value());
}
