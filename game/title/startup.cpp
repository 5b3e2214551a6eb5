/*
 * Starts the game and keeps trying until the first scene is entered. StartGame launches Run on a
 * GameStart object that isn't part of any scene. Run first tells of damaged save data, then goes
 * through PrepareServices and Enter, and after an exception it asks for a tap and begins both
 * again. Whatever these two do must therefore bear being repeated.
 */
#include "game/title/startup.h"

#include "engine/app/content.h"
#include "engine/app/preferences.h"
#include "engine/core/log.h"
#include "framework/app/application_settings.h"
#include "framework/clock/global_chrono.h"
#include "framework/core/random.h"
#include "framework/rx/observable.h"
#include "game/player/multi_touch_blocker.h"
#include "game/server/backend_api.h"
#include "game/server/tracking_manager.h"
#include "game/sound/sound_player.h"
#include "game/sound/stored_volumes.h"
#include "game/state/gv.h"
#include "game/ui/deep_link_manager.h"
#include "game/ui/fade_controller.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(Startup)

namespace {

// Goes on behind the first scene, which ends on the way.
class GameStart {
public:
    Life life;

    GameStart()
    {
        // Only the first report of damage is used. The message waits one frame and then for the
        // end of any transition.
        Own<ContentDamage>()
            .found.First()
            .Then([](const std::string&) { return NextFrame(); })
            .Then([](Unit) { return Observable::WaitForFalse(&SceneTransitionController::IsInTransition).First(); })
            .Then([](Unit) {
                return MessageBox::Error("ゲームのデータの一部が壊れています。\nもう一度インストールしてください。",
                                         "エラー");
            })
            .Subscribe()
            .AddTo(life);
    }

    // The scene's name is taken by value, as the flow outlives the call in StartGame and each new
    // try reads it again.
    Flow<Unit> Run(std::string scene)
    {
        if (SecurePreferences().WereDamaged()) {
            co_await MessageBox::Error(
                "セーブデータが壊れているため、はじめからになります。\n"
                "前のデータは、引き継ぎパスワードがあれば\nタイトルの「データ引き継ぎ」で続けられます。",
                "エラー");
        }
        while (true) {
            // A handler can't contain co_await, so the exception is carried out of it and the
            // message is awaited below.
            std::exception_ptr failure;
            try {
                co_await PrepareServices();
                co_await Enter(scene);
                co_return;
            } catch (...) {
                failure = std::current_exception();
            }
            LogError("the start", failure);
            co_await MessageBox::Error("ゲームを始められませんでした。\nOKをタップすると、もう一度試します。",
                                       "エラー");
        }
    }

private:
    Flow<Unit> PrepareServices()
    {
        Random::Reset(&XorshiftProvider);
        ApplicationSettings::Settings().SetEnableLog(true);
        BackendAPI::Current().TitleID = Accounts::TitleID;
        // exchange returns the old value: false on the first try, which starts the clocks, and
        // true on a later one, which leaves them running.
        if (!std::exchange(_hasClocks, true)) {
            BackendAPI::StartClock();
            GlobalChrono::Start();
        }
        DeepLinkManager::Instance();
        MultiTouchBlocker::Instance();
        // The game can be played without anybody counting it.
        co_await TrackingManager::Instance()
            .InitializeAsync()
            .DoOnError([](const std::exception_ptr& error) { LogError("tracking", error); })
            .Catch([] { return ReturnUnit(); })
            .DefaultIfEmpty({});
    }

    Flow<Unit> Enter(std::string scene)
    {
        // A repeated try finds the sound object of the earlier one and doesn't create a second.
        if (!SoundPlayer::TryInstance()) Instantiate("Templates/Sound");
        SoundPlayer::Instance().ChangeBaseSFXVolume(0);  // nothing is heard before the player's own volume is known
        gv::Instance().OnLoadSaveData.OnNext();
        // Developers' scenes come back to the start, on a way that isn't over yet.
        co_await Observable::WaitForFalse(&SceneTransitionController::IsInTransition).First();
        const auto change =
            SceneTransitionController::Transition(scene, std::make_shared<FadeWhiteColorTransitionController>());
        co_await change.DefaultIfEmpty({});  // a tap may have cut the fade short
        // Ends the silence set above, so it has to follow the transition.
        StoredVolumes::Apply();
    }

    bool _hasClocks = false;
};

}

void Startup::StartGame(const std::string& entrySceneName)
{
    auto& start = Own<GameStart>();
    start.Run(entrySceneName).Subscribe().AddTo(start);
}

}
