#pragma once

#include <vector>

#include "engine/core/fields.h"
#include "engine/object/object.h"
#include "engine/rx/flow.h"
#include "engine/rx/subject.h"
#include "framework/names.h"

namespace engine {
class Button;
}

namespace Orvane {

// What a button is for, and so which sound its tap makes.
ENUM(MenuButtonType, GameStart, Ok, Cancel, Gacha_10, OpenWindow, CloseWindow, Common, Return, Tab, Matching, None)

// What a button does: a function that yields a stream or a flow, which is done when that has completed, or nothing.
class ButtonAction {
public:
    template<class F>
        requires std::is_invocable_v<F&>
    ButtonAction(F action)
        : _run([action = std::move(action)]() mutable -> Stream<Unit> {
              if constexpr (std::is_void_v<std::invoke_result_t<F&>>) {
                  action();
                  return {};
              } else {
                  return AsStream(action()).ToUnit();
              }
          })
    {
    }
    Stream<Unit> operator()() const { return _run(); }

private:
    Function<Stream<Unit>()> _run;
};

// Buttons that share a block exclude each other: while the action of one runs, none of them can be pressed. The block
// holds what it runs, so an action outlives the binding that started it, but not the screen that owns the block.
class ButtonBlock {
public:
    Property<bool> Block{true};  // true: the buttons may be pressed

    // Does nothing while something runs. The block is free again when all actions have ended, however they end.
    void Run(const std::vector<ButtonAction>& actions);

private:
    Life _running;
};

// `BindToOnClick(OkButton, ButtonBlock(), MenuButtonType::Ok, [this] { return Buy(); }).AddTo(this);`
// With a condition the button can be pressed only while that holds too.
Subscription BindToOnClick(const Ref<Button>& button, ButtonBlock& block, MenuButtonType type, ButtonAction action);
Subscription BindToOnClick(const Ref<Button>& button, ButtonBlock& block, const Stream<bool>& otherCondition,
                           MenuButtonType type, ButtonAction action);

void PlayMenuSFX(MenuButtonType type);

// ---- Taps that say more ----

// Held for so long; again after the finger is up.
Stream<Unit> OnLongTapAsObservable(const Ref<Button>& button, float pressSeconds);
// Clicks, of which only the first within the time counts, and none that ends a long press.
Stream<Unit> OnClickAsObservableSafety(const Ref<Button>& button, float duplicateSafetySeconds,
                                       float pressSafetySeconds);
// Each time a finger comes down, at most once within the time.
Stream<Unit> OnButtonDownObservable(const Ref<Button>& button, float throttleSeconds);

}
