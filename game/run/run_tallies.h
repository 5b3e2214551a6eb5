#pragma once

#include <map>

#include "engine/net/messages.h"
#include "game/run/in_game_events.h"

namespace Orvane {

class RunCoordinator;

// What a run is counted by: coins, treasures, the score and the rushes. What enemies drop, their owners tell everybody.
class RunTallies {
public:
    explicit RunTallies(RunCoordinator& run) : _run(run) {}
    void Begin();                                // as the selected quest asks
    void OnEvent(const net::EventRaised& event);  // numbered ones of other members and one's own

    Property<int> CoinCount;
    Property<int> RedCoinCount;
    Property<int> LargeItemCount;
    Property<int> MediumItemCount;
    Property<int> SmallItemCount;
    std::map<std::string, int> BoostItems;

    std::vector<InGameEvents::AddScoreInfo> AddScoreLog;
    Property<int> Score;

    void AddRushDamage(int damage) { RushDamageList.push_back(damage); }
    void AddRushAttackCount(int rushCount) { RushAttackCounts.push_back(rushCount); }
    void SetRushMaxDamage(int damage) { RushMaxDamage = std::max(RushMaxDamage, damage); }
    std::vector<int> RushDamageList;
    std::vector<int> RushAttackCounts;
    int RushMaxDamage = 0;

private:
    RunCoordinator& _run;
};

}
