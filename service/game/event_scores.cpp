/*
 * Turns what a device tells of an event run into points or treasure medals and books them on the
 * player. For bosses and towers Count builds the points, cutting told numbers to the limits of the
 * run report; ScoreBoss and ScoreTower then weigh them by difficulty and add them to the event's
 * total in the player's Score. From there a boss score goes on to missions and the account's
 * statistic, a tower score to two rankings. CountTreasures uses no points: it multiplies medals by
 * the bonuses and gives them as an item.
 */
#include "service/game/event_scores.h"

#include <algorithm>
#include <limits>
#include <numeric>
#include <ranges>

#include "engine/core/text.h"
#include "game/data/tables/enemy_tables.h"
#include "game/data/tables/mission_tables.h"
#include "game/rules/score.h"
#include "service/accounts/account_service.h"
#include "service/game/items.h"
#include "service/game/passes.h"
#include "service/game/rush_limit.h"
#include "service/game/team_bonus.h"

namespace service {

namespace {

using Defeats = std::map<std::string, int>;

// Time is kept apart from the rest because the results show it separately. Neither part has the
// difficulty in it yet.
struct Points {
    std::int64_t Base = 0;
    std::int64_t Time = 0;
};

// Edits defeats in place. Ids that are neither among the quest's enemies nor its boss go before
// CutSum, so that they use up nothing of the run's limit.
std::int64_t PointsForEnemies(Call& call, const RunReport& run, Defeats& defeats)
{
    auto known = Split(run.Quest.Enemy, ",");
    known.push_back(run.Quest.BossEnemyID);
    std::erase_if(defeats, [&](const auto& one) { return !std::ranges::count(known, one.first); });
    CutSum(defeats | std::views::values, run.MostDefeats());
    std::int64_t points = 0;
    for (const auto& [id, count] : defeats) {
        const auto* enemy = call.Table<Models::EnemyCatalogue>().GetEnemy(id);
        if (enemy) points += std::int64_t{enemy->Score} * count;
    }
    return points;
}

// The first row serves whatever the event; with an empty table the rates are those of a default
// ScoreData.
Models::ScoreData RatesOf(Call& call)
{
    const auto& rows = call.Table<Models::ScoreCatalogue>().Scores;
    return rows.empty() ? Models::ScoreData() : rows.front().Data();
}

// Takes defeats by value because PointsForEnemies edits them. Rushes and lifts are clamped to the
// run's limits, so a negative number counts as 0.
Points Count(Call& call, const RunReport& run, Defeats defeats, int rushes, int lifts)
{
    const auto rates = RatesOf(call);
    const auto& told = run.Told;
    const auto* boss = call.Table<Models::EnemyCatalogue>().GetEnemy(run.Quest.BossEnemyID);
    const auto points = PointsForEnemies(call, run, defeats) +
                        std::int64_t{told.RunBonuses[0]} * rates.YellowCoinScore +
                        std::int64_t{told.RunBonuses[1]} * rates.RedCoinScore +
                        std::int64_t{std::clamp(lifts, 0, run.MostDefeats())} * rates.SuccessLiftScore;
    // TeamMemberCount leaves out the player himself, hence the 1 added. A boss missing from the
    // table goes in with 0 HP.
    const auto score = Rules::ScoreOf({.Points = points,
                                       .Rushes = std::clamp(rushes, 0, run.MostRushes()),
                                       .HP = told.ResidualTeamHP,
                                       .MaxHP = told.MaxTeamHP,
                                       .Members = told.TeamMemberCount + 1,
                                       .BossHP = boss ? boss->HP : 0,
                                       .TimeLeft = told.ClearTime},
                                      rates);
    // The sum includes the time bonus, so it is taken out here; otherwise callers that add Base
    // and Time would count it twice.
    return {score.Sum() - score.TimeBonus, score.TimeBonus};
}

std::int64_t WithDifficulty(Call& call, const RunReport& run, std::int64_t score)
{
    return Rules::WithDifficulty(score, run.Quest.Difficulty, RatesOf(call));
}

// Missions for a score pay at once: nobody has to look for them.
std::vector<AnyItem> ClaimScoreMissions(Call& call, MissionCondition what, std::int64_t score, const RunReport& run)
{
    std::vector<AnyItem> rewards;
    for (auto& mission : call.Caller.Missions) {
        const auto* row = call.Table<Models::MissionMasterCatalogue>().Missions.Find(mission.ID);
        if (!row || row->ConditionType != what || mission.MissionStatus() != MissionState::NotClear) continue;
        // A best score belongs to one quest, a total to the whole event. The second case reads
        // run.Event, so the caller must have checked that there is one.
        const bool isOfThis = what == MissionCondition::BestScore ? row->ClearConditionParam3 == run.Quest.ID
                                                                  : row->EventID == run.Event->ID;
        if (!isOfThis) continue;
        // Progress never falls and stops at the goal: with a goal of 1000 and 400 reached, a score
        // of 300 leaves 400, and one of 1500 gives 1000 and claims the mission.
        mission.Progress = std::min<std::int64_t>(std::max(mission.Progress, score), row->ClearConditionCount);
        if (mission.Progress < row->ClearConditionCount) continue;
        mission.Status = static_cast<int>(MissionState::Claimed);
        AddPassPoints(call, row->SeasonPassCategory, row->PassPoint);
        const auto* reward = call.Table<Models::MissionRewardCatalogue>().GetMasterByID(row->RewardID);
        // Index serves as the number of contents to give, bounded by the size of the list so that
        // a larger one can't read past its end.
        for (int i = 0; reward && i < std::min<int>(reward->Index, reward->Contents.size()); ++i) {
            const auto& content = reward->Contents[i];
            if (auto item = MakeItem(content.ItemType, content.ItemID, content.ItemCount)) rewards.push_back(item);
        }
    }
    Give(call, rewards);
    return rewards;
}

// Keeps the order of the ticket and skips ids that the player doesn't own, so the party may be
// shorter than the ticket's.
std::vector<OwnedCharacter> PartyOf(const Player& player, const RunTicket& ticket)
{
    std::vector<OwnedCharacter> party;
    for (const auto& id : ticket.Party) {
        const auto found = std::ranges::find(player.Characters, id, [](const auto& one) { return one->ID; });
        if (found != player.Characters.end()) party.push_back(*found);
    }
    return party;
}

// Each step of the rate above 1 is worth ten percent: a rate of 3 gives 20, a rate of 1 or no team
// bonus gives 0.
int TeamPercent(Call& call, const RunReport& run)
{
    const auto* bonus = TeamBonusOf(call, run);
    return bonus ? std::max(bonus->Rate - 1, 0) * 10 : 0;
}

}

// The reply shows both parts without the difficulty, while total and best are booked with it.
Server::BossEventResult ScoreBoss(Call& call, const RunReport& run, Server::BossEventScoreData told)
{
    if (!run.IsRewarded() || !run.Event) return {};
    const auto points = Count(call, run, std::move(told.OutEnemyCounts), told.BossRushCount, told.SuccessLiftCount);
    Server::BossEventResult result{.BaseScore = points.Base, .ClearTimeScore = points.Time};
    const auto score = WithDifficulty(call, run, points.Base + points.Time);

    auto& scores = call.Caller.Score;
    auto& total = scores.TotalScores[run.Event->ID];
    auto& best = scores.HighScores[run.Event->ID].Scores[run.Quest.ID];
    total += score;
    best = std::max(best, score);
    // The statistic holds 32 bits, so a larger total is sent as 2147483647; the total in Score is
    // not cut.
    call.Accounts.SetStatistic(
        call.Caller.ID, run.Event->EventID,
        static_cast<std::int32_t>(std::min<std::int64_t>(total, std::numeric_limits<std::int32_t>::max())));
    result.HighScoreReward = ClaimScoreMissions(call, MissionCondition::BestScore, best, run);
    result.TotalScoreReward = ClaimScoreMissions(call, MissionCondition::TotalScore, total, run);
    return result;
}

Server::TowerEventResult ScoreTower(Call& call, const RunReport& run, Server::TowerEventData told)
{
    if (!run.Event) return {};
    const auto& event = *run.Event;
    const auto total = RankingOf(event.ID, Server::RankingType::TotalScore);
    const auto rush = RankingOf(event.ID, Server::RankingType::BestRushDamage);
    const auto& player = call.Caller.ID;
    auto& stored = call.Caller.Score.TotalScores[event.ID];
    // A run without reward still gets an answer: the total as it stands and the present places,
    // with nothing entered.
    if (!run.IsRewarded())
        return {{.TotalScore = stored}, call.Ranks.Look(total, player), call.Ranks.Look(rush, player)};

    const auto points =
        Count(call, run, std::move(told.OutEnemyCounts), static_cast<int>(run.Told.RushHitCounts.size()), 0);
    Server::TowerEventScore score;
    score.BaseScore = WithDifficulty(call, run, points.Base);
    score.ClearTimeBonus = WithDifficulty(call, run, points.Time);
    // Both bonuses are taken from the same sum and don't multiply each other. With 1000 base, 200
    // time, 50 percent for the event and 20 for the team, they are 600 and 240, and 2040 is added.
    score.EventBonus = (score.BaseScore + score.ClearTimeBonus) * run.EventPercent() / 100;
    score.MultiBonus = (score.BaseScore + score.ClearTimeBonus) * TeamPercent(call, run) / 100;
    score.AddScore = score.BaseScore + score.ClearTimeBonus + score.EventBonus + score.MultiBonus;
    // stored refers to the entry in the player's Score, so this one line books the score and
    // reports the new total.
    score.TotalScore = stored += score.AddScore;

    const auto party = PartyOf(call.Caller, run.Ticket);
    const bool isOwn = run.Told.TeamMemberCount == 0 && !run.Told.RushHitCounts.empty();  // a team's blow is nobody's
    // The told damage counts up to what this party could do; after a team run or one without
    // rushes that bound is 0.
    const auto most = isOwn ? MostRushDamage(call.Game.Tables, party, run.Ticket.LentCharacterID) : 0;
    const auto best = std::min<std::int64_t>(told.BestRushDamage, most);
    return {score, call.Ranks.Enter(total, player, stored, party, call.Now),
            call.Ranks.Enter(rush, player, best, party, call.Now)};
}

Server::TreasureHunterResult CountTreasures(Call& call, const RunReport& run, std::vector<int> told)
{
    constexpr int medalsFor[] = {1, 3, 10};  // a small, a medium and a large treasure
    Server::TreasureHunterResult result;
    result.BaseMedalCounts.resize(std::size(medalsFor));
    if (run.IsCleared()) {
        const int secondsLeft = run.Told.ClearTime / 100;
        // ClearTime is in hundredths of a second: 12500 left are 125 seconds, which is rank 2. The
        // rank is told for a cleared run even if no medals follow.
        result.Rank = secondsLeft >= 180 ? 3 : secondsLeft >= 120 ? 2 : secondsLeft >= 60 ? 1 : 0;
    }
    if (run.IsRewarded() && run.Event) {
        // Brings the list to three sizes, filling with zeros or dropping the rest, so that the
        // loop below stays inside medalsFor.
        told.resize(std::size(medalsFor));
        CutSum(told, run.MostTreasures());
        for (std::size_t i = 0; i < told.size(); ++i) result.BaseMedalCounts[i] = told[i] * medalsFor[i];
        result.ClearTimeBonus = result.Rank * 10;
        result.EventBonus = run.EventPercent();
        result.MultiBonus = TeamPercent(call, run);
        std::int64_t medals = std::accumulate(result.BaseMedalCounts.begin(), result.BaseMedalCounts.end(), 0);
        // Here the bonuses do multiply, rounding down each time: 20 medals with 20, 50 and 20
        // percent become 24, 36 and 43.
        for (const int percent : {result.ClearTimeBonus, result.EventBonus, result.MultiBonus}) {
            medals = medals * (percent + 100) / 100;
        }
        result.TotalMedalCount = static_cast<int>(medals);
        const auto* hunt = call.Table<Models::TreasureHunterEventCatalogue>().GetMaster(run.Event->EventID);
        if (hunt) Give(call, MakeItem(ItemType::TreHun, hunt->TreasureMedalItemID, result.TotalMedalCount));
    }
    // Read after Give, so that the reply shows the player's state with the new medals.
    result.TreHun = call.Caller.TreHun;
    return result;
}

}
