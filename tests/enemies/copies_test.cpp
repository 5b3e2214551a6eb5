#include <gtest/gtest.h>

#include "tests/enemies/course.h"
#include "tests/rooms/room_stage.h"

using namespace Orvane;

namespace {

// Two members of one room on the same course. The first is the host.
class Team {
public:
    Team()
    {
        auto& host = rooms.Join("P1").client;
        rooms.Pass(0.2);
        host.Create({.Name = "Run"});
        rooms.Pass(0.2);
        auto& guest = rooms.Join("P2").client;
        rooms.Pass(0.2);
        guest.Join("Run");
        rooms.Pass(0.2);
        for (auto* client : {&host, &guest}) courses.push_back(std::make_unique<EnemyCourse>(client));

        Pass(1);
        Each([](EnemyCourse&) { RunMember::Spawn(); });
        Pass(0.5);
        Each([](EnemyCourse& course) { course.member->SetUp(); });
        Pass(0.5);
        Each([](EnemyCourse&) { RunMember::Start(); });
    }
    ~Team()
    {
        Each([](EnemyCourse& course) { course.member.reset(); });
        while (!courses.empty()) courses.pop_back();
    }

    void Pass(double seconds)
    {
        for (double left = seconds; left > 0; left -= RoomStage::frame) {
            rooms.service.Tick(RoomStage::frame);
            for (std::size_t i = 0; i < courses.size(); ++i) {
                const engine::Engine::Turn turn(courses[i]->Engine());  // what it hears happens in its own world
                rooms.members[i]->client.Tick(RoomStage::frame);
                courses[i]->Frame();
            }
        }
    }
    template<class F> void Each(F act)
    {
        for (const auto& course : courses) {
            const engine::Engine::Turn turn(course->Engine());
            act(*course);
        }
    }
    // The same enemy on each device.
    std::vector<EnemyController*> Find(std::int32_t id)
    {
        std::vector<EnemyController*> copies;
        Each([&](EnemyCourse& course) {
            const auto* view = course.Run().Netplay().Find(id);
            copies.push_back(view ? view->Get<EnemyController>().Get() : nullptr);
        });
        return copies;
    }

    RoomStage rooms;
    std::vector<std::unique_ptr<EnemyCourse>> courses;
};

}

TEST(EnemyCopies, StandWhereTheirOwnerSaysAndDieOnce)
{
    Team team;
    std::vector<std::int32_t> ids;
    int defeats = 0;
    team.Each([&](EnemyCourse& course) {
        course.Run().Events.DefeatEnemyEvent.Subscribe([&](const EnemyController*) { ++defeats; }).AddTo(course);
    });
    float farthest = 0;
    for (int i = 0; i < 40; ++i) {
        team.Pass(0.25);
        ids.clear();
        team.Each([&](EnemyCourse&) {
            for (const auto& enemy : EnemyManager::Instance().EnemyList()) ids.push_back(enemy->View().ID());
        });
        for (const auto id : ids) {
            const auto copies = team.Find(id);
            if (!copies[0] || !copies[1] || !copies[1]->IsInitialized().Value()) continue;
            farthest = std::max(farthest, std::abs(copies[0]->LaneMovement()->Position() -
                                                   copies[1]->LaneMovement()->Position()));
        }
    }
    ASSERT_FALSE(ids.empty());
    EXPECT_LT(farthest, 0.1f);

    // A blow of the guest, and one of each that empties its life at the same moment.
    const auto last = team.Find(ids.back());
    const int life = last[0]->HP();
    EXPECT_EQ(life, static_cast<int>(1.5f * 130));
    const engine::Ref<EnemyController> copies[] = {last[0], last[1]};
    const auto strike = [&](std::size_t who, int damage) {
        const engine::Engine::Turn turn(team.courses[who]->Engine());
        copies[who]->ForceDamage(damage);
    };
    strike(1, 50);
    team.Pass(0.3);
    EXPECT_EQ(copies[0]->HP(), life - 50);
    EXPECT_EQ(copies[1]->HP(), life - 50);
    strike(0, 500);
    strike(1, 500);
    team.Pass(0.3);
    EXPECT_EQ(defeats, 2);  // once on each device
    team.Pass(4);
    EXPECT_FALSE(copies[0]);
    EXPECT_FALSE(copies[1]);
}
