#include <gtest/gtest.h>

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
    course.Run().Events.DefeatEnemyEvent.Subscribe([&](const EnemyController*) { ++defeated; }).AddTo(course);
    enemy->ForceDamage(200);
    enemy->ForceDamage(200);
    EXPECT_EQ(defeated, 1);
    EXPECT_TRUE(enemy->IsDead());
    const auto living = EnemyManager::Instance().EnemyList();
    EXPECT_EQ(std::ranges::find(living, enemy), living.end());
    course.Pass(4s);
    EXPECT_FALSE(enemy);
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
