/*
 * Fills what the event pass has beyond the common pass screen: title, banner, the two offers with
 * their prices, and the gauge of points. PassMenu calls OnPrepare once at creation and ShowPass at
 * each update that finds a pass, so the code here can count on having one. Both offers lead to
 * GoShop of the base.
 */
#include "game/shop/pass/event_pass_menu.h"

#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/rules/pass_tiers.h"
#include "game/shop/shop_helper.h"
#include "game/ui/common_sprite.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(EventPassMenu, BASE(PassMenu), Title, BuyEventButton, BoostButton, EventPrice, BoostPrice, EventOwned,
       BoostOwned, BannerImage, EventPassGaugeIcon, TierText, PointText, Progress)

void EventPassMenu::OnPrepare()
{
    Bind(BuyEventButton, MenuButtonType::OpenWindow, [this] { return GoShop(); });
    Bind(BoostButton, MenuButtonType::Common, [this] { return GoShop(); });
    ImageAsset::Set(EventPassGaugeIcon, CommonSprite::GetPassPointIcon(Models::SeasonPassType::Event));
}

void EventPassMenu::ShowPass(const SeasonPassData& pass)
{
    const auto& user = pass.UserSeasonPass;
    // Any rank above Normal counts as bought and puts the owned sign in place of the button.
    const bool isOwned = Rules::HighestRank(user.Rank) != PassRank::Normal;
    Title->SetText(pass.SeasonPassMaster->Name);
    ImageAsset::LoadAndSet(BannerImage, pass.SeasonPassMaster->BannerName, SeasonPassAssetSetting);
    BuyEventButton->Self().SetActive(!isOwned);
    EventOwned->SetActive(isOwned);
    EventPrice->SetText(ShopHelper::PriceOf(ItemType::PassEvent));
    BoostButton->Self().SetActive(!user.Boostable);
    BoostOwned->SetActive(user.Boostable);
    BoostPrice->SetText(ShopHelper::PriceOf(ItemType::PassEventBoost));
    UpdatePointGauge(pass);
}

// All points of the event against the next tier, and after the last one against the next repeated reward.
void EventPassMenu::UpdatePointGauge(const SeasonPassData& pass)
{
    const auto& tiers = pass.SeasonPassMaster->Tiers;
    const auto& user = pass.UserSeasonPass;
    const int last = static_cast<int>(tiers.Points.size());
    int point = user.PassPoint;
    int target = Rules::PointsToTier(tiers, user.CurrentTierPosition + 1);
    // From here on the gauge starts over for each repeat: 30 points into a repeat of 100 fill 0.3
    // of it.
    if (user.CurrentTierPosition >= last && tiers.RepeatPoint > 0) {
        point = Rules::PointsInCurrentTier(tiers, user);
        target = tiers.RepeatPoint;
    } else if (user.CurrentTierPosition >= last) {
        // Nothing is left to earn, so the gauge stands full.
        point = target;
    }
    TierText->SetText(user.CurrentTierPosition);
    PointText->SetText(EtcHelper::ProgressText(point, target));
    // A target of 0 shows a full gauge instead of dividing by zero.
    Progress->SetValue(target > 0 ? static_cast<float>(point) / static_cast<float>(target) : 1);
}

}
