/*
 * Tests the values in the loaded tables against each other: totals of weights, rising curves,
 * dates, lists that belong together, and seasons that must follow one another. CheckValues runs
 * the helpers one after the other on rows that ContentTables hands out, and each helper passes
 * what it finds to Report. A finding doesn't end the run, so one row can be reported several
 * times. The helpers share no state but the tables, and their order decides the order of the
 * reports.
 */
#include <algorithm>
#include <map>
#include <set>

#include "engine/core/date_time.h"
#include "engine/core/text.h"
#include "tools/content_check/checks.h"
#include "tools/content_check/content_tables.h"

namespace Orvane {

namespace {

// A column of numbers, row by row within each group.
struct Series {
    std::string_view table;
    std::string_view group;  // a column; none: the whole table
    std::string_view column;
};

constexpr Series Weights[] = {
    {"GAT", "ID", "Weight"}, {"QRD", "ID", "Weight"}, {"RLT", "ID", "Weight"}, {"THM", "MissionsID", "RateSelectedD"}};
constexpr Series Rising[] = {
    {"GPG", "", "Experience"}, {"GRW", "GroupID", "EXP"}, {"SED", "SeasonPassID", "PassPoint"}};

std::map<std::string, std::vector<const TableRow*>> Groups(const ContentTables& tables, const Series& series)
{
    // Holds pointers to the rows inside the tables, in table order within each group. No group is
    // ever empty, as a key only appears together with its first row; CheckWeights needs that for
    // front().
    std::map<std::string, std::vector<const TableRow*>> groups;
    for (const auto& row : tables.Rows(series.table)) {
        groups[series.group.empty() ? "" : row.Text(series.group)].push_back(&row);
    }
    return groups;
}

void CheckWeights(ContentTables& tables, const Series& series)
{
    for (const auto& [group, rows] : Groups(tables, series)) {
        std::int64_t total = 0;
        // Only the total counts, so a single zero is allowed: 0, 0, 5 passes with 5, while 0, 0 is
        // reported at the first row of its group.
        for (const auto* row : rows) total += row->Number(series.column);
        if (total <= 0) tables.Report(*rows.front(), series.column, "the weights have no positive total");
    }
}

void CheckRising(ContentTables& tables, const Series& series)
{
    for (const auto& [group, rows] : Groups(tables, series)) {
        for (std::size_t i = 1; i < rows.size(); ++i) {
            // Each row is measured against its direct predecessor, and equal is not enough: of
            // 100, 200, 200, 150 the third and the fourth are reported.
            if (rows[i]->Number(series.column) <= rows[i - 1]->Number(series.column)) {
                tables.Report(*rows[i], series.column, "must be more than in the row before");
            }
        }
    }
}

void CheckDates(ContentTables& tables, const TableRow& row)
{
    // An end is compared with the StartDate met so far in this loop, so StartDate has to come
    // before the end columns in Columns().
    DateTime start;
    for (const auto& column : row.Columns()) {
        if (!column.name.ends_with("Date") || column.type().kind != Kind::String) continue;
        const auto text = row.Text(column);
        DateTime date;
        if (IsNone(text)) continue;
        if (!DateTime::TryParse(text, date)) {
            // A StartDate that can't be parsed ends up here and leaves start untouched.
            tables.Report(row, column.name, "\"" + text + "\" is no date");
        } else if (column.name == "StartDate") {
            start = date;
        } else if (column.name.ends_with("EndDate") && date < start) {
            tables.Report(row, column.name, "lies before the start");
        }
    }
}

void CheckDrops(ContentTables& tables, const TableRow& row)
{
    // List gives nothing for an empty cell, so a row with all three cells empty has 0 everywhere
    // and passes.
    const auto count = row.List("DropItemIDs").size();
    if (row.List("DropItemValues").size() != count) {
        tables.Report(row, "DropItemValues", "needs one amount for each item");
    }
    const auto weights = row.List("DropItemWeights");
    if (weights.size() != count) tables.Report(row, "DropItemWeights", "needs one weight for each item");
    std::int64_t total = 0;
    for (const auto& text : weights) {
        std::int64_t weight = 0;
        if (!TryParseNumber(text, weight)) tables.Report(row, "DropItemWeights", "\"" + text + "\" is no number");
        total += weight;
    }
    // Without this test for empty, a row that drops nothing would be reported for its total of 0.
    if (!weights.empty() && total <= 0) tables.Report(row, "DropItemWeights", "the weights have no positive total");
}

void CheckMaterials(ContentTables& tables, const TableRow& condition)
{
    std::set<std::string> seen;
    for (const auto* column : condition.Family("MaterialId*")) {
        const auto id = condition.Text(*column);
        // insert fails on the second appearance, and the later column is the one reported. Empty
        // cells may repeat: of A, empty, empty, A only the fourth is named.
        if (!id.empty() && !seen.insert(id).second) tables.Report(condition, column->name, id + " is there twice");
    }
}

void CheckBlocks(ContentTables& tables, const TableRow& section)
{
    if (section.Text("LotteryType") != "Weighted") return;
    std::int64_t total = 0;
    for (const auto& id : section.List("BlockIDs")) {
        // An id that matches no block adds 0 and one listed twice adds its ratio twice. An empty
        // list, or one whose ids all lead nowhere, is therefore reported as well.
        for (const auto& block : tables.Rows("BLK")) total += block.Name() == id ? block.Number("Ratio") : 0;
    }
    if (total <= 0) tables.Report(section, "BlockIDs", "the weights of the blocks have no positive total");
}

// Who has been hurt is safe from all else for a moment.
void CheckOrder(ContentTables& tables, const TableRow& skill)
{
    const auto effect = skill.Text("EffectTypeB");
    const bool isLate = effect.starts_with("State_BadStatus") || effect.starts_with("State_Debuff");
    // Reported only as a pair: damage in EffectTypeA with a bad status or debuff in EffectTypeB.
    // The same two effects the other way round pass.
    if (!isLate || !skill.Text("EffectTypeA").starts_with("Event_Damage")) return;
    tables.Report(skill, "EffectTypeB", "never lands behind the damage: a status comes first");
}

// ---- What comes back

DateTime DateIn(const TableRow& row, std::string_view column)
{
    DateTime date;
    DateTime::TryParse(row.Text(column), date);  // the check of dates tells of damaged ones
    return date;
}

// The mark is a '#' at the end of the ID. A row without an ID is named by its place, such as "row
// 7", and so never counts.
bool ComesBack(const TableRow& row) { return row.Name().ends_with('#'); }

void CheckReturn(ContentTables& tables, const TableRow& row)
{
    // Asks for both columns first, because DateIn would throw on a table that lacks one.
    if (!row.Find("StartDate") || !row.Find("EndDate")) {
        tables.Report(row, "ID", "only what has a start and an end can come back every year");
    } else if (DateIn(row, "EndDate") >= DateIn(row, "StartDate").AddMonths(12)) {
        tables.Report(row, "EndDate", "it comes back every year, and isn't over by then");
    }
}

bool BeginsAt(const TableRow& row, DateTime time)
{
    const auto start = DateIn(row, "StartDate");
    // Either the very start, or for a yearly row its start moved by whole years into the year of
    // the given time. For a time two years later that is AddMonths(24), and the result must match
    // exactly.
    return start == time ||
           (ComesBack(row) && start < time && start.AddMonths(12 * (time.Year() - start.Year())) == time);
}

// The ranking of a tower ends, but not the tower.
void CheckNextSeason(ContentTables& tables, const TableRow& season)
{
    // EndDate is the last second that still belongs to the season: after an end at 23:59:59 the
    // next one must start at 00:00:00.
    const auto next = DateIn(season, "EndDate").AddSeconds(1);
    // The season itself is among the rows searched, so one that returns yearly and lasts right up
    // to its next start follows itself.
    const bool isFollowed = std::ranges::any_of(tables.Rows("EVN"), [&](const TableRow& other) {
        return other.Text("EventID") == season.Text("EventID") && BeginsAt(other, next);
    });
    if (!isFollowed) tables.Report(season, "EndDate", "no other season begins then, and the tower stays closed");
}

}

void CheckValues(ContentTables& tables)
{
    for (const auto& series : Weights) CheckWeights(tables, series);
    for (const auto& series : Rising) CheckRising(tables, series);
    for (const auto* row : tables.AllRows()) CheckDates(tables, *row);
    for (const auto& row : tables.Rows("EMY")) CheckDrops(tables, row);
    for (const auto& row : tables.Rows("CGM")) CheckMaterials(tables, row);
    for (const auto& row : tables.Rows("SCT")) CheckBlocks(tables, row);
    for (const auto& row : tables.Rows("ESK")) CheckOrder(tables, row);
    for (const auto* row : tables.AllRows()) {
        if (ComesBack(*row)) CheckReturn(tables, *row);
    }
    for (const auto& row : tables.Rows("CHR")) {
        // A Rarity that reads 3 needs an ID beginning with CHR3.
        if (!row.Name().starts_with("CHR" + row.Text("Rarity"))) {
            tables.Report(row, "Rarity", "is not what the id says, by which a gacha stages the character");
        }
    }
    for (const auto& row : tables.Rows("BEN")) {
        if (row.Number("ShieldCount") > 4) tables.Report(row, "ShieldCount", "each shield needs one of the four lanes");
    }
    for (const auto& row : tables.Rows("EVN")) {
        if (row.List("EventBonusCharaIDs").size() != row.List("EventBonusEffectValues").size()) {
            tables.Report(row, "EventBonusEffectValues", "needs one value for each character");
        }
        // Only towers need a successor; events of other types may end with nothing after them.
        if (row.Text("EventType") == "TrialTower") CheckNextSeason(tables, row);
    }
}

}
