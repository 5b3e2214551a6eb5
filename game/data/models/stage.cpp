/*
 * Builds the three layers of a course from their tables. A stage lists its sections by id and a
 * section lists its blocks by id, both as text split at commas. The links stay ids: nothing is
 * looked up here, so an id without a row goes unnoticed at this point.
 */
#include "game/data/models/stage.h"

#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/tables/stage_tables.h"

namespace Orvane::Models {

ModelList<Stage> Stage::GetModels(const MasterTables& tables)
{
    const auto& quests = tables.Get<QuestMasterCatalogue>().Quests;
    return ShareEach<Stage>("STGCatalogue", tables.Get<StageCatalogue>().Stages, [&](const auto& row, Stage& stage) {
        stage.Name = row.Name;
        stage.Environment = row.Environment;
        stage.BGName = row.BGName;
        const auto played = quests.template All<&QuestMasterCatalogue::MasterData::StageID>(row.ID);
        // A stage has no difficulty of its own. If quests of difficulty 3 and 5 share it, in that
        // order, it gets 3; without a quest it gets 0.
        stage.Difficulty = played.empty() ? 0 : played[0].Difficulty;
        stage.SectionIDs = Split(row.SectionIDs, ",");
    });
}

ModelList<Section> Section::GetModels(const MasterTables& tables)
{
    const auto& rows = tables.Get<SectionCatalogue>().Sections;
    return ShareEach<Section>("SCTCatalogue", rows, [](const auto& row, Section& section) {
        section.BlockIDs = Split(row.BlockIDs, ",");
        section.Conditions = row.Conditions;
        section.Value01 = row.Value01;
        section.Value02 = row.Value02;
        section.LotteryType = row.LotteryType;
    });
}

ModelList<Block> Block::GetModels(const MasterTables& tables)
{
    return ShareEach<Block>("BLKCatalogue", tables.Get<BlockCatalogue>().Blocks, [](const auto& row, Block& block) {
        block.Template = row.Template;
        block.Limit = row.Limit;
        block.Interval = row.Interval;
        block.Ratio = row.Ratio;
        // Three columns make one list, in column order: "A,B", an empty one and "C" give A, B, C.
        for (const auto* column : {&row.GenerateID1, &row.GenerateID2, &row.GenerateID3}) {
            if (column->empty()) continue;
            const auto ids = Split(*column, ",");
            block.GenerateIDs.insert(block.GenerateIDs.end(), ids.begin(), ids.end());
        }
        block.IsJunction = row.IsJunction;
        block.IsWarp = row.IsWarp;
    });
}

}
