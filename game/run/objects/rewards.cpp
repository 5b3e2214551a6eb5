#include "engine/core/fields.h"
#include "game/motions/effect_manager.h"
#include "game/run/objects/coin_trap.h"
#include "game/run/objects/points.h"
#include "game/run/run_coordinator.h"

// What one picks up on the course.

namespace Orvane {

ENUM(TreasureSize, Small = 0, Medium = 1, Large = 2)

class TreHunItemGimmick final : public RewardGimmick {
private:
    void OnGet() override;

    TreasureSize ItemType = TreasureSize::Small;
};

// Strengthens the party for the rest of its tower.
class TrialTowerBoostItemTrap final : public RewardGimmick {
private:
    void OnHit() override;
    void OnGet() override;

    std::string BoostItemID;
    int BoostItemCount = 1;
};

FIELDS(CoinTrap, CoinType)
FIELDS(TreHunItemGimmick, ItemType)
FIELDS(TrialTowerBoostItemTrap, BoostItemID, BoostItemCount)

void CoinTrap::OnGet()
{
    auto& run = RunCoordinator::Instance();
    const bool isRed = CoinType == Orvane::CoinType::Red;
    EffectManager::Instance().PlayGetCoinEffect(Place().WorldPosition());
    run.PlaySFX(isRed ? "se_stage_item_coin_get3" : "se_stage_item_coin_get2");
    Score(isRed ? Points::RedCoin : Points::Coin, Place().WorldPosition());
    (isRed ? run.Events.CountUpDownRedCoinEvent : run.Events.CountUpDownCoinEvent).OnNext(1);
}

void TreHunItemGimmick::OnGet()
{
    auto& run = RunCoordinator::Instance();
    EffectManager::Instance().PlayGetCoinEffect(Place().WorldPosition());
    run.PlaySFX("se_stage_item_star_get");
    run.Events.CountUpDownTreHunItemEvent.OnNext({.SmallCount = ItemType == TreasureSize::Small,
                                                  .MediumCount = ItemType == TreasureSize::Medium,
                                                  .LargeCount = ItemType == TreasureSize::Large});
}

void TrialTowerBoostItemTrap::OnHit()
{
    RewardGimmick::OnHit();
    RunCoordinator::Instance().Tallies.OnMyDrop.OnNext({BoostItemID, ItemType::TowerBoostItem, BoostItemCount});
}

void TrialTowerBoostItemTrap::OnGet()
{
    RunCoordinator::Instance().Events.CountUpDownEventItemEvent.OnNext({BoostItemID, BoostItemCount});
}

}
