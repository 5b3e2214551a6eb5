#include <algorithm>

#include "engine/app/engine.h"
#include "engine/core/text.h"
#include "engine/object/template.h"
#include "game/run/spawner.h"
#include "tools/content_check/checks.h"
#include "tools/content_check/content_check.h"
#include "tools/content_check/content_tables.h"
#include "tools/content_check/course_check.h"

namespace Orvane {

namespace {

std::map<std::string, BlockJudgement> JudgeBlocks(ContentTables& tables)
{
    std::map<std::string, BlockJudgement> all;
    for (const auto& row : tables.Rows("BLK")) {
        const auto* block = FindTemplate(row.Text("Template") + ".template");
        if (!block) continue;  // the files' check tells of it
        const auto& judged = all[row.Name()] = JudgeBlock(*block, tables);
        for (const auto& what : judged.unfair) tables.Report(row, "Template", "unfair: " + what);
    }
    return all;
}

// A journey lasts until its party comes to a door. Only a stroll, which is no quest, has none.
void CheckEnds(ContentTables& tables, const std::map<std::string, BlockJudgement>& blocks)
{
    std::set<std::string> withDoor;
    for (const auto& section : tables.Rows("SCT")) {
        for (const auto& id : section.List("BlockIDs")) {
            const auto block = blocks.find(id);
            if (block != blocks.end() && block->second.hasDoor) withDoor.insert(section.Name());
        }
    }
    std::set<std::string> strolls;
    for (const auto& quest : tables.Rows("QST")) {
        if (quest.Text("QuestType") == "Home") strolls.insert(quest.Text("StageID"));
    }
    for (const auto& stage : tables.Rows("STG")) {
        const auto sections = stage.List("SectionIDs");
        const bool hasEnd = std::ranges::any_of(sections, [&](const auto& id) { return withDoor.contains(id); });
        if (hasEnd || strolls.contains(stage.Name())) continue;
        tables.Report(stage, "SectionIDs", "the journey has no end: no block has a door");
    }
}

// Whom the block brings, itself and by what is put on it.
std::set<std::string> EnemiesOn(const TableRow& block)
{
    std::set<std::string> enemies;
    std::vector<std::string> templates{block.Text("Template")};
    for (const auto* column : block.Family("GenerateID*")) {
        for (const auto& one : block.List(column->name)) templates.push_back(one);
    }
    for (const auto& name : templates) {
        const auto* content = FindTemplate(name + ".template");
        if (!content) continue;
        for (const auto& spawner : content->GetAllInChildren<Spawner>()) {
            if (spawner->ObjectType() == InGameObjectType::Enemy) enemies.insert(spawner->ObjectID());
        }
    }
    return enemies;
}

// The services count nobody whom the quest doesn't name: what he drops would be shown, and thrown away.
void CheckEnemies(ContentTables& tables)
{
    std::map<std::string, std::set<std::string>> ofBlock, ofSection, ofStage;
    const auto add = [](std::set<std::string>& all, const std::set<std::string>& more) {
        all.insert(more.begin(), more.end());
    };
    for (const auto& block : tables.Rows("BLK")) ofBlock[block.Name()] = EnemiesOn(block);
    for (const auto& section : tables.Rows("SCT")) {
        for (const auto& block : section.List("BlockIDs")) add(ofSection[section.Name()], ofBlock[block]);
    }
    for (const auto& stage : tables.Rows("STG")) {
        for (const auto& section : stage.List("SectionIDs")) add(ofStage[stage.Name()], ofSection[section]);
    }
    std::set<std::string> counting;
    for (const auto& enemy : tables.Rows("EMY")) {
        if (!enemy.List("DropItemIDs").empty() || enemy.Number("Score") > 0) counting.insert(enemy.Name());
    }
    for (const auto& quest : tables.Rows("QST")) {
        if (quest.Text("QuestType") == "Home") continue;
        auto named = quest.List("Enemy");
        named.push_back(quest.Text("BossEnemyID"));
        for (const auto& enemy : ofStage[quest.Text("StageID")]) {
            if (!counting.contains(enemy) || std::ranges::count(named, enemy) > 0) continue;
            tables.Report(quest, "Enemy", "lacks " + enemy + ", who lives on its course");
        }
    }
}

}

std::vector<BlockPoints> JudgeContent(const std::string& folder)
{
    ContentTables tables(folder);
    Engine engine({.content = folder});
    const auto judged = JudgeBlocks(tables);
    std::map<std::string, float> points;
    for (const auto& row : tables.Rows("BLK")) {
        if (const auto one = judged.find(row.Name()); one != judged.end())
            points[row.Text("Template")] = one->second.points;
    }
    std::vector<BlockPoints> all;
    for (const auto& [block, sum] : points) all.push_back({block, sum});
    return all;
}

void CheckCourses(ContentTables& tables)
{
    Engine engine({.content = tables.Folder()});
    CheckEnds(tables, JudgeBlocks(tables));
    CheckEnemies(tables);
}

}
