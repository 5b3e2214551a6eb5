#pragma once

#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "game/data/server/shop.h"
#include "game/shop/pass/season_pass_tier.h"
#include "game/ui/gift.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class ReceivedDialog;
class SeasonPassPurchaseDialog;

// What season and event pass have in common: a strip of tiers on which somebody runs as far as the player has come, the
// rewards that hang there, and the one that repeats itself after the last tier.
class PassMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    Stream<LoadList> GetPreLoaders() override;

protected:
    void OnCreate() final;
    void OnEnable() final;
    virtual void OnPrepare() {}
    virtual Models::SeasonPassType Type() const = 0;
    virtual void ShowPass(const SeasonPassData& pass) = 0;  // what only this one has

    const std::shared_ptr<const SeasonPassData>& Pass() const { return _pass; }
    void UpdateMenu();    // there may be no pass after it
    void GoTo(int tier);  // moves the strip, not the runner
    Flow<Unit> GoShop();  // if he wants to see what a pass costs

private:
    void ReachTheEdge();
    void CreateTiers();
    void UpdateStrip();
    void RunTo(const UserPass& user);
    void UpdatePickupRewardView();
    void GoPickupPoint() { GoTo(_pickupTier); }
    float TierWidth() const;
    float CalculateTierCenterPosition(int tier) const;
    float PositionOf(int tier) const;

    std::vector<Gift> GetAvailableRewards(int tier) const;
    std::vector<Gift> GetRepeatReward() const;
    void Tap(SeasonPassTier::GetRewardParameter tapped);
    Flow<Unit> ReceiveReward(int tier);
    Flow<Unit> ReceiveRepeat();
    Flow<Unit> ReceiveAll();
    Flow<Unit> Arrive(Server::ReceivePassRewardResponse reply, std::vector<Gift> gifts);

    std::vector<Ref<Entity>> Season;  // all that is there while a pass runs
    Ref<Entity> Nothing;              // and what stands there between two of them
    Ref<Entity> Remain;
    Ref<Label> RemainTimeText;
    Ref<ScrollView> ScrollRect;
    Ref<Entity> TierParent, TierOriginal;
    Ref<engine::Rectangle> Runner;
    float SpaceValue = 14;  // between two tiers
    float Padding = 10;     // before the first

    Ref<engine::Rectangle> PickupedReward;  // the next one that is worth running for; a tap leads there
    Ref<Button> PickupButton;
    Ref<GiftSlot> PickupIcon;
    Ref<Label> PickupWords;

    Ref<Entity> RepeatRewardParent;
    Ref<GiftSlot> RepeatRewardIcon;
    Ref<Button> RepeatButton;
    Ref<Label> RepeatWords;

    Ref<Button> AllRewardButton;
    Ref<Label> WaitingCount;
    Ref<ReceivedDialog> RewardDialog;
    Ref<SeasonPassPurchaseDialog> BuyPassDialog;

    float _beyond = 0;  // what the strip has more than in its template
    std::shared_ptr<const SeasonPassData> _pass;
    std::string _shownPass;  // whose tiers hang on the strip
    std::vector<Ref<SeasonPassTier>> _tiers;
    int _pickupTier = 0;
    bool _isRunning = false;  // the figure, over the place where the reward is praised
    Property<bool> _canReceive, _canReceiveRepeatReward;
    SerialSubscription _scroll;
};

}
