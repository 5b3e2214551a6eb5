/*
 * Builds the score weights from the first row of the score table.
 */
#include "game/data/models/score.h"

#include "game/data/master_tables.h"
#include "game/data/models/building.h"

namespace Orvane::Models {

std::shared_ptr<const Score> Score::GetModel(const MasterTables& tables)
{
    const auto rows =
        MakeEach("SCRCatalogue", tables.Get<ScoreCatalogue>().Scores, [](const auto& row) { return row.Data(); });
    if (rows.empty()) LogFault("SCRCatalogue", "first row", "it is missing, and every run scores 0");

    const auto model = std::make_shared<Score>();
    model->MasterName = "SCRCatalogue";
    // Further rows are ignored. With no row, the fault is logged and Data keeps its defaults.
    if (!rows.empty()) model->Data = rows.front();
    return model;
}

}
