/*
 * Turns the table of tips into one model that holds them all, either from a table at hand or from
 * one that is loaded first.
 */
#include "game/data/models/tips.h"

#include "engine/core/exception.h"
#include "game/data/master_helper.h"
#include "game/data/tables/mission_tables.h"

namespace Orvane::Models {

std::shared_ptr<const Tips> Tips::GetModel(const TipsCatalogue& table)
{
    const auto model = std::make_shared<Tips>();
    model->MasterName = "TIPCatalogue";
    for (const auto& row : table.Tips) {
        // Filled by position, so the values must keep the order of the fields in TipsData.
        model->Tip.push_back({row.Description, row.BackgroundAsset + ".png", row.SceneID, row.Priority,
                              row.IsHideDLView, row.EventType, row.About});
    }
    return model;
}

Stream<std::shared_ptr<const Tips>> Tips::GetModel()
{
    return MasterHelper::LoadMaster<TipsCatalogue>("TIPCatalogue").Map([](const auto& table) {
        return GetModel(*table);
    });
}

GameEventType ToGameEventType(TipsEventType type)
{
    if (type == TipsEventType::None) throw ArgumentException("a tip of no event");
    // Relies on both enums giving the same event the same number.
    return static_cast<GameEventType>(type);
}

}
