#include "service/game/tower_prizes.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/tower_tables.h"
#include "service/game/items.h"
#include "service/game/period.h"

namespace service {

namespace {

void SendPrize(Call& call, const Models::EventMasterCatalogue::MasterData& event, Server::RankingType type)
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
    auto& paid = call.Caller.Notes.PaidTowers;
    const auto& towers = call.Table<Models::TowerGroupCatalogue>();
    for (const auto& event : call.Table<Models::EventMasterCatalogue>().DataList) {
        const auto* tower = towers.GetEvent(event.EventID);
        if (!tower || std::ranges::count(paid, event.ID) > 0) continue;
        if (!IsRunning(event.ID, tower->StartReceiveDate, tower->EndReceiveDate, call.Now)) continue;
        paid.push_back(event.ID);
        for (const auto type : {Server::RankingType::TotalScore, Server::RankingType::BestRushDamage}) {
            SendPrize(call, event, type);
        }
    }
}

}
