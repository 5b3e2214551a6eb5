/*
 * Turns what a run has counted into the structures of its report, and only reads the run while
 * doing so. ReportOf builds the end of the run from the coordinator, its tallies and its clear
 * data, and needs a selected quest. AddMissions and DropsOf stand apart from it: one writes into
 * counts the caller already has, the other makes its own list of drops.
 */
#include "game/ingame/run_report.h"

#include <algorithm>
#include <numeric>

#include "game/data/models/enemy.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/models/quest.h"
#include "game/run/quest_mission.h"
#include "game/run/run_coordinator.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

using Cause = InGameEvents::AddScoreCause;

// Each bonus has a fixed place among seven, and a place that isn't filled stays 0. Outside a
// treasure hunt, 30 coins, 2 red coins and 1 challenge give 30, 2, 0, 0, 0, 0, 1. In a hunt the
// coins are left out and the three item sizes take places 3 to 5.
std::vector<int> Bonuses(const RunCoordinator& run, Models::QuestType type)
{
    const auto& tallies = run.Tallies;
    const bool isTreasureHunt = type == Models::QuestType::TreasureHunter;
    std::vector<int> bonuses(7);
    if (!isTreasureHunt) bonuses[0] = tallies.CoinCount.Value();
    bonuses[1] = tallies.RedCoinCount.Value();
    if (isTreasureHunt) {
        bonuses[3] = tallies.SmallItemCount.Value();
        bonuses[4] = tallies.MediumItemCount.Value();
        bonuses[5] = tallies.LargeItemCount.Value();
    }
    bonuses[6] = run.Events.ChallengeAchieveCount.Value();
    return bonuses;
}

// Counts how often the cause stands in the log, whatever score each entry brought.
int CountOf(const RunTallies& tallies, Cause cause)
{
    return static_cast<int>(std::ranges::count(tallies.AddScoreLog, cause, &InGameEvents::AddScoreInfo::Cause));
}

std::map<std::string, int> DefeatedEnemies(const RunTallies& tallies)
{
    // A new ID starts at 0 before it is raised, so entries for A, B and A give A 2 and B 1.
    std::map<std::string, int> counts;
    for (const auto& entry : tallies.AddScoreLog) {
        if (entry.Cause == Cause::DefeatEnemy) ++counts[entry.ID];
    }
    return counts;
}

}

RunEnd ReportOf(const RunCoordinator& run)
{
    const auto& tallies = run.Tallies;
    const auto& complete = run.Complete;
    const bool isInRoom = SessionManager::Instance().CurrentSession().Value() != nullptr;
    RunEnd end{.ClearTime = complete.ClearTime, .IsBossBattle = run.IsBossBattle.Value()};
    auto& counts = end.Counts;
    counts.RunBonuses = Bonuses(run, gv::Instance().SelectedQuest->Type);
    counts.IsNoDamage = run.IsNoDamage;
    // The player himself isn't counted: 4 who cleared make 3 team members, and 0 stays 0 instead
    // of becoming -1.
    counts.TeamMemberCount = isInRoom ? std::max(complete.ClearMemberCount - 1, 0) : 0;
    counts.ResidualTeamHP = complete.ClearHP;
    counts.MaxTeamHP = complete.ClearMaxHP;
    counts.RushHitCounts = tallies.RushAttackCounts;

    end.Boss = {.BossRushCount = complete.ClearRushCount,
                .OutEnemyCounts = DefeatedEnemies(tallies),
                .SuccessLiftCount = CountOf(tallies, Cause::SuccessLift),
                .Score = run.IsGameOver() ? 0 : tallies.Score.Value()};
    // Rushes of 100, 250 and 80 give a sum of 430 and a best of 250. The maximum of an empty list
    // is undefined, so without a rush it is set to 0.
    const auto& rushes = tallies.RushDamageList;
    end.Tower = {.OutEnemyCounts = end.Boss.OutEnemyCounts,
                 .RushDamage = std::accumulate(rushes.begin(), rushes.end(), 0),
                 .BestRushDamage = rushes.empty() ? 0 : std::ranges::max(rushes)};
    return end;
}

// Overwrites these four counts and leaves the rest of the data as the caller filled it.
void AddMissions(const QuestMission::QuestMissionManager& missions, Server::QuestData& counts)
{
    counts.GimmickConflictCount = missions.ConflictGimmick;
    counts.OutEnemyCount = missions.DefeatEnemy;
    counts.MaxDamage = missions.TakeMaxDamageForBoss;
    counts.BreakShieldCount = missions.BreakBossWeaknessPoint;
}

// ---- What enemies have dropped ----

namespace {

AnyItem ItemOf(const Models::DropItemData& drop)
{
    const auto& item = *drop.ItemData;
    switch (item.Type) {
        case ItemType::MaterialItem:
            return std::make_shared<MaterialItem>(item.ID, drop.Value, -1);
        case ItemType::G:
            return std::make_shared<GItem>(drop.Value);
        case ItemType::FreeOrb:
            return std::make_shared<FreeOrbItem>(drop.Value);
        case ItemType::GachaTicket:
            return std::make_shared<GachaTicketItem>(item.ID, drop.Value);
        case ItemType::ScoutTicket:
            return std::make_shared<ScoutTicketItem>(item.ID, drop.Value);
        default:
            return nullptr;  // nobody can be given such a thing
    }
}

}

std::vector<Server::EnemyDrop> DropsOf(const std::vector<RunTallies::MaterialDrop>& drops)
{
    std::vector<Server::EnemyDrop> all;
    for (const auto& drop : drops) {
        // An item that ItemOf can't make is left out, so the result may be shorter than the list
        // of drops.
        if (auto item = ItemOf(*drop.Item)) all.push_back({drop.EnemyID, std::move(item)});
    }
    return all;
}

}
