/*
 * Runs the ordinary enemies of the master tables side by side and checks when they attack and that
 * they never fall idle. OrdinaryEnemies picks the IDs, and an Actor puts one enemy on the course
 * and counts its attacks from the animation track. Both tests stop the stage first, so that the
 * party's base position stays put while the enemies act.
 */
#include <gtest/gtest.h>

#include "game/data/master_tables.h"
#include "game/data/tables/enemy_tables.h"
#include "game/motions/skeleton_animation_controller.h"
#include "tests/enemies/course.h"

using namespace Orvane;

namespace {

constexpr float ahead = 8;

// One of the tables' ordinary enemies before a party that stands still. Its blows are counted, or its steps.
struct Actor {
    // The subscription captures this, so an Actor must not move in memory. The tests therefore
    // hold each one by unique_ptr, and the vector may grow freely.
    Actor(EnemyCourse& course, const std::string& id, int lane) : enemy(course.Put(id, ahead, lane)), id(id)
    {
        enemy->Self()
            .Get<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([this](const engine::MotionTrack::Entry& entry) { blows += entry && entry->name == "attack"; })
            .AddTo(course);
    }
    float At() const { return enemy->LaneMovement()->Position(); }

    engine::Ref<EnemyController> enemy;
    std::string id;
    int blows = 0;
    float way = 0;
};

std::vector<std::string> OrdinaryEnemies()
{
    std::vector<std::string> ids;
    for (const auto& enemy : engine::Own<MasterTables>().Get<Models::EnemyCatalogue>().Enemies) {
        // Both conditions must hold: an enemy tied to a boss is left out, and so is one that gives
        // no score.
        if (enemy.BossEnemyID == "None" && enemy.Score > 0) ids.push_back(enemy.ID);
    }
    return ids;
}

}

TEST(EnemyKinds, StrikeNobodyWhoIsFarAwayOrHasPassedThem)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(5s);
    course.Run().StopStage();
    std::vector<std::unique_ptr<Actor>> actors;
    const auto put = [&](const std::string& id, float from) {
        actors.push_back(std::make_unique<Actor>(course, id, 1));
        // Put has set the enemy 8 ahead, and this moves it to its real distance from the base: 70
        // ahead, or 20 behind for those that have been passed.
        actors.back()->enemy->LaneMovement()->ForceMove(course.Run().BasePosition() + from);
    };
    for (const auto& id : OrdinaryEnemies()) put(id, 70);
    for (const auto* id : {"EMY7003001", "EMY7007001"}) put(id, -20);  // who aim at where somebody runs
    course.Pass(4s);
    for (const auto& actor : actors) EXPECT_EQ(actor->blows, 0) << actor->id;
}

TEST(EnemyKinds, NeverStandStillForGoodWhateverIsDoneToThem)
{
    EnemyCourse course;
    course.Begin();
    course.Pass(5s);
    course.Run().StopStage();
    const int lane = course.Run().MyPlayer()->LaneMovement().LaneIndex();
    std::vector<std::unique_ptr<Actor>> actors;
    for (const auto& id : OrdinaryEnemies()) {
        actors.push_back(std::make_unique<Actor>(course, id, lane));
    }
    // Without this an empty or shrunken list would let the loops below pass without testing much.
    ASSERT_GE(actors.size(), 16u);

    const float base = course.Run().BasePosition();
    for (int round = 0; round < 26; ++round) {
        for (const auto& actor : actors) actor->blows = 0, actor->way = 0;
        for (int second = 0; second < 10; ++second) {
            // Life is filled up every second, so that the blows of so many enemies do not end the
            // run in the middle of the 26 rounds.
            course.Run().Hp.Set(course.Run().MaxHp.Value());
            std::vector<float> before;
            // Positions are taken anew each second, so the ForceMove at the end of a round does
            // not count as way. An enemy that is gone gets a 0 to keep the indices in step.
            for (const auto& actor : actors) before.push_back(actor->enemy ? actor->At() : 0);
            course.Pass(1s);
            for (std::size_t i = 0; i < actors.size(); ++i) {
                if (actors[i]->enemy) actors[i]->way += std::abs(actors[i]->At() - before[i]);
            }
        }
        for (const auto& actor : actors) {
            if (!actor->enemy) continue;
            EXPECT_TRUE(actor->blows > 0 || actor->way > 1) << actor->id << " rests in round " << round;
            // This happens in rounds 1, 4, 7 and so on up to 25, so each throw is followed by a
            // full round in which the enemy has to act again.
            if (round % 3 == 1) actor->enemy->ForceDamage(0);  // thrown away in the middle of something
        }
        course.Pass(1s);
        for (const auto& actor : actors) {
            if (actor->enemy && actor->At() > base + ahead) actor->enemy->LaneMovement()->ForceMove(base + ahead);
        }
    }
}
