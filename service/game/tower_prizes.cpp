#include "service/game/tower_prizes.h"

#include <algorithm>
#include <utility>

#include "engine/core/text.h"
#include "service/game/event_of_quest.h"
#include "service/game/items.h"

namespace service {

namespace {

void SendPrize(Call& call, const EventRow& event, Server::RankingType type)
{
    const int rank = call.Ranks.Look(RankingOf(event.ID, type), call.Caller.ID).Rank;
    if (rank == 0) return;
    const auto& prizes = call.Game.Settings.TowerPrizes;
    const auto prize = std::ranges::find_if(
        prizes, [&](const RankingPrize& one) { return one.Ranking == type && rank <= one.LowestRank; });
    if (prize == prizes.end()) return;
    const auto* ranking = type == Server::RankingType::TotalScore ? "総合スコア" : "ラッシュダメージ";
    SendMail(call, Format("{0} {1}位", ranking, rank),
             event.EventName + "\n風より速く、てっぺんまで。おつかれさまでした。", prize->Attachments);
}

}

void SendTowerPrizes(Call& call)
{
    auto& notes = call.Caller.Notes;
    const auto last = std::exchange(notes.LastPrizes, call.Now);
    for (const auto& event : call.Table<Models::EventMasterCatalogue>().DataList) {
        if (event.EventType != Models::GameEventType::TrialTower) continue;
        if (const auto closing = ClosingOf(event); closing <= last || call.Now < closing) continue;
        if (std::ranges::count(notes.PaidTowers, event.ID) > 0) continue;
        for (const auto type : {Server::RankingType::TotalScore, Server::RankingType::BestRushDamage}) {
            SendPrize(call, event, type);
        }
    }
}

}
