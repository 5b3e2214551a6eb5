/*
 * Cuts a device's report of a run down to what the quest and the elapsed time allow. Believe first
 * settles the length of the run, and the limits for bonuses, defeats, rushes and drops follow from
 * its seconds, so that step has to come first. Drops are checked against the tables of the quest's
 * enemies and made anew from them. The result also carries the event and the time of the last
 * clear, for those who work out rewards.
 */
#include "service/game/run_report.h"

#include <algorithm>
#include <span>

#include "engine/core/text.h"
#include "game/data/item_id.h"
#include "game/data/tables/enemy_tables.h"
#include "game/data/tables/item_tables.h"
#include "game/data/tables/stage_tables.h"
#include "service/game/items.h"

namespace service {

namespace {

constexpr int coinsInASecond = 5;  // no course holds more than four, and the best hands took three
constexpr std::size_t bonusKinds = 7;
constexpr int mostOthers = 3;

// In the order of the stage's list; an ID without a row is passed over. The pointers lead into the
// tables and aren't owned.
std::vector<const Models::SectionCatalogue::MasterData*> SectionsOf(Call& call, const QuestRow& quest)
{
    std::vector<const Models::SectionCatalogue::MasterData*> sections;
    const auto* stage = call.Table<Models::StageCatalogue>().Stages.Find(quest.StageID);
    for (const auto& id : Split(stage ? stage->SectionIDs : "", ",")) {
        if (const auto* section = call.Table<Models::SectionCatalogue>().Sections.Find(id)) sections.push_back(section);
    }
    return sections;
}

// A negative limit counts as 0, since clamp needs its bounds in order.
void Cut(int& value, int most) { value = std::clamp(value, 0, std::max(most, 0)); }

// The entry of the enemy's table that the drop can have come from, made anew.
AnyItem FindDrop(Call& call, const Models::EnemyCatalogue::EnemyMasterData& enemy, const Item& told)
{
    const auto ids = Split(enemy.DropItemIDs, ",");
    const auto values = Split(enemy.DropItemValues, ",");
    // IDs and values are paired by place, and an entry without a partner is ignored. With IDs
    // "a,b" and values "1,5", a told b of 5 fits the second pair, but a b of 1 fits none.
    for (std::size_t i = 0; i < std::min(ids.size(), values.size()); ++i) {
        const auto* row = call.Table<Models::ItemMasterCatalogue>().GetItemByID(ids[i]);
        int value = 0;
        if (!row || !TryParseNumber(values[i], value) || value != told.Value) continue;
        auto item = MakeItem(row->ItemType, ids[i], value);
        if (item && item->Type() == told.Type() && IDOf(*item) == IDOf(told)) return item;
    }
    return nullptr;
}

void KeepPossibleDrops(Call& call, const QuestRow& quest, std::vector<Server::EnemyDrop>& drops, int most)
{
    auto enemies = Split(quest.Enemy, ",");
    enemies.push_back(quest.BossEnemyID);
    // The test also changes what it keeps: the told item gives way to the one made from the table,
    // so nothing else that the device wrote into it remains. The same drop may come more than
    // once, and only the total is limited below.
    std::erase_if(drops, [&](auto& drop) {
        const auto* enemy = call.Table<Models::EnemyCatalogue>().GetEnemy(drop.EnemyID);
        if (!enemy || !drop.DropItem || !std::ranges::count(enemies, drop.EnemyID)) return true;
        drop.DropItem = FindDrop(call, *enemy, *drop.DropItem);
        return !drop.DropItem;
    });
    if (drops.size() > static_cast<std::size_t>(most)) drops.resize(most);
}

// Of a run from the start to its goal. A party can't outrun its pace maker, which needs ten seconds for the shortest
// block; it starts and ends a little way into one.
int ShortestSeconds(Call& call, const QuestRow& quest)
{
    constexpr int secondsInABlock = 8;
    int blocks = 0;
    for (const auto* section : SectionsOf(call, quest)) {
        int count = 0;
        // Only sections that end after a number of blocks count. Two of them with 3 and 5 blocks
        // make 8 * 8 = 64 seconds.
        if (section->Conditions == ClearType::BlockCount && TryParseNumber(section->Value01, count)) blocks += count;
    }
    return blocks * secondsInABlock;
}

}

RunReport Believe(Call& call, const RunTicket& ticket, Server::QuestData told)
{
    const auto* quest = call.Table<Models::QuestMasterCatalogue>().GetMaster(ticket.QuestID);
    if (!quest) throw Refusal::NotRunning;

    // A run can't have lasted longer than the time since its start, of which only whole seconds are known.
    const auto passed = (ticket.Until.value_or(call.Now) - ticket.Since).Ticks() / TimeSpan::TicksPerSecond + 1;
    // In hundredths: 40.2 seconds since the start give 40 + 1 whole seconds, so 4100, and never
    // more than the time limit.
    const int longest = static_cast<int>(std::clamp<std::int64_t>(passed * 100, 100, timeLimit));
    // At least one hundredth, so that a clear can't leave the full time on the clock.
    const int shortest = std::max(ShortestSeconds(call, *quest) * 100, 1);
    // A goal reached sooner than the course allows counts as not reached. This also keeps the
    // bounds of the next clamp in order.
    const bool isCleared = told.ClearTime >= 0 && shortest <= longest;
    // ClearTime is the time left, not the time used, so the longest run gives the lower bound.
    // Below 0 it means that the goal wasn't reached.
    told.ClearTime = isCleared ? std::clamp(told.ClearTime, timeLimit - longest, timeLimit - shortest) : -1;
    // Without a clear the whole possible time counts. The seconds are rounded up below: a length
    // of 3250 becomes (3250 + 99) / 100 = 33.
    const int length = told.ClearTime < 0 ? longest : timeLimit - told.ClearTime;
    const auto& records = call.Caller.Quest.QuestRecords;
    const auto record = records.find(quest->ID);
    // LastCleared comes from the records as they stand now, so Believe has to run before this
    // clear is written there.
    RunReport report{*quest,
                     EventOf(call, quest->ID, ticket.Since),
                     ticket,
                     std::move(told),
                     (length + 99) / 100,
                     record == records.end() ? DateTime::MinValue : record->second.LatestSuccededTimeStamp};

    auto& run = report.Told;
    // A shorter or longer list is brought to seven first, since the places up to 6 are used
    // without a check.
    run.RunBonuses.resize(bonusKinds);
    auto& bonuses = run.RunBonuses;
    // Earlier counts are served first: in 33 seconds 165 are possible, so 150 and 40 become 150
    // and 15.
    CutSum(std::span(bonuses).subspan(0, 2), report.Seconds * coinsInASecond);
    CutSum(std::span(bonuses).subspan(3, 3), report.MostTreasures());
    Cut(bonuses[6], quest->QuestType == Models::QuestType::Special ? Rules::MostChallenges : 0);
    Cut(run.TeamMemberCount, mostOthers);
    // The player himself may be among them. Each costs a look at what he owns.
    if (run.TeamMemberUserIDs.size() > mostOthers + 1) run.TeamMemberUserIDs.resize(mostOthers + 1);
    // With itself as the limit, only a negative value changes, to 0. It has to be settled before
    // it limits the HP that is left.
    Cut(run.MaxTeamHP, run.MaxTeamHP);
    Cut(run.ResidualTeamHP, run.MaxTeamHP);
    Cut(run.OutEnemyCount, report.MostDefeats());
    if (run.RushHitCounts.size() > static_cast<std::size_t>(report.MostRushes())) {
        run.RushHitCounts.resize(report.MostRushes());
    }
    KeepPossibleDrops(call, *quest, run.EnemyDrops, report.MostDefeats());
    return report;
}

int RunReport::EventPercent() const
{
    if (!Event) return 0;
    // The lent character counts besides the party, and the percents are added, not multiplied.
    int percent = BonusPercent(*Event, Ticket.LentCharacterID);
    for (const auto& id : Ticket.Party) percent += BonusPercent(*Event, id);
    return percent;
}

// Value01 names the boss in these sections, while it is a number in those that count blocks. A
// boss that comes twice is listed twice.
std::vector<std::string> BossesOf(Call& call, const QuestRow& quest)
{
    std::vector<std::string> bosses;
    for (const auto* section : SectionsOf(call, quest)) {
        if (section->Conditions == ClearType::DefeatBoss) bosses.push_back(section->Value01);
    }
    return bosses;
}

}
