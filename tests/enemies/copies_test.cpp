/*
 * Runs the same course on two devices and checks that both copies of an enemy agree. First it lets
 * the parties run for ten seconds and measures how far the copies stand apart, among enemies too
 * far ahead to be struck. Then it takes one enemy of the last round, damages its copies from
 * either side, and counts what the devices report: defeats, drops and red coins.
 */
#include <gtest/gtest.h>

#include "tests/enemies/team.h"

using namespace Orvane;

namespace {

// The same enemy on each device.
std::vector<EnemyController*> Find(Team& team, std::int32_t id)
{
    std::vector<EnemyController*> copies;
    team.Each([&](EnemyCourse& course) {
        const auto* view = course.Run().Netplay().Find(id);
        // A device without this enemy leaves a null in its place, so the index still tells the
        // device.
        copies.push_back(view ? view->Get<EnemyController>().Get() : nullptr);
    });
    return copies;
}

}

TEST(EnemyCopies, StandWhereTheirOwnerSaysAndDieOnce)
{
    Team team;
    std::vector<std::int32_t> ids;
    float farthest = 0;
    for (int i = 0; i < 40; ++i) {
        team.Pass(0.25);
        ids.clear();
        team.Each([&](EnemyCourse& course) {
            constexpr float reach = 15;  // of the parties' blows, which throw each copy by itself
            for (const auto& enemy : EnemyManager::Instance().EnemyList()) {
                if (enemy->LaneMovement()->Position() > course.Run().BasePosition() + reach) {
                    ids.push_back(enemy->View().ID());
                }
            }
        });
        for (const auto id : ids) {
            const auto copies = Find(team, id);
            if (!copies[0] || !copies[1] || !copies[1]->IsInitialized().Value()) continue;
            const float off = copies[0]->LaneMovement()->Position() - copies[1]->LaneMovement()->Position();
            farthest = std::max(farthest, std::abs(off));
        }
    }
    ASSERT_FALSE(ids.empty());
    EXPECT_LT(farthest, 0.1f);

    // A blow of the guest, and one of each that empties its life at the same moment.
    const auto last = Find(team, ids.back());
    int defeats = 0, drops = 0, redCoins = 0;
    for (const auto* copy : last) {
        // at(1) throws on a list already cut to one entry, so this counts on each copy having a
        // list of its own.
        auto& items = const_cast<Models::Enemy&>(*copy->Emy()).DropItems;
        items = {items.at(1)};  // a red coin, for sure
    }
    team.Each([&](EnemyCourse& course) {
        course.Run().Tallies.OnMyDrop.Subscribe([&](const RunTallies::Drop&) { ++drops; }).AddTo(course);
        course.Run().Events.CountUpDownRedCoinEvent.Subscribe([&](int) { ++redCoins; }).AddTo(course);
        course.Run()
            .Events.DefeatEnemyEvent
            .Subscribe([&, id = ids.back()](const EnemyController* enemy) { defeats += enemy->View().ID() == id; })
            .AddTo(course);
    });
    const int life = last[0]->HP();
    EXPECT_EQ(life, static_cast<int>(1.5f * 130));
    // Unlike the plain pointers in last, these can tell at the end that the enemy is gone.
    const engine::Ref<EnemyController> copies[] = {last[0], last[1]};
    const auto strike = [&](std::size_t who, int damage) {
        const engine::Engine::Turn turn(team.courses[who]->Engine());
        copies[who]->ForceDamage(damage);
    };
    strike(1, 50);
    team.Pass(0.3);
    EXPECT_EQ(copies[0]->HP(), life - 50);
    EXPECT_EQ(copies[1]->HP(), life - 50);
    // No time passes between the two blows, so each device fells its own copy, with 145 of 195
    // left, before it hears of the other's.
    strike(0, 500);
    strike(1, 500);
    team.Pass(0.3);
    EXPECT_EQ(defeats, 2);  // once on each device
    EXPECT_EQ(drops, 1);    // for one of them,
    EXPECT_EQ(redCoins, 2);  // but all count it
    team.Pass(4);
    EXPECT_FALSE(copies[0]);
    EXPECT_FALSE(copies[1]);
}
