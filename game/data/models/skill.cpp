/*
 * Makes a Skill of each row in the skill table and attaches the price of that level, if it has
 * one.
 */
#include "game/data/models/skill.h"

#include "game/data/master_tables.h"
#include "game/data/models/skill_filling.h"
#include "game/data/tables/growth_tables.h"
#include "game/data/tables/skill_tables.h"

namespace Orvane::Models {

namespace {

// Columns without a material are left out, so Parameters may be shorter than the row. An unknown
// material throws, and the caller catches it.
std::shared_ptr<const GrowthItemGroupData> MakeStep(const GrowthItemGroupCatalogue::MasterData& row,
                                                    const ItemCatalogue& items)
{
    const auto step = std::make_shared<GrowthItemGroupData>();
    step->Cost = row.Cost;
    for (const auto& [id, count] : row.Materials) {
        if (!IsNone(id)) step->Parameters.push_back({Need(items.GetItem(id), id), count});
    }
    return step;
}

}

ModelList<Skill> Skill::GetModels(const MasterTables& tables, const ItemCatalogue& items)
{
    const auto& steps = tables.Get<GrowthItemGroupCatalogue>();
    return ShareEach<Skill>("SKLCatalogue", tables.Get<SkillCatalogue>().Skills, [&](const auto& row, Skill& skill) {
        FillSkill(row, skill);
        skill.CharacterID = row.CharacterID;
        if (IsNone(row.GrowthItem)) return;
        // Caught for each row, so that a missing price doesn't cost the skill itself.
        // GrowthItemGroup is assigned after MakeStep has returned, so it stays null on a failure.
        try {
            skill.GrowthItemGroup = MakeStep(Need(steps.GetGroup(row.GrowthItem), row.GrowthItem), items);
        } catch (const KeyNotFoundException& e) {
            LogFault("SKLCatalogue", row.ID, e.Message() + "; the level can't be bought");  // but it can be played
        }
    });
}

}
