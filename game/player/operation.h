#pragma once

#include "framework/app/behaviour.h"
#include "game/data/game_config.h"
#include "game/run/in_game_events.h"

namespace engine {
class TouchArea;
}

namespace Orvane {

class DoubleTapGesture;
class LongTapGesture;
class SingleTapGesture;
class SwipeGesture;

// Up or down only where the way is steeper than two to one.
InGameEvents::InputDirection DirectionOf(Vector2 way);

// What the player asks of his party, however he says it.
class IOperation : public BrindleBehaviour {
public:
    Subject<Unit> LeftMoveEvent, RightMoveEvent;  // to the next lane
    Subject<Unit> UpMoveEvent, DownMoveEvent;     // dash and brake
    Subject<Unit> JumpEvent;
    Subject<Unit> Chara1ChangeEvent;  // the hero on the right leads
    Subject<Unit> Chara2ChangeEvent;  // the hero on the left
    Subject<Unit> SkillEvent;
    Subject<Unit> SkillTouchEvent;  // a single tap where two fire the skill
};

// What all schemes of touches share: swipes on the open screen steer, and two taps on the ring fire the skill. While a
// finger just lies there, nobody swipes.
//
// Each gesture lies on the area in which it counts. Buttons aren't within the area of swipes, so that a thumb on one
// doesn't hold up the other thumb.
class TouchOperation : public IOperation {
public:
    using ControlType = GameConfig::ControlType;
    virtual ControlType Type() const = 0;
    bool IsLongPressed() const;

protected:
    using Direction = InGameEvents::InputDirection;

    void OnCreate() final;
    virtual void Bind() = 0;
    virtual void HandleSwipe(Direction way);

    Stream<Direction> SwipesOn(const Ref<SwipeGesture>& area);

    Ref<SwipeGesture> Swipe;
    Ref<LongTapGesture> LongTap;
    Ref<DoubleTapGesture> DoubleTap;
};

// A tap jumps wherever it falls beside the ring; a swipe that begins on the ring turns it.
class OperationScreen : public TouchOperation {
public:
    ControlType Type() const override { return ControlType::Tap; }

protected:
    void Bind() override;

private:
    Ref<SingleTapGesture> SingleTap;
    Ref<SwipeGesture> CharaChangeIcon;
};

// Buttons jump and change the hero, as soon as they are touched.
class OperationButton : public TouchOperation {
public:
    ControlType Type() const override { return ControlType::Button; }

protected:
    void Bind() override;

    Ref<TouchArea> JumpButton;
    Ref<TouchArea> CharaChangeIconTop;     // the left one
    Ref<TouchArea> CharaChangeIconBottom;  // the right one
    Ref<TouchArea> UpMoveButton;           // only where all is done by buttons
    Ref<TouchArea> DownMoveButton;
};

// Buttons also dash and brake; swipes only change the lane.
class OperationButtonMove : public OperationButton {
public:
    ControlType Type() const override { return ControlType::ButtonMove; }

protected:
    void HandleSwipe(Direction way) override;
};

// For whoever plays in a window: arrows, space, S for the skill, Q and E for the heroes.
class OperationKeyboard : public IOperation {
protected:
    void OnCreate() override;
};

}
