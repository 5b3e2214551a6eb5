#include "game/player/operation.h"

#include "engine/input/input.h"
#include "engine/rx/time.h"
#include "engine/ui/touch_area.h"
#include "game/player/gestures.h"

namespace Orvane {

FIELDS(TouchOperation, Swipe, LongTap, DoubleTap)
FIELDS(OperationScreen, BASE(TouchOperation), SingleTap, CharaChangeIcon)
FIELDS(OperationButton, BASE(TouchOperation), JumpButton, CharaChangeIconTop, CharaChangeIconBottom, UpMoveButton,
       DownMoveButton)
FIELDS(OperationButtonMove, BASE(OperationButton))
FIELDS(OperationKeyboard)

InGameEvents::InputDirection DirectionOf(Vector2 way)
{
    using enum InGameEvents::InputDirection;
    const float steep = 2 * std::abs(way.x);
    if (way.y > steep) return Up;
    if (way.y < -steep) return Down;
    return way.x > 0 ? Right : Left;
}

// ---- Touches ----

bool TouchOperation::IsLongPressed() const { return LongTap->IsLongPressed(); }

void TouchOperation::OnCreate()
{
    SwipesOn(Swipe).Subscribe([this](Direction way) { HandleSwipe(way); }).AddTo(this);
    DoubleTap->OnTapped().Subscribe([this](Unit) { SkillEvent.OnNext(); }).AddTo(this);
    DoubleTap->OnFirstTapped().Subscribe([this](Unit) { SkillTouchEvent.OnNext(); }).AddTo(this);
    Bind();
}

Stream<InGameEvents::InputDirection> TouchOperation::SwipesOn(const Ref<SwipeGesture>& area)
{
    return area->OnSwiped().Filter([this](Vector2) { return !IsLongPressed(); }).Map(DirectionOf);
}

void TouchOperation::HandleSwipe(Direction way)
{
    switch (way) {
        case Direction::Left:
            return LeftMoveEvent.OnNext();
        case Direction::Right:
            return RightMoveEvent.OnNext();
        case Direction::Up:
            return UpMoveEvent.OnNext();
        case Direction::Down:
            return DownMoveEvent.OnNext();
    }
}

void OperationScreen::Bind()
{
    SingleTap->OnTapped().Subscribe([this](Unit) { JumpEvent.OnNext(); }).AddTo(this);
    SwipesOn(CharaChangeIcon)
        .Subscribe([this](Direction way) {
            if (way == Direction::Right) Chara1ChangeEvent.OnNext();
            if (way == Direction::Left) Chara2ChangeEvent.OnNext();
        })
        .AddTo(this);
}

void OperationButton::Bind()
{
    const auto bind = [this](const Ref<TouchArea>& button, Subject<Unit>& event) {
        if (button) button->OnPointerDown().Subscribe([&event](const auto&) { event.OnNext(); }).AddTo(this);
    };
    bind(JumpButton, JumpEvent);
    bind(UpMoveButton, UpMoveEvent);
    bind(DownMoveButton, DownMoveEvent);
    bind(CharaChangeIconTop, Chara2ChangeEvent);
    bind(CharaChangeIconBottom, Chara1ChangeEvent);
}

void OperationButtonMove::HandleSwipe(Direction way)
{
    if (way == Direction::Left || way == Direction::Right) OperationButton::HandleSwipe(way);
}

// ---- Keys ----

void OperationKeyboard::OnCreate()
{
    constexpr double Rest = 0.04;  // seconds in which a bouncing key counts once
    const auto pressed = [](Key key) {
        return Input::Current().keyPressed.Filter([key](Key now) { return now == key; });
    };
    const auto bind = [this](const Stream<Key>& key, Subject<Unit>& event) {
        key.Subscribe([&event](Key) { event.OnNext(); }).AddTo(this);
    };
    bind(pressed(Key::Left).ThrottleFirst(Rest), LeftMoveEvent);
    bind(pressed(Key::Right).ThrottleFirst(Rest), RightMoveEvent);
    bind(pressed(Key::Up).ThrottleFirst(Rest), UpMoveEvent);
    bind(pressed(Key::Down).ThrottleFirst(Rest), DownMoveEvent);
    bind(pressed(Key::Space).ThrottleFirst(Rest), JumpEvent);
    bind(pressed(Key::S), SkillEvent);
    bind(pressed(Key::Q), Chara2ChangeEvent);
    bind(pressed(Key::E), Chara1ChangeEvent);
}

}
