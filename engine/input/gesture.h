#pragma once

#include <vector>

#include "engine/input/pointer.h"
#include "engine/object/component.h"
#include "engine/rx/subject.h"

namespace engine {

ENUM(GestureState, Idle, Possible, Began, Changed, Ended, Cancelled, Failed)

// Recognises a movement of the fingers that go down on its object or on what lies below it in the tree; without a
// rectangle, wherever nothing else takes them. Several gestures may follow the same finger. One that has ended, in
// whatever way, is idle again after its frame and waits for new fingers.
class Gesture : public Component {
public:
    GestureState State() const { return _state; }
    Vector2 ScreenPosition() const { return _position; }  // of the first finger, in pixels
    const std::vector<Pointer>& Pointers() const { return _pointers; }
    Stream<GestureState> OnStateChanged() const { return _changed; }

    void Follow(const Pointer& pointer);  // called by the input

protected:
    // What a kind of gesture is made of.
    virtual void pointersPressed(const std::vector<Pointer>&) {}
    virtual void pointersUpdated(const std::vector<Pointer>&) {}
    virtual void pointersReleased(const std::vector<Pointer>&) {}
    virtual void OnTimePassed() {}  // each frame
    virtual void reset() {}
    void setState(GestureState state);

    void OnUpdate() final;
    void OnDisable() final;
    static float PixelsOf(float centimetres);

private:
    GestureState _state = GestureState::Idle;
    Vector2 _position;
    std::vector<Pointer> _pointers;
    Subject<GestureState> _changed;
};

// Down and up again, as often as it says, without waiting whether more taps follow.
class TapGesture : public Gesture {
public:
    int NumberOfTapsRequired = 1;
    float TimeLimit = 0.5f;      // seconds from the first touch to the end of the last
    float DistanceLimit = 0.5f;  // centimetres

    Stream<Unit> OnTapped() const { return _tapped; }

protected:
    void pointersPressed(const std::vector<Pointer>& pointers) override;
    void pointersUpdated(const std::vector<Pointer>& pointers) override;
    void pointersReleased(const std::vector<Pointer>& pointers) override;
    void OnTimePassed() override;
    void reset() override;

private:
    bool IsTooFar() const;

    int _taps = 0;
    double _begun = 0;
    Vector2 _start;
    Subject<Unit> _tapped;
};

class LongPressGesture : public Gesture {
public:
    float TimeToPress = 0.5f;    // seconds
    float DistanceLimit = 0.5f;  // centimetres

    Stream<Unit> OnLongPressed() const { return _longPressed; }

protected:
    void pointersPressed(const std::vector<Pointer>& pointers) override;
    void pointersUpdated(const std::vector<Pointer>& pointers) override;
    void pointersReleased(const std::vector<Pointer>& pointers) override;
    void OnTimePassed() override;

private:
    double _begun = 0;
    Vector2 _start;
    Subject<Unit> _longPressed;
};

// Recognised as soon as a finger goes down.
class PressGesture : public Gesture {
public:
    Stream<Unit> OnPressed() const { return _pressed; }

protected:
    void pointersPressed(const std::vector<Pointer>& pointers) override;

private:
    Subject<Unit> _pressed;
};

// A finger that is still fast when it is lifted.
class FlickGesture : public Gesture {
public:
    float FlickTime = 0.1f;  // the last seconds, which count
    float MinDistance = 1;   // centimetres within them

    Vector2 ScreenFlickVector() const { return _flick; }
    Stream<Unit> OnFlicked() const { return _flicked; }

protected:
    void pointersPressed(const std::vector<Pointer>& pointers) override;
    void pointersUpdated(const std::vector<Pointer>& pointers) override;
    void pointersReleased(const std::vector<Pointer>& pointers) override;
    void reset() override;

private:
    struct Step {
        double time;
        Vector2 position;
    };
    void Note(Vector2 position);

    std::vector<Step> _way;
    Vector2 _flick;
    Subject<Unit> _flicked;
};

}
