#pragma once

#include "engine/net/netplay.h"
#include "game/player/throw_behavior.h"

namespace Orvane {

class Lifter;

// A thing that can be picked up and thrown: a key, a cannonball. Whoever asks first gets it: requests reach all members
// in one order, so all agree who holds it.
//
//     lies free -> is held -> flies -> lies free ... until Success or Timeout, when it can't be lifted any more
//
// Its time may be limited: from the first lift on it runs, then the thing blinks, at last it vanishes.
class Liftable : public net::NetplayBehaviour {
public:
    std::string Use;              // that its bearer reads; "": the usual words
    float ActiveTime = 0;         // seconds until it blinks; 0: for ever
    float BlinkTime = 3;          // and how long it does
    float BlinkSpanStart = 0.3f;  // between two blinks
    float BlinkSpanEnd = 0.05f;
    int ThrowCountMax = 0;  // how often it may touch the ground; 0: without end

    void Initialize();  // as new, when it is used again

    void Lift(Orvane::Lifter& lifter);
    void Throw(Orvane::Lifter& lifter, const ThrowInformation& info);  // only by who holds it
    void Success();                                                    // both count on its owner's device alone
    void Timeout();
    void AllowThrow() { Stop(); }
    void Stop() { ThrowBehavior->Stop(); }
    void Resume() { ThrowBehavior->Resume(); }

    const Ref<Orvane::Lifter>& Lifter() const { return _lifter; }  // who holds it
    const Property<bool>& IsLifted() const { return _isLifted; }
    const Property<bool>& IsDisplaying() const { return _isDisplaying; }  // else its owner hides it

    const Stream<ThrowInformation>& OnThrowAsObservable() const { return _throwEvent; }  // heard by nobody yet
    const Stream<Unit>& OnTimeOutAsObservable() const { return _timeOutEvent; }          // heard by nobody yet
    const Stream<Unit>& OnSuccessAsObservable() const { return _successEvent; }          // heard by nobody yet
    const Stream<Vector3>& OnGroundEnterAsObservable() const { return ThrowBehavior->OnGroundEnterAsObservable(); }
    const Stream<Vector3>& OnGroundStayAsObservable() const { return ThrowBehavior->OnGroundStayAsObservable(); }
    const Stream<Vector3>& OnGroundExitAsObservable() const { return ThrowBehavior->OnGroundExitAsObservable(); }
    const Stream<Unit>& OnArrivalAsObservable() const { return ThrowBehavior->OnArrivalAsObservable(); }

    // ---- To all members, in one order
    void CallLift(const Ref<Orvane::Lifter>& lifter, const net::Sender& sender);
    void CallThrow(const Ref<Orvane::Lifter>& lifter, const ThrowInformation& info, const net::Sender& sender);
    void OnSucceeded();
    void OnTimeout();

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override { LetGo(); }

private:
    void LetGo();
    void Release(ThrowInformation info);
    void Blink(float step);

    Ref<Orvane::ThrowBehavior> ThrowBehavior;

    Ref<Orvane::Lifter> _lifter;
    net::Sender _request;  // that gave it to him
    Property<bool> _isLifted{false};
    Property<bool> _isDisplaying{true};
    bool _isEnd = false;
    bool _isVirgin = true;
    float _untilBlink = 0;
    float _blinkElapsed = 0;
    float _sinceToggle = 0;
    int _groundedCount = 0;
    Subject<ThrowInformation> _throwEvent;
    Subject<Unit> _timeOutEvent;
    Subject<Unit> _successEvent;
};

}
