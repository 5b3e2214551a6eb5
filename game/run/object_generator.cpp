#include "game/run/object_generator.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "framework/core/logging.h"
#include "game/data/models/enemy.h"
#include "game/data/tables/stage_tables.h"
#include "game/enemies/enemy_controller.h"
#include "game/run/in_game_loader.h"
#include "game/run/objects/trap.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(ObjectGenerator)

namespace {

constexpr int RequestsInAFrame = 3;
using ObjectType = InGameObjectType;

// What an enemy is made with, after its kind and id. Distances, not lanes: the block may arrive later on other devices.
net::List EnemyData(const InGameEvents::GenerateEventParam& request)
{
    const auto* lane = request.InitialLane;
    return {ObjectType::Enemy,
            request.ObjectId,
            lane ? lane->AbsoluteDistance() : 0.0f,
            request.LaneFilter,
            lane ? lane->GetIndex(request.LaneFilter) : -1,
            request.LanePosition,
            request.SpawnObjectType};
}

template<class T> const T& Need(const net::List& data, std::size_t place)
{
    const auto* value = place < data.size() ? data[place].As<T>() : nullptr;
    if (!value) throw FormatException("a shared object without its data");
    return *value;
}

template<class M> const typename M::mapped_type& NeedMaster(const M& masters, const std::string& id)
{
    const auto found = masters.find(id);
    if (found == masters.end()) throw KeyNotFoundException(id + " is not of this run");
    return found->second;
}

}

void ObjectGenerator::Initialize(InGameLoader& master) { _master = &master; }

void ObjectGenerator::OnStart()
{
    BrindleBehaviour::OnStart();
    auto& events = RunCoordinator::Instance().Events;
    events.GenerateEvent
        .Subscribe([this](const InGameEvents::GenerateEventParam& request) {
            _requests.push_back(request);
            std::ranges::stable_sort(_requests, {},
                                     [](const auto& one) { return std::pair(one.Type, one.GenerateSortNum()); });
        })
        .AddTo(this);
    events.SpawnGimmickEvent.Subscribe([this](const Ref<net::NetplayView>& arrival) { _arrivals.push_back(arrival); })
        .AddTo(this);
}

void ObjectGenerator::OnUpdate()
{
    if (!_master || !RunCoordinator::Instance().IsInitialized.Value()) return;
    const auto tryTo = [](const auto& work) {
        try {
            work();
        } catch (const Exception& exception) {
            Logging::LogError("コースに物を置けません。({0})", exception.what());
        }
    };
    for (int i = 0; i < RequestsInAFrame && !_requests.empty(); ++i) {
        const auto request = _requests.front();
        _requests.erase(_requests.begin());
        tryTo([&] { CreateObject(request); });
    }
    if (!_arrivals.empty()) {
        const auto arrival = _arrivals.front();
        _arrivals.pop_front();
        if (arrival) tryTo([&] { SetUp(*arrival); });
    }
    const float reached = RunCoordinator::Instance().Stage().ConnectedBlockTotalDistance();
    std::erase_if(_early, [&](const auto& enemy) {
        if (enemy && Need<float>(enemy->Data(), 2) > reached) return false;
        if (enemy) tryTo([&] { SetUpEnemy(*enemy); });
        return true;
    });
}

void ObjectGenerator::CreateObject(const InGameEvents::GenerateEventParam& request)
{
    if (request.Type == ObjectType::Gimmick) {
        const auto address = InGameLoader::GetGimmickAddress(request.ObjectId);
        const auto& original = _master->NetworkObjectPool().GetTemplate(address);
        if (original.Get<RewardGimmick>()) return CreateReward(address, request);
    }
    auto& netplay = RunCoordinator::Instance().Netplay();
    if (!netplay.IsHost()) return;
    const auto make = [&](const std::string& address, net::List data) {
        const auto& original = _master->NetworkObjectPool().GetTemplate(address);
        netplay.Instantiate(address, request.SpawnPoint, original.place.rotation, std::move(data));
    };
    switch (request.Type) {
        case ObjectType::Trap:
            make(InGameLoader::GetTrapAddress(*NeedMaster(_master->Traps(), request.ObjectId)),
                 {ObjectType::Trap, request.ObjectId});
            break;
        case ObjectType::Gimmick:
            make(InGameLoader::GetGimmickAddress(request.ObjectId), {ObjectType::Gimmick, request.ObjectId});
            break;
        case ObjectType::Enemy:
            make(InGameLoader::GetEnemyAddress(*NeedMaster(_master->Enemies(), request.ObjectId)), EnemyData(request));
            break;
        case ObjectType::Boss:
            break;
    }
}

void ObjectGenerator::CreateReward(const std::string& address, const InGameEvents::GenerateEventParam& request)
{
    auto& run = RunCoordinator::Instance();
    auto& reward = *_master->NetworkObjectPool().Instantiate(address);
    reward.SetParent(&run.ObjectRoot());
    reward.place.SetWorldPosition(request.SpawnPoint);
    reward.SetActive(true);
    reward.Get<RewardGimmick>()->RewardInitialize(request.SpawnerID);
    run.Events.InitializedObjectEvent.OnNext(&reward);
}

void ObjectGenerator::SetUp(net::NetplayView& arrival)
{
    const auto kind = static_cast<ObjectType>(Need<std::int32_t>(arrival.Data(), 0));
    arrival.Self().SetParent(&RunCoordinator::Instance().ObjectRoot());
    if (kind == ObjectType::Enemy) {
        arrival.Self().SetActive(false);
        _early.push_back(&arrival);
        return;
    }
    arrival.Self().SetActive(true);
    if (const auto trap = arrival.Get<Trap>()) {
        trap->Initialize(NeedMaster(_master->Traps(), Need<std::string>(arrival.Data(), 1)));
    } else if (const auto gimmick = arrival.Get<Gimmick>()) {
        gimmick->Initialize();
    }
    RunCoordinator::Instance().Events.InitializedObjectEvent.OnNext(&arrival.Self());
}

void ObjectGenerator::SetUpEnemy(net::NetplayView& arrival)
{
    const auto& data = arrival.Data();
    const auto& run = RunCoordinator::Instance();
    const auto filter = static_cast<Lane::FilterType>(Need<std::int32_t>(data, 3) & 3);
    const auto* lane = run.Stage().GetLane(Need<float>(data, 2), filter, Need<std::int32_t>(data, 4));
    const float distance = lane ? lane->AbsoluteDistance() + Need<float>(data, 5) * lane->Distance() : 0;
    arrival.Self().SetActive(true);
    arrival.Get<EnemyController>()->Initialized(
        lane, distance, NeedMaster(_master->Enemies(), Need<std::string>(data, 1)),
        static_cast<ObjectType>(Need<std::int32_t>(data, 6)) == ObjectType::Boss);
    RunCoordinator::Instance().Events.InitializedObjectEvent.OnNext(&arrival.Self());
}

}
