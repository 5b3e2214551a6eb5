/*
 * Builds a room of several players in one process, each with an EnemyCourse and an engine of its
 * own. The constructor joins the members one after another, then makes the courses and takes all
 * of them through Spawn, SetUp and Start together, with time in between for messages to arrive.
 * Pass moves the service and the members on in steps of one frame.
 */
#pragma once

#include "tests/enemies/course.h"
#include "tests/rooms/room_stage.h"

// Members of one room on the same course. The first is the host.
class Team {
public:
    explicit Team(int count = 2)
    {
        for (int i = 0; i < count; ++i) {
            auto& client = rooms.Join("P" + std::to_string(i + 1)).client;
            rooms.Pass(0.2);
            if (i == 0) {
                client.Create({.Name = "Run", .MostMembers = 4});
            } else {
                client.Join("Run");
            }
            rooms.Pass(0.2);
        }
        // Courses follow the order of rooms.members, and Pass relies on it by using one index for
        // both.
        for (auto& member : rooms.members) courses.push_back(std::make_unique<EnemyCourse>(&member->client));

        Pass(1);
        Each([](EnemyCourse&) { RunMember::Spawn(); });
        Pass(0.5);
        Each([](EnemyCourse& course) { course.member->SetUp(); });
        Pass(0.5);
        Each([](EnemyCourse&) { RunMember::Start(); });
    }
    ~Team()
    {
        // Every member is dropped in its own engine's turn while all courses still exist. Only
        // then do the courses go, the last one first.
        Each([](EnemyCourse& course) { course.member.reset(); });
        while (!courses.empty()) courses.pop_back();
    }

    void Pass(double seconds) { Pass(seconds, courses.size()); }
    void PassAlone(double seconds) { Pass(seconds, 1); }  // for the host: the guests' devices stand still
    template<class F> void Each(F act)
    {
        for (const auto& course : courses) {
            const engine::Engine::Turn turn(course->Engine());
            act(*course);
        }
    }

    RoomStage rooms;
    std::vector<std::unique_ptr<EnemyCourse>> courses;

private:
    void Pass(double seconds, std::size_t count)
    {
        // Time is rounded up to whole frames. The service ticks first, so what it hands out can be
        // heard by the clients in the same frame.
        for (double left = seconds; left > 0; left -= RoomStage::frame) {
            rooms.service.Tick(RoomStage::frame);
            for (std::size_t i = 0; i < count; ++i) {
                const engine::Engine::Turn turn(courses[i]->Engine());  // what it hears happens in its own world
                rooms.members[i]->client.Tick(RoomStage::frame);
                courses[i]->Frame();
            }
        }
    }
};
