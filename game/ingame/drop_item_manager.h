#pragma once

#include <deque>
#include <vector>

#include "framework/app/behaviour.h"
#include "game/run/run_tallies.h"

namespace Orvane {

class CoinFlight;
class RunCoordinator;

// Lets what an enemy has dropped spring up beside the own party, one thing after the other, and keeps the list of
// materials for the server.
class DropItemManager : public BrindleBehaviour {
public:
    void Initialize(RunCoordinator& run, const Ref<Entity>& party);
    void AddDropItemViewInfo(const RunTallies::Drop& drop);
    const std::vector<RunTallies::MaterialDrop>& Materials() const { return _materials; }

protected:
    void OnUpdate() override;

private:
    void ShowItemIcon(const RunTallies::Drop& drop) const;
    Vector3 Beside() const;

    Ref<Entity> DropItemIconTemplate;
    Ref<Orvane::CoinFlight> CoinFlight;
    float DropShowTime = 0.4f;  // seconds from one to the next

    Ref<Entity> _party;
    std::deque<RunTallies::Drop> _waiting;
    std::vector<RunTallies::MaterialDrop> _materials;
    float _nextDropViewTime = 0;
};

}
