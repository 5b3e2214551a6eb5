#include "game/run/run_controls.h"

#include <algorithm>

#include "engine/input/gesture.h"
#include "framework/prefs/player_prefs.h"
#include "game/player/operation.h"
#include "game/run/run_coordinator.h"
#include "game/state/gv.h"
#include "game/ui/fader.h"

namespace Orvane {

void RunControls::Begin()
{
    ChooseScheme();
    WatchFlicks();
    WatchFades();
}

// ---- What the player does ----

bool RunControls::IsListening() const { return !_run.IsPause.Value() && !_run.IsStopMotion.Value(); }

void RunControls::ChooseScheme()
{
    constexpr int Default = static_cast<int>(GameConfig::ControlType::Button);
    _operationType = GameConfig::ControlType{PlayerPrefsStaticInstance::GetInt(gv::ControlTypeKey, Default)};
    for (const auto& scheme : World::Current().FindAll<TouchOperation>()) {
        const bool isChosen = scheme->Type() == _operationType;
        scheme->SetActive(isChosen);
        if (!isChosen) continue;
        _operation = scheme;
        SubscribeOperation(*scheme);
    }
    if (const auto keyboard = World::Current().Find<OperationKeyboard>()) SubscribeOperation(*keyboard);
}

void RunControls::SubscribeOperation(IOperation& operation)
{
    using enum InGameEvents::InputDirection;
    const auto pass = [this](const Stream<Unit>& command, auto& event, auto... value) {
        command
            .Subscribe([this, &event, value...](Unit) {
                if (IsListening()) event.OnNext(value...);
            })
            .AddTo(&_run);
    };
    auto& events = _run.Events;
    pass(operation.LeftMoveEvent, events.SwipeEvent, Left);
    pass(operation.RightMoveEvent, events.SwipeEvent, Right);
    pass(operation.UpMoveEvent, events.SwipeEvent, Up);
    pass(operation.DownMoveEvent, events.SwipeEvent, Down);
    pass(operation.JumpEvent, events.JumpEvent);
    pass(operation.Chara1ChangeEvent, events.CharaChangeEvent, Right);
    pass(operation.Chara2ChangeEvent, events.CharaChangeEvent, Left);
    pass(operation.SkillEvent, events.SkillEvent);
}

void RunControls::WatchFlicks()
{
    const auto flick = World::Current().Find<FlickGesture>();
    if (!flick || !_operation) return;
    flick->OnFlicked()
        .Subscribe([this, flick](Unit) {
            if (!IsListening() || _operation->IsLongPressed()) return;
            _run.Events.FlickEvent.OnNext(DirectionOf(flick->ScreenFlickVector()));
        })
        .AddTo(&_run);
}

// ---- What he sees ----

namespace {

using Fade = InGameEvents::FadeParameter;

// Whoever swipes meanwhile is heard.
Flow<Unit> Flash(Ref<Fader> screen, Fade flash)
{
    const float bright = flash.FadeColor.a;
    screen->Reset();
    co_await EndOfFrame();
    const auto coming = screen->Fade(0, bright, flash.FadeInTime, flash.FadeColor, false);
    screen->LetThrough();
    co_await coming;
    co_await screen->Fade(bright, 0, flash.FadeOutTime, flash.FadeColor, false);
}

}

void RunControls::WatchFades()
{
    const auto faders = World::Current().FindAll<Fader>();
    const auto found = std::ranges::find(faders, "WhiteFader", [](const auto& one) { return one->Self().Name(); });
    if (found == faders.end()) return;
    const auto screen = *found;
    auto& events = _run.Events;
    events.FadeInEvent.Subscribe([screen](const Fade& fade) { (void)screen->FadeIn(fade.FadeInTime, fade.FadeColor); })
        .AddTo(&_run);
    events.FadeOutEvent
        .Subscribe([screen](const Fade& fade) { (void)screen->FadeOut(fade.FadeInTime, fade.FadeColor); })
        .AddTo(&_run);
    events.CrossFadeEvent.Subscribe([screen](const Fade& fade) { screen->CrossFade(fade.FadeColor, fade.FadeInTime); })
        .AddTo(&_run);
    events.Flash.SwitchMap([screen](const Fade& flash) { return Flash(screen, flash); }).Subscribe().AddTo(&_run);
}

}
