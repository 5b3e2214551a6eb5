#pragma once

#include <algorithm>
#include <map>
#include <set>

#include "game/data/item.h"
#include "game/run/in_game_events.h"

namespace engine::net {
struct EventRaised;
}

namespace Orvane {

namespace Models {
struct DropItemData;
}
class PlayerController;
class RunCoordinator;

// What a run is counted by: coins, treasures, the score and the rushes. What an enemy drops, its owner tells everybody;
// all of them count it, and one sees it drop.
class RunTallies {
public:
    explicit RunTallies(RunCoordinator& run) : _run(run) {}
    void Begin();        // as the selected quest asks
    void BeginShared();  // when the run's shared objects can be made

    // What lies on the course counts for everybody, whoever picks it up. It is known by its spawner.
    void Follow(const PlayerController& player);
    bool IsTaken(int spawnerID) const { return _rewards.contains(spawnerID); }
    void TellCaughtGimmick() const;  // to everybody: the own party ran into a danger of the course

    Property<int> CoinCount;
    Property<int> RedCoinCount;
    Property<int> LargeItemCount;
    Property<int> MediumItemCount;
    Property<int> SmallItemCount;
    std::map<std::string, int> BoostItems;

    std::vector<InGameEvents::AddScoreInfo> AddScoreLog;
    Property<int> Score;

    std::vector<int> RushDamageList;
    std::vector<int> RushAttackCounts;
    int RushMaxDamage = 0;
    void AddRushDamage(int damage) { RushDamageList.push_back(damage); }
    void AddRushAttackCount(int rushCount) { RushAttackCounts.push_back(rushCount); }
    void SetRushMaxDamage(int damage) { RushMaxDamage = std::max(RushMaxDamage, damage); }

    struct Drop {
        std::string ID;
        ItemType Type = ItemType::NoneItem;
        int Count = 0;
    };
    Subject<Drop> OnMyDrop;  // of an enemy that the own party has defeated
    struct MaterialDrop {
        std::string EnemyID;
        std::shared_ptr<const Models::DropItemData> Item;
    };
    Subject<MaterialDrop> OnMaterialDrop;  // of anybody's enemy

private:
    template<class F> void Handle(std::uint8_t code, F count);
    void ShowIfMine(int playerNum, const Drop& drop);

    RunCoordinator& _run;
    std::set<int> _rewards;
};

}
