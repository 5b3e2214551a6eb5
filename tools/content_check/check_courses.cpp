/*
 * Judges the templates that the BLK rows name and carries the results up the tables: blocks make
 * sections, sections make stages, and quests run on stages. With them it reports journeys without
 * a door, boss fights whose boss is not brought, and quests whose list of enemies differs from
 * what stands on the course. Both entry points make an Engine over the content folder before they
 * look up a template, and keep it until they return. JudgeContent hands back points for each
 * template, while CheckCourses only leaves reports in the tables.
 */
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

// Keyed by the name of the BLK row. A block whose template is not found has no entry, so callers
// use find and pass over what is missing.
std::map<std::string, BlockJudgement> JudgeBlocks(ContentTables& tables)
{
    std::map<std::string, BlockJudgement> all;
    for (const auto& row : tables.Rows("BLK")) {
        const auto* block = FindTemplate(row.Text("Template") + ".template");
        if (!block) continue;  // the files' check tells of it
        // The reference stays good in the loop below, since a std::map does not move its elements.
        const auto& judged = all[row.Name()] = JudgeBlock(*block, tables);
        for (const auto& what : judged.unfair) tables.Report(row, "Template", "unfair: " + what);
    }
    return all;
}

// A journey lasts until its party comes to a door. Only a stroll, which is no quest, has none.
void CheckEnds(ContentTables& tables, const std::map<std::string, BlockJudgement>& blocks)
{
    // Sections in which at least one block has a door.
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
        // A door in whichever section will do, not only in the last one.
        const bool hasEnd = std::ranges::any_of(sections, [&](const auto& id) { return withDoor.contains(id); });
        if (hasEnd || strolls.contains(stage.Name())) continue;
        tables.Report(stage, "SectionIDs", "the journey has no end: no block has a door");
    }
}

// A fight lasts until this boss has been beaten, so one of its blocks has to bring him.
void CheckBosses(ContentTables& tables)
{
    // The ObjectIDs of the spawners in the templates that a block generates. An empty ObjectID is
    // kept too, for the test below gives it a meaning.
    std::map<std::string, std::set<std::string>> broughtBy;  // blocks
    for (const auto& block : tables.Rows("BLK")) {
        for (const auto* column : block.Family("GenerateID*")) {
            const auto name = block.Text(*column);
            const auto* things = IsNone(name) ? nullptr : FindTemplate(name + ".template");
            if (!things) continue;
            for (const auto& one : things->GetAllInChildren<Spawner>()) {
                broughtBy[block.Name()].insert(one->ObjectID());
            }
        }
    }
    for (const auto& section : tables.Rows("SCT")) {
        const auto boss = section.Text("Value01");
        // Value01 is taken for a boss only under this condition, so other sections are passed
        // over.
        if (section.Text("Conditions") != "DefeatBoss") continue;
        const auto blocks = section.List("BlockIDs");
        // A spawner with an empty ObjectID counts as bringing whichever boss is asked for. A block
        // that brought nothing gets an empty set from operator[] and so fails both tests.
        const auto brings = [&](const auto& id) { return broughtBy[id].contains(boss) || broughtBy[id].contains(""); };
        if (std::ranges::any_of(blocks, brings)) continue;
        tables.Report(section, "Value01", "no block brings " + boss + ", so the fight has no end");
    }
}

// The services pay for those enemies only that a quest names. Whoever else stands on its course drops things that the
// player sees fly into his bag and never gets.
void CheckEnemies(ContentTables& tables, const std::map<std::string, BlockJudgement>& blocks)
{
    // Sets, so an enemy that stands in several blocks or sections is reported once for a quest.
    std::map<std::string, std::set<std::string>> inSection, onStage;
    for (const auto& section : tables.Rows("SCT")) {
        for (const auto& id : section.List("BlockIDs")) {
            if (const auto block = blocks.find(id); block != blocks.end()) {
                inSection[section.Name()].insert(block->second.enemies.begin(), block->second.enemies.end());
            }
        }
    }
    for (const auto& stage : tables.Rows("STG")) {
        // merge takes the elements out of its source, so it is given a copy. Without that, a
        // section used by two stages would be empty for the second.
        for (const auto& id : stage.List("SectionIDs")) onStage[stage.Name()].merge(std::set(inSection[id]));
    }
    for (const auto& quest : tables.Rows("QST")) {
        const auto stage = onStage.find(quest.Text("StageID"));
        if (stage == onStage.end()) continue;  // the references' check tells of it
        const auto named = quest.List("Enemy");
        const auto& there = stage->second;
        // Both directions are compared. If a quest names A and B while B and C are on the course,
        // C is reported here and A in the loop below.
        for (const auto& id : there) {
            if (std::ranges::count(named, id) == 0) tables.Report(quest, "Enemy", id + " is on the course, too");
        }
        for (const auto& id : named) {
            if (!there.contains(id)) tables.Report(quest, "Enemy", id + " is nowhere on the course");
        }
    }
}

}

// Rows that share a template give one entry, with the points of the last such row. The result is
// sorted by template name, as it is copied from a map, and templates that were not found are left
// out.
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

// CheckBosses looks up its templates by itself. The other two share one judgement, so that unfair
// blocks are not judged and reported a second time.
void CheckCourses(ContentTables& tables)
{
    Engine engine({.content = tables.Folder()});
    CheckBosses(tables);
    const auto blocks = JudgeBlocks(tables);
    CheckEnds(tables, blocks);
    CheckEnemies(tables, blocks);
}

}
