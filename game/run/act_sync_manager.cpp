#include "game/run/act_sync_manager.h"

#include <algorithm>

#include "engine/rx/time.h"

namespace Orvane {

void ActSyncManager::Sync()
{
    const auto agents = _agents();
    const auto hasArrived = [this](const auto* agent) { return agent->CurrentActIndex() >= _currentIndex; };
    if (agents.empty() || !std::ranges::all_of(agents, hasArrived)) return;
    agents.front()->StartSync(++_currentIndex);
}

bool ActSyncManager::IsComplete() const
{
    return std::ranges::all_of(_agents(),
                               [this](const auto* agent) { return agent->CurrentActIndex() == _currentIndex; });
}

Stream<Unit> ActSyncManager::OnCompleteSync() const
{
    return Defer([this] {
        return IsComplete() ? ReturnUnit() : EveryFrame().Filter([this](Unit) { return IsComplete(); }).First();
    });
}

}
