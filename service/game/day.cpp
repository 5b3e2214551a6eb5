/*
 * Compares the player's stored dates with the call's time to decide what starts over, what is
 * dropped and what has to be corrected. Correcting dates that lie ahead must come before rolling
 * the day: with a last call in the future, the roll returns at once and nothing is renewed.
 */
#include "service/game/day.h"

#include <algorithm>

#include "game/data/tables/gacha_tables.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/tables/shop_tables.h"
#include "game/rules/game_time.h"
#include "service/game/missions.h"
#include "service/game/tower_prizes.h"

namespace service {

namespace {

// Daily counts need no comparison, as RollDay asks only after a new day has begun. An item that is
// no longer in the shop table counts as NoReset and keeps its count.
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

bool IsClockWrong(const Call& call)
{
    DateTime start;
    const auto* first = call.Table<Models::QuestMasterCatalogue>().GetMaster(call.Game.TutorialQuestID);
    // Without the tutorial quest or a readable start date there is nothing to compare with, and
    // the clock passes as right.
    return first && DateTime::TryParse(first->StartDate, start) && call.Now < start;
}

void ForgetTheFuture(Call& call)
{
    auto& player = call.Caller;
    const auto nextDay = call.Now.AddDays(1);  // a clock that was only set right doesn't bring the day's bonus again
    for (auto* seen : {&player.Notes.LastCall, &player.LoginBonus.LastReceivedDate}) {
        // The default date lies before any real day, so the next roll treats the player as not
        // seen yet.
        if (*seen > nextDay) *seen = DateTime();
    }
    // Time is counted from these dates, so unlike the two above they get no day of tolerance:
    // whatever lies ahead becomes now.
    for (auto* since :
         {&player.CreationDate, &player.Status.TokenRecoverTime, &player.HomeStage.LastRewardAcquisitionTime,
          &player.Notes.PaidCoinFinds, &player.Notes.PaidItemFinds, &player.Notes.LastPrizes}) {
        if (*since > call.Now) *since = call.Now;
    }
    auto& nextAge = player.Status.CanBeSettingDateTime;
    // This date may rightly lie ahead, but no further than the next month's start.
    nextAge = std::min(nextAge, Rules::NextMonth(call.Now));
    for (auto& mail : player.Mails) {
        if (mail.DeliveryDate > nextDay) mail.DeliveryDate = call.Now;
    }
    for (auto& run : player.Notes.FormerRuns) run.Since = std::min(run.Since, call.Now);
    if (player.Notes.Run) player.Notes.Run->Since = std::min(player.Notes.Run->Since, call.Now);
}

void RollDay(Call& call)
{
    auto& player = call.Caller;
    // A copy, so that every check below measures against the same earlier call.
    const auto last = player.Notes.LastCall;
    if (Rules::DayStart(call.Now) <= last) return;

    if (Rules::MonthStart(call.Now) > last) player.Status.AmountCharged = 0;
    std::erase_if(player.BuyCounts, [&](const auto& bought) { return IsBoughtAnew(call, bought, last); });
    for (const auto& gacha : call.Table<Models::GachaCatalogue>().Gachas) {
        if (!gacha.IsResetDrawFreeCountDayCycle) continue;
        player.Gacha.DrawCounts.Draw1FreeCount.erase(gacha.ID);
        player.Gacha.DrawCounts.Draw10FreeCount.erase(gacha.ID);
    }
    // The game shows no expired mail and no mission of the past. They go for good only when an earlier day has already
    // seen them expired, for the clock may be wrong today.
    const auto isGone = [last](const auto& one) { return one.ExpireDate < last; };
    // A mail that expires on the 3rd, with calls on the 2nd, 5th and 6th, survives the roll on the
    // 5th, where the last call is the 2nd, and goes on the 6th.
    std::erase_if(player.Mails, isGone);
    std::erase_if(player.PastMissions, isGone);
    RenewMissions(call);
    SendTowerPrizes(call);
}

}
