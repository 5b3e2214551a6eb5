/*
 * Puts enemies before a party and checks what they do and what is done to them: walking, being
 * thrown, struck or felled, dropping items, and leaving without a defeat. Each test begins a fresh
 * course, in some cases stops the stage so that distances stay fixed, acts through damage calls or
 * run events, lets time pass and then looks at life, place or the events it subscribed to. An
 * enemy's Ref turns false once it is gone, so where that can happen it is asked before further
 * use.
 */
#include <gtest/gtest.h>

#include "engine/scenery/world_figure.h"
#include "game/combat/damage_event.h"
#include "game/enemies/interval_hit_manager.h"
#include "game/player/character.h"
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
    // It started with 130. From the blow until it has landed it counts as untouchable, which the
    // next checks follow.
    EXPECT_EQ(enemy->HP(), 100);
    EXPECT_TRUE(enemy->IsUntouchable());
    course.Pass(0.2s);
    EXPECT_GT(enemy->Place().WorldPosition().y, 0.3);
    course.Pass(1s);
    EXPECT_FALSE(enemy->IsUntouchable());
    // One unit walked and six thrown back; the tolerance covers the steps it takes after landing.
    EXPECT_NEAR(at(), start - 1 + 6, 1);
    const float thrown = at();
    // A blow of no damage throws it as well; the second, in mid-air, must add nothing to the six.
    enemy->ForceDamage(0);
    course.Pass(0.2s);
    enemy->ForceDamage(0);  // in the air
    course.Pass(1s);
    EXPECT_FALSE(enemy->IsUntouchable());
    EXPECT_NEAR(at(), thrown + 6, 1) << "the next time as far as the first";

    int defeated = 0;
    const QuestMission::QuestMissionManager missions(course.Run());
    course.Run().Events.DefeatEnemyEvent.Subscribe([&](const EnemyController*) { ++defeated; }).AddTo(course);
    enemy->ForceDamage(200);
    // The second blow meets an enemy that is already dead and must not count again.
    enemy->ForceDamage(200);
    EXPECT_EQ(defeated, 1);
    course.Put("EMY7001001", 60, 1, true)->ForceDamage(200);
    EXPECT_EQ(defeated, 2);
    EXPECT_EQ(missions.DefeatEnemy, 1) << "a boss counts by himself";
    EXPECT_TRUE(enemy->IsDead());
    // The end of a rush switches bodies on again, which must pass over this one: it is dead but
    // stays for a while.
    course.Run().Events.EndRushAttack.OnNext();
    EXPECT_FALSE(enemy->Get<engine::Collider>()->IsEnabled()) << "nobody strikes the dead";
    const auto living = EnemyManager::Instance().EnemyList();
    EXPECT_EQ(std::ranges::find(living, enemy), living.end());
    course.Pass(4s);
    EXPECT_FALSE(enemy);
}

TEST(Enemy, IsThrownAboutForTheEyeAloneWhenAHeroStrikesIt)
{
    // A blow of 1 leaves it alive, 500 fells it. In both cases the figure is away from the hero
    // within 0.1 seconds; the living one is back near its real place after 0.9, the felled one is
    // gone after 2.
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
        if (enemy) EXPECT_LT(Distance(figure->ShownAt(), ShownPlace(enemy->Self())), 0.6f) << "it only leans away";
    }
}

TEST(Enemy, IsStruckAgainAndAgainButNotWithEachStep)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(1s);
    course.Run().StopStage();
    // Changed before Put, which hands this row to the enemy, so that it outlives two seconds of
    // blows.
    const_cast<Models::Enemy&>(*MasterLoader::GetMaster<Models::Enemy>(std::string("EMY7001001"))).HP = 1'000'000;
    const auto enemy = course.Put("EMY7001001", 2, course.Run().MyPlayer()->CurrentLaneIndex(), true);
    int hits = 0;
    enemy->Get<IntervalHitManager>()->HitAsObservable().Subscribe([&](const auto&) { ++hits; }).AddTo(course);
    for (int i = 0; i < 20; ++i) {
        // Holds it within reach, whatever its own steps or the blows would do to its place.
        enemy->LaneMovement()->ForceMove(course.Run().BasePosition() + 2);
        course.Pass(0.1s);
    }
    EXPECT_GT(hits, 1);
    EXPECT_LT(hits, 20);
}

// A boss's shields stand still: who swung short of them would go on for ever.
TEST(Enemy, IsHitWhereverAHeroStrikesAtIt)
{
    for (const char* hero : {"CHR1008001", "CHR1073002", "CHR2069001", "CHR3043005"}) {  // one for each weapon
        SCOPED_TRACE(hero);
        EnemyCourse course;
        course.Begin({hero});
        course.Pass(1s);
        course.Run().StopStage();
        const_cast<Models::Enemy&>(*MasterLoader::GetMaster<Models::Enemy>(std::string("EMY7001001"))).HP = 1'000'000;
        const auto party = course.Run().MyPlayer();
        const auto enemy = course.Put("EMY7001001", 2, party->CurrentLaneIndex(), true);
        int hits = 0, reached = 0;
        enemy->Get<IntervalHitManager>()->HitAsObservable().Subscribe([&](const auto&) { ++hits; }).AddTo(course);
        for (float ahead = 2; ahead < 7; ahead += 0.1f) {
            hits = 0;
            bool isReached = true;
            // A distance counts as reached only if it is within range in all 36 frames; at the
            // edge, where that comes and goes, no hit is asked for.
            for (int i = 0; i < 36; ++i) {
                enemy->LaneMovement()->ForceMove(course.Run().BasePosition() + ahead);
                course.Frame();
                isReached &= party->CurrentCharacter().IsInAttackableRange(AttackRangeType::Front);
            }
            reached += isReached;
            if (isReached) EXPECT_GT(hits, 0) << ahead;
        }
        // Without this the test would pass for a hero who reaches nothing at all.
        EXPECT_GT(reached, 3);
    }
}

// What strikes one lane falls on the party's own, if anybody stands there.
TEST(Enemy, OnTheNearestLaneIsMetByASkillForOneLane)
{
    for (const char* hero : {"CHR1008001", "CHR2069001"}) {  // one calls it down, the other shoots
        SCOPED_TRACE(hero);
        // The party stands on lane 0. An enemy there is struck first; otherwise the nearest one,
        // so of 2 and 3 it is 2, and the other stays whole.
        for (const auto& [lanes, struck] :
             {std::pair(std::vector{0, 2}, 0), std::pair(std::vector{2, 3}, 2), std::pair(std::vector{1, 3}, 1)}) {
            EnemyCourse course;
            course.Begin({hero});
            course.Pass(1s);
            course.Run().StopStage();
            auto& party = *course.Run().MyPlayer();
            while (party.CurrentLaneIndex() > 0) {
                course.Run().Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Left);
                course.Pass(0.6s);
            }
            // The stage's own enemies could otherwise draw the skill to themselves.
            for (const auto& other : EnemyManager::Instance().EnemyList()) other->ForceDamage(1'000'000);
            std::vector<engine::Ref<EnemyController>> enemies;
            for (const int lane : lanes) enemies.push_back(course.Put("EMY7001001", 12, lane));
            party.CurrentCharacter().ActivateSkill();
            course.Pass(1.2s);
            for (std::size_t i = 0; i < lanes.size(); ++i) {
                // An enemy that is already gone has been struck too, and can't be asked for its
                // life.
                const bool isStruck = !enemies[i] || enemies[i]->HP() < enemies[i]->GetMaxHP();
                EXPECT_EQ(isStruck, lanes[i] == struck) << lanes[i];
            }
        }
    }
}

// It takes a moment to come, in which the party has run on.
TEST(Enemy, RightBeforeThePartyIsStruckByItsSkill)
{
    for (const float ahead : {1.5f, 3.0f, 5.0f}) {
        EnemyCourse course;
        course.Begin({"CHR3043005"});
        course.Pass(1s);
        auto& party = *course.Run().MyPlayer();
        const auto enemy = course.Put("EMY7001001", ahead, party.CurrentLaneIndex());
        int struck = 0;
        party.CurrentCharacter().AdjustActionSkillCoolTime(-1);
        course.Run().Events.ActivateSkillEvent.OnNext();
        for (int i = 0; i < 120 && enemy; ++i) {
            course.Frame();
            struck += enemy && enemy->HP() < enemy->GetMaxHP();
        }
        EXPECT_TRUE(!enemy || struck > 0) << ahead;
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
    // The first count that isn't 0 also picks the drop: {0, 2, 0} takes entry 1 of the list. It is
    // expected without the 3 of the round before, so the event tells of one drop and not of a sum.
    for (const auto& expected : std::vector<std::vector<int>>{{3, 0, 0}, {0, 2, 0}, {0, 0, 1}}) {
        const auto enemy = course.Put("EMY7010001", 20);
        auto& drops = const_cast<Models::Enemy&>(*enemy->Emy()).DropItems;
        const auto all = drops;
        drops = {all.at(std::ranges::find_if(expected, std::identity()) - expected.begin())};
        enemy->ForceDamage(1000);
        EXPECT_EQ(got, expected);
        // Puts the whole list back for the next round, which picks another entry from it.
        drops = all;
    }
}

TEST(Enemy, DropsAsMuchAsItsRowSays)
{
    EnemyCourse course;
    course.Begin();
    int coins = 0, red = 0;
    course.Run().Events.CountUpDownCoinEvent.Subscribe([&](int count) { coins += count; }).AddTo(course);
    course.Run().Events.CountUpDownRedCoinEvent.Subscribe([&](int count) { red += count; }).AddTo(course);
    const struct {
        std::optional<ItemType> type;
        int value, coins, red;  // by then
    } cases[] = {{ItemType::NormalCoin, 7, 7, 0}, {ItemType::RedCoin, 2, 7, 2}, {{}, 5, 7, 2}};
    // The sums run on from case to case: 7 coins, then 7 and 2 red, and the same again after the
    // last case, whose empty type stands for a drop without an item.
    for (const auto& one : cases) {
        const auto enemy = course.Put("EMY7001001", 20);
        auto& drops = const_cast<Models::Enemy&>(*enemy->Emy()).DropItems;
        const auto all = drops;
        const auto drop = std::ranges::find_if(
            all, [&](const auto& each) { return each.ItemData ? each.ItemData->Type == one.type : !one.type; });
        ASSERT_NE(drop, all.end());
        // drop points into the copy, so it stays good while the list itself is replaced.
        drops = {{drop->ItemData, one.value, 1}, {all.at(0).ItemData, 100, 0}};  // the other one never
        enemy->ForceDamage(1000);
        drops = all;
        EXPECT_EQ(coins, one.coins);
        EXPECT_EQ(red, one.red);
    }
}

TEST(Enemy, SuffersFromItsStates)
{
    EnemyCourse course;
    course.Begin();
    const auto enemy = course.Put("EMY7001001", 60);
    const auto& status = *enemy->GetStatuses().front();
    StateSerializeObject bad{.Time = 10, .Interval = 1, .Value = 7, .StateType = StateType::BadStatus, .ParamType = 1};
    const int life = enemy->HP();
    enemy->AddState(status, bad);
    enemy->AddState(status, bad);  // it has that already
    enemy->AdjustStateTime(status, {StateType::BadStatus, 1, -0.5f});
    // Hits of 7 at intervals of one second: three in 3.1 seconds make 21, and the second AddState
    // must not make it 42.
    course.Pass(3.1s);
    EXPECT_EQ(enemy->HP(), life - 3 * 7);
    // With 10 seconds less 0.5 it would still last, so it is the removal that ends it.
    enemy->RemoveState(status, RemoveStateInfo::OfBadStatus(BadStatusType::Poison));
    course.Pass(1s);
    EXPECT_EQ(enemy->HP(), life - 3 * 7);

    int defeated = 0;
    course.Run().Events.DefeatEnemyEvent.Subscribe([&](const EnemyController*) { ++defeated; }).AddTo(course);
    bad.ParamType = static_cast<std::int16_t>(BadStatusType::Destroy);
    enemy->AddState(status, bad);
    EXPECT_TRUE(enemy->IsDead());
    EXPECT_EQ(defeated, 1);
}

TEST(Enemy, LeavesTheStageToTheBossWithoutADefeat)
{
    EnemyCourse course;
    course.Begin();
    const auto enemy = course.Put("EMY7001001", 60), boss = course.Put("EMY7001001", 60, 1, true);
    auto& events = course.Run().Events;
    events.DefeatEnemyEvent.Subscribe([&](const EnemyController*) { ADD_FAILURE(); }).AddTo(course);
    const auto body = boss->Get<engine::Collider>();
    events.StartRushAttack.OnNext({});
    EXPECT_FALSE(body->IsEnabled()) << "the rush has blows of its own";
    events.EndRushAttack.OnNext();
    EXPECT_TRUE(body->IsEnabled());
    // This takes the ordinary enemy away and leaves the boss, and the handler above must stay
    // silent.
    events.OpenDoreEvent.OnNext({});
    course.Pass(0.1s);
    EXPECT_FALSE(enemy);
    EXPECT_TRUE(boss);
}

TEST(Enemy, WarnsOnceThePartyIsNearAndThenComes)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    // With the party standing still, only the enemies' own steps change these places. 16 is near
    // enough to start one, 60 is not.
    const auto near = course.Put("EMY7004001", 16), far = course.Put("EMY7004001", 60);
    const float start = near->LaneMovement()->Position(), rest = far->LaneMovement()->Position();
    course.Pass(0.5s);
    EXPECT_NEAR(near->LaneMovement()->Position(), start, 0.01f);
    course.Pass(1s);
    EXPECT_LT(near->LaneMovement()->Position(), start - 1);
    EXPECT_NEAR(far->LaneMovement()->Position(), rest, 0.01f);
}

TEST(Enemy, UnderAShieldFeelsEachHitAsOneUntilItHasLostIt)
{
    EnemyCourse course;
    course.Begin();
    const auto enemy = course.Put("EMY7008001", 60);
    const int life = enemy->HP();
    enemy->SyncDamage({.Infos = {{.Damage = 50}, {.Damage = 40}}});
    // Two hits in one call take one point each, whatever they carry; two seconds later the same
    // call takes 50 and 40 in full.
    EXPECT_EQ(enemy->HP(), life - 2);
    course.Pass(2s);
    enemy->SyncDamage({.Infos = {{.Damage = 50}, {.Damage = 40}}});
    EXPECT_EQ(enemy->HP(), life - 2 - 90);
}

// By many blows or by a party that is near; that is no defeat.
TEST(Enemy, ThatSmouldersBursts)
{
    EnemyCourse course;
    course.Begin();
    course.Run().StopStage();
    course.Run().Events.DefeatEnemyEvent.Subscribe([&](const EnemyController*) { ADD_FAILURE(); }).AddTo(course);
    // near is not struck by the test and goes because the party is only 5 away; far shows that one
    // blow isn't enough.
    const auto near = course.Put("EMY7006001", 5, 3), far = course.Put("EMY7006001", 60);
    far->ForceDamage(1);
    course.Pass(3s);
    EXPECT_FALSE(near);
    ASSERT_TRUE(far);
    // With the one before, ten blows in all. The burst comes only later, between 0.3 and 3.3
    // seconds after them.
    for (int i = 0; i < 9; ++i) far->ForceDamage(1);
    course.Pass(0.3s);
    EXPECT_TRUE(far) << "there is time to get away";
    course.Pass(3s);
    EXPECT_FALSE(far);
}

TEST(Enemy, IsGivenUpFarBehindThePartyWithoutADefeat)
{
    EnemyCourse course;
    course.Begin();
    const auto enemy = course.Put("EMY7001001", 10);
    course.Run().Events.DefeatEnemyEvent.Subscribe([&](const EnemyController*) { ADD_FAILURE(); }).AddTo(course);
    // The party runs past it: after three seconds it is still kept, after five it is not.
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
            // The party falls first, then the boss gets a blow of his whole life, which must take
            // nothing.
            party->Hits().SyncDamage({.Infos = {{.Damage = run.Hp.Value()}}});  // to the last point
            boss->ForceDamage(life);
            course.Pass(0.2s);
            EXPECT_TRUE(run.IsGameOver());
            EXPECT_FALSE(boss->IsDead());
            EXPECT_EQ(boss->HP(), life);
            continue;
        }
        run.Stop();
        // More than the party's whole life, so it would show if it got through after Stop.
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
    // On the party's own lane, so that running on is enough to meet it.
    course.Put("EMY7002001", 40, run.MyPlayer()->CurrentLaneIndex());
    course.Pass(5s);
    EXPECT_LT(run.Hp.Value(), run.MaxHp.Value());
}
