#pragma once

#include "engine/ui/image.h"
#include "game/shop/pass/pass_menu.h"

namespace Orvane {

// The pass of an event: two tracks, and a boost that multiplies some of the rewards.
class EventPassMenu : public PassMenu {
protected:
    void OnPrepare() override;
    Models::SeasonPassType Type() const override { return Models::SeasonPassType::Event; }
    void ShowPass(const SeasonPassData& pass) override;

private:
    void UpdatePointGauge(const SeasonPassData& pass);

    Ref<Label> Title;
    Ref<Button> BuyEventButton, BoostButton;
    Ref<Label> EventPrice, BoostPrice;
    Ref<Entity> EventOwned, BoostOwned;
    Ref<Image> BannerImage, EventPassGaugeIcon;
    Ref<Label> TierText, PointText;
    Ref<Slider> Progress;
};

}
