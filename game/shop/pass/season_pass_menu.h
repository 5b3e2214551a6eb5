#pragma once

#include "game/shop/pass/pass_menu.h"

namespace Orvane {

class SeasonPassRankSkipDialog;

// The pass of the season, with three tracks of which everybody has the first.
class SeasonPassMenu : public PassMenu {
protected:
    void OnPrepare() override;
    Models::SeasonPassType Type() const override { return Models::SeasonPassType::Normal; }
    void ShowPass(const SeasonPassData& pass) override;

private:
    void UpdatePointGauge(const SeasonPassData& pass);
    Flow<Unit> SkipTier();

    Ref<Button> ActiveSilver, ActiveGold;  // buy the gold and the black track
    Ref<Label> SilverPrice, GoldPrice;
    Ref<Entity> SilverOwned, GoldOwned;
    Ref<Label> TierText, PointText, NeedPointText;
    Ref<Slider> Progress;
    Ref<Button> RankSkipButton;
    Ref<SeasonPassRankSkipDialog> TierSkipDialog;

    Property<bool> _canRankSkip;
};

}
