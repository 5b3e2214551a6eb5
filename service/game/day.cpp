#include "service/game/day.h"

#include "game/data/tables/gacha_tables.h"
#include "game/data/tables/shop_tables.h"
#include "game/rules/game_time.h"
#include "service/game/missions.h"

namespace service {

namespace {

bool IsBoughtAnew(Call& call, const UserBuyCount& bought, DateTime last)
{
    const auto* item = call.Table<Models::ShopItemCatalogue>().ShopItems.Find(bought.ID);
    switch (item ? item->ResetBuyCountType : Models::ResetType::NoReset) {
        case Models::ResetType::Daily:
            return true;
        case Models::ResetType::Weekly:
            return Rules::WeekStart(call.Now) > last;
        case Models::ResetType::Monthly:
            return Rules::MonthStart(call.Now) > last;
        default:
            return false;
    }
}

}

void RollDay(Call& call)
{
    auto& player = call.Caller;
    const auto last = player.Notes.LastCall;
    if (Rules::DayStart(call.Now) <= last) return;

    if (Rules::MonthStart(call.Now) > last) player.Status.AmountCharged = 0;
    std::erase_if(player.BuyCounts, [&](const auto& bought) { return IsBoughtAnew(call, bought, last); });
    for (const auto& gacha : call.Table<Models::GachaCatalogue>().Gachas) {
        if (!gacha.IsResetDrawFreeCountDayCycle) continue;
        player.Gacha.DrawCounts.Draw1FreeCount.erase(gacha.ID);
        player.Gacha.DrawCounts.Draw10FreeCount.erase(gacha.ID);
    }
    std::erase_if(player.Mails, [&](const UserMail& mail) { return mail.ExpireDate < call.Now; });
    RenewMissions(call);
}

}
