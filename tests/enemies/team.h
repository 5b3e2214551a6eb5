#pragma once

#include "tests/enemies/course.h"
#include "tests/rooms/room_stage.h"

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

    RoomStage rooms;
    std::vector<std::unique_ptr<EnemyCourse>> courses;
};
