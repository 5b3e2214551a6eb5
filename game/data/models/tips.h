#pragma once

#include <memory>
#include <vector>

#include "engine/rx/stream.h"
#include "game/data/master_types.h"
#include "game/data/models/master_object.h"

namespace Orvane::Models {

struct TipsCatalogue;

struct TipsData {
    std::string Description;
    std::string BackgroundAssetName;
    TipsSceneID TargetScene = TipsSceneID::None;
    int Priority = 0;
    bool IsHideDLView = false;
    TipsEventType EventType = TipsEventType::None;
    std::string About;  // as its row says
};

// TIP: short texts with a picture.
struct Tips : MasterObject {
    static std::shared_ptr<const Tips> GetModel(const TipsCatalogue& table);
    // Loads the table by itself: tips are shown while others load.
    static Stream<std::shared_ptr<const Tips>> GetModel();

    std::vector<TipsData> Tip;
};

GameEventType ToGameEventType(TipsEventType type);  // none has no counterpart

}
