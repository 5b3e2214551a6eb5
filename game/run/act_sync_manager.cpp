#include "game/run/act_sync_manager.h"

#include <algorithm>

#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "game/run/patience.h"

namespace Orvane {

ActSyncManager::Agents ActSyncManager::Awaited() const
{
    auto agents = _agents();
    std::erase_if(agents, [this](const auto* agent) { return _givenUp.contains(agent->AgentID()); });
    return agents;
}

void ActSyncManager::Sync()
{
    const auto agents = Awaited();
    const auto hasArrived = [this](const auto* agent) { return agent->CurrentActIndex() >= _currentIndex; };
    if (agents.empty() || !std::ranges::all_of(agents, hasArrived)) return;
    agents.front()->StartSync(++_currentIndex);
}

bool ActSyncManager::IsComplete() const
{
    return std::ranges::all_of(Awaited(),
                               [this](const auto* agent) { return agent->CurrentActIndex() >= _currentIndex; });
}

void ActSyncManager::GiveUpWhoIsLate()
{
    for (const auto* agent : Awaited()) {
        if (agent->CurrentActIndex() < _currentIndex) _givenUp.insert(agent->AgentID());
    }
}

Stream<Unit> ActSyncManager::OnCompleteSync()
{
    return Defer([this] {
        if (IsComplete()) return ReturnUnit();
        const auto late = Timer(Patience::WithMember, Clock::Real).Do([this](std::int64_t) { GiveUpWhoIsLate(); });
        return Race<Unit>({EveryFrame().Filter([this](Unit) { return IsComplete(); }).First(), late.ToUnit()});
    });
}

}
