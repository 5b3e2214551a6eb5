#pragma once

#include <limits>
#include <optional>

#include "engine/input/gesture.h"
#include "framework/names.h"

namespace Orvane {

// A swipe counts as soon as the finger has gone far enough, while it still moves, and once for each touch. Of several
// fingers the oldest that hasn't swiped yet counts; when it has, or is lifted, the next may, from where it is then.
class SwipeGesture : public Gesture {
public:
    float MovementThreshold = 0.35f;  // centimetres

    Stream<Vector2> OnSwiped() const { return _swiped; }  // how far it had gone by then, in pixels

protected:
    void pointersPressed(const std::vector<Pointer>& pointers) override;
    void pointersUpdated(const std::vector<Pointer>& pointers) override;
    void pointersReleased(const std::vector<Pointer>& pointers) override;
    void reset() override { _waiting.clear(); }

private:
    std::vector<Pointer> _waiting;  // where each went down, or was last while another counted
    Subject<Vector2> _swiped;
};

// A tap as early as it can be told from a swipe: the finger rests for a moment, or is up again before it went far. Each
// finger taps by itself, so that two thumbs may drum.
class SingleTapGesture : public Gesture {
public:
    float RestTime = 0.06f;       // seconds
    float RestDistance = 0.1f;    // centimetres that a resting finger may tremble
    float DistanceLimit = 0.35f;  // centimetres: from there on it is a swipe

    Stream<Unit> OnTapped() const { return _tapped; }

protected:
    void pointersPressed(const std::vector<Pointer>& pointers) override;
    void pointersUpdated(const std::vector<Pointer>& pointers) override;
    void pointersReleased(const std::vector<Pointer>& pointers) override;
    void OnTimePassed() override;
    void reset() override { _fingers.clear(); }
    virtual void Tap() { _tapped.OnNext(); }

private:
    struct Finger {
        int id;
        Vector2 start;
        Vector2 rest;
        double since;  // it rests
    };

    std::vector<Finger> _fingers;  // that may still become taps
    Subject<Unit> _tapped;
};

class DoubleTapGesture : public SingleTapGesture {
public:
    DoubleTapGesture() { RestTime = std::numeric_limits<float>::infinity(); }  // who rests may still swipe

    float TimeLimit = 0.5f;  // seconds between the two

    Stream<Unit> OnFirstTapped() const { return _firstTapped; }  // whether or not another follows

protected:
    void Tap() override;

private:
    std::optional<double> _first;
    Subject<Unit> _firstTapped;
};

// A finger, or a hand, that lies on the screen.
class LongTapGesture : public LongPressGesture {
public:
    bool IsLongPressed() const { return _isLongPressed; }  // and is still there
    Stream<Unit> OnReleased() const { return _released; }  // heard by nobody yet

protected:
    void OnCreate() override;

private:
    bool _isLongPressed = false;
    int _startPointId = 0;
    Subject<Unit> _released;
};

}
