#include "game/data/models/tips.h"

#include "engine/core/exception.h"
#include "game/data/master_tables.h"
#include "game/data/tables/mission_tables.h"

namespace Orvane::Models {

std::shared_ptr<const Tips> Tips::GetModel(const MasterTables& tables)
{
    const auto model = std::make_shared<Tips>();
    model->MasterName = "TIPCatalogue";
    for (const auto& row : tables.Get<TipsCatalogue>().Tips) {
        model->Tip.push_back({row.Description, row.BackgroundAsset + ".png", row.SceneID, row.Priority,
                              row.IsHideDLView, row.EventType});
    }
    return model;
}

GameEventType ToGameEventType(TipsEventType type)
{
    if (type == TipsEventType::None) throw ArgumentException("a tip of no event");
    return static_cast<GameEventType>(type);
}

}
