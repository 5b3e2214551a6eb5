/*
 * Finds the picture of the quest's stage and loads it as the background; the stage names it
 * without its ending, which is added here.
 */
#include "game/quest/view/quest_bg.h"

#include "game/data/master_loader.h"
#include "game/data/models/stage.h"
#include "game/quest/quest_asset_loader.h"

namespace Orvane::Quest::View {

FIELDS(QuestBG, BackGroundImage)

void QuestBG::Show(const Orvane::Models::QuestPtr& quest)
{
    if (!quest) return;
    const auto stage = MasterLoader::GetMaster<Orvane::Models::Stage>(quest->StageID);
    if (stage && !stage->BGName.empty()) QuestAssetLoader::LoadBG(stage->BGName + ".png", BackGroundImage);
}

}
