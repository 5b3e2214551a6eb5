/*
 * Builds the short texts that banners and rows show with their goods. The item's reset type picks
 * the wording, both for how many are left and for when a sold-out item returns. Passes go their
 * own way, by the end date of the running pass.
 */
#include "game/shop/shop_texts.h"

#include "engine/core/text.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/shop/shop_helper.h"
#include "game/state/gv.h"

namespace Orvane::ShopTexts {

namespace {

std::string UntilNow(DateTime end) { return EtcHelper::UIDisplayTimespan(OrvaneDateTime::Now() - end); }

std::string GetPassesAvailableDate(const Models::ShopItem& item)
{
    const auto pass = ShopHelper::PassOf(item);
    // A date is given only for a running pass that EndsSoon accepts, such as "03/31 23:59" above
    // "まで有効". Otherwise the text just says that it is bought.
    if (!pass || !EtcHelper::EndsSoon(pass->SeasonPassMaster->EndDate)) return "購入済み";
    return pass->SeasonPassMaster->EndDate.ToString("MM/dd HH:mm") + "\nまで有効";
}

}

std::string Remaining(DateTime end) { return "残り " + UntilNow(end); }

std::string Limit(const Models::ShopItem& item, int left)
{
    switch (item.ResetBuyCountType) {
        case Models::ResetType::Weekly:
            return Format("今週あと{0}つ", left);
        case Models::ResetType::Monthly:
            return Format("今月あと{0}つ", left);
        case Models::ResetType::Daily:
            return Format("今日あと{0}つ", left);
        case Models::ResetType::NoReset:
            break;
    }
    // Looks at the item's whole limit, not at what is left: LimitCount 5 with one left gives
    // "あと1つ", LimitCount 1 gives "1回だけ".
    return item.LimitCount == 1 ? "1回だけ" : Format("あと{0}つ", left);
}

std::string WhyNotForSale(const Models::ShopItem& item)
{
    // Passes are handled first, so their reset type plays no part here.
    if (ShopHelper::IsPass(item)) return GetPassesAvailableDate(item);
    const auto& reset = gv::Instance().BuyCountResetDateTime;
    const auto back = [](DateTime time) { return "再入荷\n" + UntilNow(time) + "後"; };
    switch (item.ResetBuyCountType) {
        case Models::ResetType::Weekly:
            return back(reset.WeeklyResetDateTime);
        case Models::ResetType::Monthly:
            return back(reset.MonthlyResetDateTime);
        case Models::ResetType::Daily:
            return back(reset.DailyResetDateTime);
        case Models::ResetType::NoReset:
            break;
    }
    return "購入済み";
}

}
