/*
 * Looks up the selected quest's stage and loads its background picture, with a stream that yields
 * once the sprite is there or passes on the error of the load.
 */
#include "game/ingame/in_game_stage_loader.h"

#include "engine/rx/subject.h"
#include "engine/ui/image.h"
#include "game/data/gv.h"
#include "game/data/master_loader.h"
#include "game/data/models/quest.h"
#include "game/data/models/stage.h"
#include "game/server/orvane_assets_downloader.h"

namespace Orvane {

Stream<Unit> InGameStageLoader::LoadStage()
{
    const auto stage = MasterLoader::GetMaster<Models::Stage>(gv::Instance().SelectedQuest->StageID);
    if (!stage) return Throw<Unit>(KeyNotFoundException(gv::Instance().SelectedQuest->StageID));
    // Both handlers share the subject with this call, so it is still there when the picture
    // arrives after LoadStage has returned.
    const auto loaded = std::make_shared<ResultSubject<Unit>>();
    OrvaneAssetsDownloader::LoadAssetAsObservable<Sprite>(stage->BGName + ".png")
        .Subscribe([loaded](const auto&) { loaded->OnNext({}); },
                   [loaded](const std::exception_ptr& error) { loaded->OnError(error); })
        .AddTo(_loading);
    return Stream<Unit>(*loaded);
}

}
