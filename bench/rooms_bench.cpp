#include <benchmark/benchmark.h>

#include "tests/rooms/room_stage.h"

using namespace engine::net;

namespace {

// So many rooms of four in one process, the service and all members ticked as often as frames are drawn.
struct FullHouse : RoomStage {
    explicit FullHouse(int rooms)
    {
        for (int i = 0; i < rooms * 4; ++i) Join("P" + std::to_string(i));
        Pass(0.2);
        for (int i = 0; i < rooms; ++i) members[i * 4]->client.Create({.Name = std::to_string(i)});
        Pass(0.2);
        for (int i = 0; i < rooms * 4; ++i) members[i]->client.Join(std::to_string(i / 4));
        Pass(0.2);
        for (auto& member : members) member->client.Remove(*member);  // it would write everything down
    }
};

}

// One event from one member to three others: sent, sorted by the hub, received and reported.
static void RoomEvent(benchmark::State& state)
{
    FullHouse house(1);
    const Value content = List{"ENM1", 12, 3.5f, 1};
    for (auto _ : state) {
        house.members[1]->client.Raise(15, content, Receivers::Others);
        house.Pass(RoomStage::frame * 2);
    }
}
BENCHMARK(RoomEvent)->Unit(benchmark::kMicrosecond);

// A frame of twenty rooms, where every member says something ten times a second.
static void TwentyRoomsFrame(benchmark::State& state)
{
    FullHouse house(20);
    const Value content = List{"ENM1", 12, 3.5f, 1};
    int frame = 0;
    for (auto _ : state) {
        for (std::size_t i = ++frame % 6; i < house.members.size(); i += 6) {
            house.members[i]->client.Raise(15, content, Receivers::Others);
        }
        house.Pass(RoomStage::frame);
    }
}
BENCHMARK(TwentyRoomsFrame)->Unit(benchmark::kMicrosecond);
