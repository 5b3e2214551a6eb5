/*
 * Fills the two dialogs that ask before a purchase. ShopItemDialog::Ask calls Wares and Show
 * before it opens the dialog, so all that is set here must come from the item and the player's
 * present state. Show also sets CanBuy, to which the OK button is bound. The purchase itself is
 * done by ShopItemDialog, and nothing here changes what the player owns.
 */
#include "game/shop/purchase/purchase_confirm_dialog.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/rules/pass_tiers.h"
#include "game/rules/shop.h"
#include "game/shop/exchange_cost.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(PurchaseConfirmDialog, BASE(ShopItemDialog), MoneyCost, OrbCost, ProductTextParent, ItemText, CostText,
       OrbCaption, OrbBeforeText, OrbAfterText, OrbShopButton)
FIELDS(SeasonPassPurchaseConfirmDialog, BASE(ShopItemDialog), CostText, PeriodDaysText, RemainTimeText,
       BlackPassAttention, SeasonPassImage)

void PurchaseConfirmDialog::OnPrepare()
{
    // The wish for orbs is sent before the dialog closes, and it closes with Cause::Close, so
    // nobody takes this way out for a finished purchase.
    Bind(OrbShopButton, MenuButtonType::Common, [this] {
        _wantsOrbs.OnNext();
        return Close(Cause::Close);
    });
}

// One line of text for each gift. What has no name gets no line, though its icon still stands on
// the shelf, which is filled from Wares.
void PurchaseConfirmDialog::ShowWords(const Models::ShopItem& item)
{
    DestroyChildren(*ProductTextParent);
    const auto add = [this] {
        return TemplateFactory::Clone<CommonItemText>(*ItemText, {.parent = ProductTextParent.Get()});
    };
    for (const auto& gift : GiftsOf(item, 1)) {
        if (gift.Type == ItemType::PaidOrb) {  // who pays must see which of them are paid for
            add()->Show("有償オーブ", gift.Count, true);
        } else if (!NameOfItem(gift.ID, gift.Type).empty()) {
            add()->ShowItem(gift.ID, gift.Type, gift.Count, true);
        }
    }
    // PassOf gives null for what is no pass, and also for a pass without a running season, so the
    // line about boosted rewards is left out in both cases.
    if (const auto boosted = ShopHelper::PassOf(item)) {
        const auto& pass = *boosted->SeasonPassMaster;
        add()->Show(Format("{0}のごほうびの一部が、{1}倍になります。", pass.Name, pass.BoostRate), 1, false);
    }
}

void PurchaseConfirmDialog::Show(const Models::ShopItem& item)
{
    ShowWords(item);
    // The first cost alone decides how the dialog looks, so an item shown here needs at least one.
    const auto& cost = item.ShopItemCost.Parameters.front();
    const bool isMoney = cost.ItemType == ItemType::Money;
    const bool isPaidOrb = cost.ItemType == ItemType::PaidOrb;
    MoneyCost->SetActive(isMoney);
    OrbCost->SetActive(!isMoney);
    CostText->SetText(ShopHelper::MoneyText(cost.Count));

    const auto owned = ExchangeCost::PossessionAmount(cost);
    // With 300 orbs and a cost of 500, left is -200: the number gets the style for a shortage, the
    // way to the orb shop appears and CanBuy turns false. With exactly 500 it is 0, which is
    // enough. Money isn't checked against what the player owns, as the device's store collects it.
    const auto left = owned - cost.Count;
    const bool isEnough = isMoney || left >= 0;
    OrbCaption->SetText(isPaidOrb ? "有償オーブ" : "オーブ");
    OrbBeforeText->SetText(FormatNumber(owned, "N0"));
    OrbAfterText->SetText(FormatNumber(left, "N0"));
    OrbAfterText->SetStyle(isEnough ? "text-bold" : "number-short");
    OrbShopButton->Self().SetActive(!isEnough);
    CanBuy.Set(isEnough);
}

// Gathers what the purchase adds to the pass, by comparing the highest track the player has now
// with the highest he would have afterwards.
std::vector<Gift> SeasonPassPurchaseConfirmDialog::Wares(const Models::ShopItem& item) const
{
    const auto pass = ShopHelper::PassOf(item);
    if (!pass) return {};
    // A copy, so that trying out the purchase leaves the player's real pass alone.
    auto unlocked = pass->UserSeasonPass;
    for (const auto& content : item.ShopItemGroup.Parameters) Rules::Unlock(content.ItemType, unlocked);
    // Starts one above the track he already has. If his highest is 0 and the purchase brings 2,
    // tracks 1 and 2 are counted; if it brings nothing higher, from is greater than to and the
    // list stays empty. Each tier must have a reward entry for every track up to to.
    const auto from = static_cast<std::size_t>(Rules::HighestRank(pass->UserSeasonPass.Rank)) + 1;
    const auto to = static_cast<std::size_t>(Rules::HighestRank(unlocked.Rank));
    std::vector<Gift> all;
    for (const auto& tier : pass->SeasonPassMaster->Details) {
        for (auto track = from; track <= to; ++track) {
            const auto& reward = tier.Rewards[track];
            if (reward.RewardItemType == ItemType::NoneItem) continue;
            // The same thing on several tiers becomes one icon: 100 on one and 50 on another show
            // as 150, in the place where it first came up.
            const auto known = std::ranges::find_if(
                all, [&](const Gift& gift) { return gift.Type == reward.RewardItemType && gift.ID == reward.ItemID; });
            if (known == all.end()) {
                all.push_back({.Type = reward.RewardItemType, .ID = reward.ItemID, .Count = reward.ItemCount});
            } else {
                known->Count += reward.ItemCount;
            }
        }
    }
    return all;
}

void SeasonPassPurchaseConfirmDialog::Show(const Models::ShopItem& item)
{
    const auto pass = ShopHelper::PassOf(item);
    // Set before the early return, so that a pass without a season can't be bought with a CanBuy
    // left over from an earlier item.
    CanBuy.Set(pass != nullptr);
    if (!pass) return;  // its season has ended while the shop was open
    const auto& master = *pass->SeasonPassMaster;
    const bool endsSoon = EtcHelper::EndsSoon(master.EndDate);
    PeriodDaysText->Self().SetActive(endsSoon);
    RemainTimeText->Self().SetActive(endsSoon);
    PeriodDaysText->SetText(master.StartDate.ToString("yyyy/MM/dd") + "〜" + master.EndDate.ToString("yyyy/MM/dd"));
    RemainTimeText->SetText("あと " + EtcHelper::UIDisplayTimespan(OrvaneDateTime::Now() - master.EndDate));
    // One black pass among the contents is enough to show the notice, whatever else is sold with
    // it.
    const auto isBlack = [](const auto& content) { return content.ItemType == ItemType::PassBlack; };
    BlackPassAttention->SetActive(std::ranges::any_of(item.ShopItemGroup.Parameters, isBlack));
    ImageAsset::LoadAndSet(SeasonPassImage, item.SeasonPassBannerAssetName, ShopAssetSetting);
    CostText->SetText(ShopHelper::MoneyText(item.ShopItemCost.Parameters.front().Count));
}

}
