#pragma once

#include <memory>
#include <vector>

#include "game/data/master_types.h"
#include "game/data/models/master_object.h"

namespace Orvane {
class MasterTables;
}

namespace Orvane::Models {

struct TipsData {
    std::string Description;
    std::string BackgroundAssetName;
    TipsSceneID TargetScene = TipsSceneID::None;
    int Priority = 0;
    bool IsHideDLView = false;
    TipsEventType EventType = TipsEventType::None;
};

// TIP: short texts with a picture.
struct Tips : MasterObject {
    static std::shared_ptr<const Tips> GetModel(const MasterTables& tables);

    std::vector<TipsData> Tip;
};

GameEventType ToGameEventType(TipsEventType type);  // none has no counterpart

}
