#include <benchmark/benchmark.h>

#include "engine/app/engine.h"
#include "engine/net/netplay.h"
#include "tests/rooms/room_stage.h"

using namespace engine;
using namespace engine::net;

namespace sample {

struct Blow {
    std::int16_t Attacker = 0;
    std::int32_t Damage = 0;
    bool IsCritical = false;
    Vector3 Place;
};

// Says as much as an enemy, or as a party if it runs.
class Walker : public NetplayBehaviour {
public:
    bool runs = false;
    float distance = 0;
    std::int16_t lane = 0;
    Vector3 place, velocity;

    void OnNetplayInstantiate(const Sender&) override { runs = !View().Data().empty(); }
    void OnNetplayStream(NetplayStream& stream) override
    {
        stream.Exchange(distance);
        if (runs) stream.Exchange(lane, place, velocity);
    }
    void Hit(const std::vector<Blow>& blows) { Call<&Walker::Take>(To::All, blows); }
    void Take(const std::vector<Blow>& blows) { benchmark::DoNotOptimize(blows.size()); }
};

FIELDS(Blow, Attacker, Damage, IsCritical, Place)
FIELDS(Walker)
CALLS(Anybody, Walker, Take)

struct WalkerPool : NetplayPool {
    Entity* Instantiate(const std::string& address) override
    {
        auto& entity = World::Current().NewEntity(address);
        entity.SetActive(false);
        entity.Add<Walker>();
        return &entity;
    }
};

// A run of four: each has its party and its pace maker, the host 28 enemies besides.
struct SharedRun : RoomStage {
    struct Scales : RoomReports {  // what arrives, by its sender
        std::map<std::int32_t, double> bytes;
        void OnShared(std::int32_t sender, ByteView message) override { bytes[sender] += message.size(); }
    };

    SharedRun()
    {
        for (int i = 0; i < 4; ++i) Join("P" + std::to_string(i));
        RoomStage::Pass(0.2);
        members[0]->client.Create({.Name = "Run"});
        for (int i = 1; i < 4; ++i) {
            RoomStage::Pass(0.2);
            members[i]->client.Join("Run");
        }
        RoomStage::Pass(0.2);
        members[3]->client.Add(scales);
        for (const auto& member : members) {
            shares.push_back(std::make_unique<Netplay>(pool, &member->client));
            for (int i = 0; i < 2; ++i) shares.back()->Instantiate("Party", {}, {}, {1});
        }
        for (int i = 0; i < 28; ++i) enemy = shares[0]->Instantiate("Enemy", {}).Get<Walker>();
        Pass(0.5);
        scales.bytes.clear();
    }

    void Pass(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += frame) {
            RoomStage::Pass(frame);
            for (const auto& share : shares) share->Tick(frame);
        }
    }

    Engine engine{{}};
    WalkerPool pool;
    Scales scales;
    std::vector<std::unique_ptr<Netplay>> shares;
    Ref<Walker> enemy;
};

}

// A frame of the service and all four members, with what they sent in a second.
static void SharedObjectsFrame(benchmark::State& state)
{
    sample::SharedRun run;
    double seconds = 0;
    for (auto _ : state) {
        run.Pass(RoomStage::frame);
        seconds += RoomStage::frame;
    }
    state.counters["host kB/s"] = run.scales.bytes[1] / seconds / 1000;
    state.counters["member kB/s"] = run.scales.bytes[2] / seconds / 1000;
}
BENCHMARK(SharedObjectsFrame)->Unit(benchmark::kMicrosecond);

// A call with two records, from one member to three others.
static void SharedCall(benchmark::State& state)
{
    sample::SharedRun run;
    const std::vector<sample::Blow> blows(2);
    const auto say = [&](int calls) {
        for (int i = 0; i < calls; ++i) run.enemy->Hit(blows);
        run.service.Tick(RoomStage::frame);
        for (const auto& member : run.members) member->client.Tick(RoomStage::frame);
    };
    for (auto _ : state) say(100);
    state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK(SharedCall)->Unit(benchmark::kMicrosecond);
