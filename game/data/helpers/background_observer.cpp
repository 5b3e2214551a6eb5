/*
 * Folds focus and pause, both fed by the engine's events, into one flag. It starts false, as focus
 * begins true and pause false; losing focus or pausing is enough to make it true.
 */
#include "game/data/helpers/background_observer.h"

#include "engine/app/engine.h"
#include "engine/rx/combine.h"

namespace Orvane {

FIELDS(BackgroundObserver)

BackgroundObserver::BackgroundObserver()
    : _isBackGround(CombineLatest(_isFocus, _isPause).Map([](const std::tuple<bool, bool>& now) {
          const auto [focus, pause] = now;
          return !focus || pause;
      }))
{
    Engine::Current().focusChanged.Subscribe([this](bool focus) { _isFocus.Set(focus); }).AddTo(this);
    Engine::Current().pauseChanged.Subscribe([this](bool pause) { _isPause.Set(pause); }).AddTo(this);
}

}
