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
        for (const auto* row : rows) total += row->Number(series.column);
        if (total <= 0) tables.Report(*rows.front(), series.column, "the weights have no positive total");
    }
}

void CheckRising(ContentTables& tables, const Series& series)
{
    for (const auto& [group, rows] : Groups(tables, series)) {
        for (std::size_t i = 1; i < rows.size(); ++i) {
            if (rows[i]->Number(series.column) <= rows[i - 1]->Number(series.column)) {
                tables.Report(*rows[i], series.column, "must be more than in the row before");
            }
        }
    }
}

void CheckDates(ContentTables& tables, const TableRow& row)
{
    DateTime start;
    for (const auto& column : row.Columns()) {
        if (!column.name.ends_with("Date") || column.type().kind != Kind::String) continue;
        const auto text = row.Text(column);
        DateTime date;
        if (IsNone(text)) continue;
        if (!DateTime::TryParse(text, date)) {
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
    if (!weights.empty() && total <= 0) tables.Report(row, "DropItemWeights", "the weights have no positive total");
}

void CheckMaterials(ContentTables& tables, const TableRow& condition)
{
    std::set<std::string> seen;
    for (const auto* column : condition.Family("MaterialId*")) {
        const auto id = condition.Text(*column);
        if (!id.empty() && !seen.insert(id).second) tables.Report(condition, column->name, id + " is there twice");
    }
}

void CheckBlocks(ContentTables& tables, const TableRow& section)
{
    if (section.Text("LotteryType") != "Weighted") return;
    std::int64_t total = 0;
    for (const auto& id : section.List("BlockIDs")) {
        for (const auto& block : tables.Rows("BLK")) total += block.Name() == id ? block.Number("Ratio") : 0;
    }
    if (total <= 0) tables.Report(section, "BlockIDs", "the weights of the blocks have no positive total");
}

// Who has been hurt is safe from all else for a moment.
void CheckOrder(ContentTables& tables, const TableRow& skill)
{
    const auto effect = skill.Text("EffectTypeB");
    const bool isLate = effect.starts_with("State_BadStatus") || effect.starts_with("State_Debuff");
    if (!isLate || !skill.Text("EffectTypeA").starts_with("Event_Damage")) return;
    tables.Report(skill, "EffectTypeB", "never lands behind the damage: a status comes first");
}

// A tower promises prizes for the places in its ranking, so somebody must have the time to get them.
void CheckPrizes(ContentTables& tables, const TableRow& tower)
{
    constexpr double fewestDays = 7;
    const auto date = [](const TableRow& row, std::string_view column) {
        DateTime date;
        DateTime::TryParse(row.Text(column), date);  // the check of dates tells of damaged ones
        return date;
    };
    const auto start = date(tower, "StartReceiveDate");
    for (const auto& event : tables.Rows("EVN")) {
        if (event.Text("EventID") == tower.Name() && start < date(event, "AchievableEndDate")) {
            tables.Report(tower, "StartReceiveDate", "the ranking is still open then");
        }
    }
    if ((date(tower, "EndReceiveDate") - start).TotalDays() < fewestDays) {
        tables.Report(tower, "EndReceiveDate", "leaves no week for the prizes of the ranking");
    }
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
    for (const auto& row : tables.Rows("TWG")) CheckPrizes(tables, row);
    for (const auto& row : tables.Rows("CHR")) {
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
    }
}

}
