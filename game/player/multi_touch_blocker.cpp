#include "game/player/multi_touch_blocker.h"

#include "engine/input/input.h"
#include "framework/app/scenes.h"

namespace Orvane {

FIELDS(MultiTouchBlocker)

void MultiTouchBlocker::OnCreate()
{
    DontDestroy();
    SceneController::OnSceneLoaded()
        .Subscribe([](const SceneController::SceneLoadedResult& loaded) {
            Input::Current().SetMultiTouch(loaded.scene == "InGame");
        })
        .AddTo(this);
}

}
