/*
 * Turns clicks into actions that exclude each other, and offers streams for special taps. A click
 * passes the check for early presses, then goes to ButtonBlock::Run, which lowers Block until the
 * actions have ended. Bound buttons listen to Block, so they lock and unlock together.
 */
#include "game/ui/button_block.h"

#include <utility>

#include "engine/core/log.h"
#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "engine/ui/button.h"
#include "game/sound/sound_player.h"

namespace Orvane {

void ButtonBlock::Run(const std::vector<ButtonAction>& actions)
{
    if (!Block.Value()) return;
    // Lowered before anything starts, so an action that causes another click finds the block
    // taken.
    Block.Set(false);
    std::vector<Stream<Unit>> running;
    // Defer holds each action back until Merge subscribes to it.
    for (const auto& action : actions) running.push_back(engine::Defer([action] { return action(); }));
    // Each failure is its own: the block waits for the others all the same.
    for (auto& stream : running) {
        stream = stream.CatchAll([](const std::exception_ptr& error) -> std::optional<Stream<Unit>> {
            LogError("button", error);
            return Stream<Unit>();
        });
    }
    Merge(std::move(running)).Finally([this] { Block.Set(true); }).Subscribe().AddTo(_running);
}

namespace {

// A finger that comes down before the player can have seen the button was meant for what stood there before.
class Sight {
public:
    void Begin() { _since = Time().real; }
    // A button that appears at 10.0 ignores a press at 10.2 and takes one at 10.3.
    void Press() { _isEarly = Time().real - _since < 0.25; }
    // Reading clears the mark, so an early press costs one click at most.
    bool TakesClick() { return !std::exchange(_isEarly, false); }

private:
    // The button may be showing already when it is bound, and then no activation comes to set
    // this.
    double _since = Time().real;
    bool _isEarly = false;
};

// The button follows `usable`, and its clicks run the actions.
Subscription Bind(const Ref<Button>& button, ButtonBlock& block, const Stream<bool>& usable,
                  std::vector<ButtonAction> actions)
{
    const auto life = std::make_shared<Life>();
    usable
        .Subscribe([button](bool on) {
            if (button) button->SetInteractable(on);
        })
        .AddTo(*life);
    const auto sight = std::make_shared<Sight>();
    button->Self().Activated().Subscribe([sight](Unit) { sight->Begin(); }).AddTo(*life);
    button->OnPointerDown().Subscribe([sight](const PointerEvent&) { sight->Press(); }).AddTo(*life);
    // The block is held by reference and must outlive this subscription.
    button->OnClick()
        .Subscribe([&block, sight, actions = std::move(actions)](Unit) {
            if (sight->TakesClick()) block.Run(actions);
        })
        .AddTo(*life);
    return Subscription::Of([life] { life->Dispose(); });
}

}

Subscription BindToOnClick(const Ref<Button>& button, ButtonBlock& block, MenuButtonType type, ButtonAction action)
{
    return Bind(button, block, block.Block, {[type] { PlayMenuSFX(type); }, std::move(action)});
}

Subscription BindToOnClick(const Ref<Button>& button, ButtonBlock& block, const Stream<bool>& otherCondition,
                           MenuButtonType type, ButtonAction action)
{
    // Nothing comes out until both sides have given a value, so a silent condition leaves the
    // button as it was.
    const auto both = CombineLatest<bool, bool>(block.Block, otherCondition).Map([](const auto& all) {
        return std::get<0>(all) && std::get<1>(all);
    });
    return Bind(button, block, both, {std::move(action), [type] { PlayMenuSFX(type); }});
}

void PlayMenuSFX(MenuButtonType type)
{
    // In the order of MenuButtonType, whose value is the index: Tab is 8 and takes the ninth name.
    // A new type needs its sound at the same place.
    static constexpr const char* sounds[] = {"se_menu_game_start",      "se_menu_tap_ok",      "se_menu_tap_cancel",
                                             "se_menu_tap_gacha_10ren", "se_menu_window_open", "se_menu_window_close",
                                             "se_menu_tap_common",      "se_menu_tap_return",  "se_menu_tap_tab",
                                             "se_menu_tap_matching"};
    if (type == MenuButtonType::None) return;
    const auto index = static_cast<std::size_t>(type);
    SoundPlayer::Instance().PlaySFX(index < std::size(sounds) ? sounds[index] : "se_menu_tap_ok");
}

namespace {

Stream<Unit> Released(const Ref<Button>& button)
{
    // A finger that slides off the button counts as lifted.
    return Merge(button->OnPointerUp(), button->OnPointerExit()).ToUnit();
}

}

Stream<Unit> OnLongTapAsObservable(const Ref<Button>& button, float pressSeconds)
{
    // With 0.5 seconds, a finger lifted after 0.3 ends the timer without a value. Real time lets
    // it run on while the game's time stands still.
    return button->OnPointerDown().SwitchMap(
        [=](const PointerEvent&) { return Timer(pressSeconds, Clock::Real).ToUnit().TakeUntil(Released(button)); });
}

Stream<Unit> OnClickAsObservableSafety(const Ref<Button>& button, float duplicateSafetySeconds,
                                       float pressSafetySeconds)
{
    return button->OnPointerDown()
        .SwitchMap([=](const PointerEvent&) {
            // An early release ends the timer without a value, which leaves the click stream open
            // for the click that follows. If the timer fires first, the click stream closes and
            // that press gives no click.
            const auto held = Timer(pressSafetySeconds, Clock::Real).TakeUntil(Released(button));
            return button->OnClick().TakeUntil(held);
        })
        .ThrottleFirst(duplicateSafetySeconds);
}

Stream<Unit> OnButtonDownObservable(const Ref<Button>& button, float throttleSeconds)
{
    return button->OnPointerDown().ToUnit().ThrottleFirst(throttleSeconds);
}

}
