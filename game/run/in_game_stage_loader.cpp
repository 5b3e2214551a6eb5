#include "game/run/in_game_stage_loader.h"

#include "game/data/models/quest.h"
#include "game/run/in_game_loader.h"
#include "game/run/stage_load_parameter.h"
#include "game/state/gv.h"

namespace Orvane {

InGameStageLoader::InGameStageLoader() = default;
InGameStageLoader::~InGameStageLoader() = default;

Stream<Unit> InGameStageLoader::LoadStage()
{
    _course = std::make_unique<InGameLoader>(gv::Instance().SelectedQuest->StageID, Empty<StageLoadParameter>());
    return _course->OnLoaded();
}

}
