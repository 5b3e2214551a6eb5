/*
 * Lets the player choose how many times to exchange, and shows what he has of each cost before and
 * after. Show fills the dialog for one item; from then on the count drives it: the buttons change
 * _count, and its subscription has ShowCount rewrite the number and each ConsumeGroup in use.
 * _most is the upper end of the count and also decides whether he can buy at all.
 */
#include "game/shop/purchase/exchange_confirm_dialog.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/data/models/gacha.h"
#include "game/rules/shop.h"
#include "game/shop/exchange_cost.h"
#include "game/state/gv.h"
#include "game/ui/common_item_icon.h"

namespace Orvane {

FIELDS(ConsumeGroup, ItemIcon, Caption, ConsumeBefore, ConsumeAfter)
FIELDS(ExchangeConfirmDialog, BASE(ShopItemDialog), DecrementButton, MinDecrementButton, IncrementButton,
       MaxIncrementButton, ExchangeText, ExchangeLimitText, ExchangeCountText, ExchangeLimitParent, ConsumeIcon)

namespace {

// What the exchange is for, where its price doesn't say it.
std::string WhatFor(Models::ShopType shop)
{
    if (shop == Models::ShopType::CharaBurstItem) return "仲間の鈴を、だれにでも使えるかけらに替えます";
    if (shop == Models::ShopType::GenericBurstItem) return "かけらを、レア度ごとの鈴に替えます";
    return "以下のアイテムを消費して入手することができます";
}

// The first thing that the player has too little of; empty if he can exchange.
std::string WhatIsShort(const Models::ShopItem& item)
{
    for (const auto& cost : item.ShopItemCost.Parameters) {
        // Each cost is tested on its own, as a list of one, so that the message can name the item
        // that is missing.
        if (!ExchangeCost::IsEnoughCost({cost})) return NameOfItem(cost.ID, cost.ItemType) + "が足りません";
    }
    return "";
}

}

// Of what is kept in bags nobody counts further. Currencies are known to the last coin.
std::string ConsumeGroup::GetItemCountText(ItemType type, std::int64_t amount)
{
    const bool isCurrency = type == ItemType::G || type == ItemType::LimitPoint || type == ItemType::TreHun ||
                            type == ItemType::ScoutTicket;
    return isCurrency ? FormatNumber(amount, "N0") : EtcHelper::CountText(amount);
}

void ConsumeGroup::Initialize(const Models::ShopItemCost::ItemCost& cost)
{
    _cost = cost;
    Caption->SetText(NameOfItem(cost.ID, cost.ItemType));
    ItemIcon->Initialize(cost.ID, cost.ItemType, CommonItemIcon::NoAmount, true, true);
    ConsumeBefore->SetText(GetItemCountText(cost.ItemType, ExchangeCost::PossessionAmount(cost)));
}

void ConsumeGroup::ShowFor(int count)
{
    // Multiplied in 64 bits: 50,000 times 50,000 is 2,500,000,000, more than a 32-bit int holds.
    // The result may be negative: with 250 owned and a cost of 100, three exchanges leave -50,
    // shown in the short style.
    const auto left = ExchangeCost::PossessionAmount(_cost) - std::int64_t{_cost.Count} * count;
    ConsumeAfter->SetText(GetItemCountText(_cost.ItemType, left));
    ConsumeAfter->SetStyle(left < 0 ? "number-short" : "text-bold");
}

void ExchangeConfirmDialog::OnPrepare()
{
    const auto bind = [this](const Ref<Button>& button, const Stream<bool>& condition, Function<int()> count) {
        // The number is worked out at the tap, not when the button is bound, so each step starts
        // from the current count.
        Bind(button, condition, MenuButtonType::Common, [this, count] { _count.Set(count()); });
    };
    const auto canBeLess = _count.Map([](int count) { return count > 1; });
    // With a most of 5, both increment buttons work from 1 to 4 and stop at 5. With a most of 0
    // the count still stands at 1, and all four buttons are off.
    const auto canBeMore = CombineLatest<int, int>(_count, _most).Map([](const auto& both) {
        return std::get<0>(both) < std::get<1>(both);
    });
    bind(MinDecrementButton, canBeLess, [] { return 1; });
    bind(DecrementButton, canBeLess, [this] { return _count.Value() - 1; });
    bind(IncrementButton, canBeMore, [this] { return _count.Value() + 1; });
    bind(MaxIncrementButton, canBeMore, [this] { return _most.Value(); });
    _count.Subscribe([this](int count) { ShowCount(count); }).AddTo(this);
}

void ExchangeConfirmDialog::Show(const Models::ShopItem& item)
{
    const auto& costs = item.ShopItemCost.Parameters;
    _costs.clear();
    // Slots without a cost are hidden and kept out of _costs, so ShowCount never touches a group
    // that wasn't initialized for this item. A cost beyond the last slot gets no row.
    for (std::size_t i = 0; i < ConsumeIcon.size(); ++i) {
        const bool isUsed = i < costs.size();
        ConsumeIcon[i]->SetActive(isUsed);
        if (!isUsed) continue;
        ConsumeIcon[i]->Initialize(costs[i]);
        _costs.push_back(ConsumeIcon[i]);
    }
    const int left = Rules::LeftToBuy(item.LimitCount, Rules::BoughtCount(gv::Instance().CurrentUser, item.ID));
    // Without a limit the text below is still written, but its parent is hidden.
    ExchangeLimitParent->SetActive(left != Rules::NoLimit);
    ExchangeLimitText->SetText(Format("あと{0}回", left));
    const auto isShort = WhatIsShort(item);
    ExchangeText->SetText(isShort.empty() ? WhatFor(ShopHelper::TypeOf(item.ShopID)) : isShort);
    ExchangeText->SetStyle(isShort.empty() ? "text" : "number-short");
    _most.Set(ExchangeCost::MaxExchangeCount(item));
    // Notifies even if the count was 1 already; otherwise the new item's costs would keep the
    // amounts of the last one. _costs must be filled by now, since ShowCount goes through it.
    _count.SetAndNotify(1);
    CanBuy.Set(_most.Value() > 0);
}

void ExchangeConfirmDialog::ShowCount(int count)
{
    ExchangeCountText->SetText(FormatNumber(count, "N0"));
    for (const auto& cost : _costs) cost->ShowFor(count);
}

}
