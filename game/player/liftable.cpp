#include "game/player/liftable.h"

#include "engine/core/exception.h"
#include "engine/rx/time.h"
#include "game/player/lifter.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(Liftable, Use, ActiveTime, BlinkTime, BlinkSpanStart, BlinkSpanEnd, ThrowCountMax, ThrowBehavior)
CALLS(Anybody, Liftable, CallLift, CallThrow)
CALLS(Owner, Liftable, OnSucceeded, OnTimeout)

namespace {

void CheckHands(const Lifter& lifter, const net::Sender& sender)
{
    if (lifter.View().Owner() != sender.number) throw InvalidOperationException("these are another's hands");
}

}

void Liftable::OnCreate()
{
    OnGroundEnterAsObservable()
        .Subscribe([this](const Vector3&) {
            if (++_groundedCount == ThrowCountMax) Timeout();
        })
        .AddTo(this);
}

void Liftable::Initialize()
{
    LetGo();
    Resume();
    _isDisplaying.Set(true);
    _isEnd = false;
    _isVirgin = true;
    _groundedCount = 0;
}

// ---- Who holds it ----

void Liftable::Lift(Orvane::Lifter& lifter)
{
    if (!_lifter && !_isEnd) Call<&Liftable::CallLift>(net::To::AllInTurn, Ref<Orvane::Lifter>(&lifter));
}

void Liftable::CallLift(const Ref<Orvane::Lifter>& lifter, const net::Sender& sender)
{
    if (!lifter || _isEnd) return;
    CheckHands(*lifter, sender);
    if (lifter->IsLifted()) return;  // they have taken something else meanwhile
    const bool isLate = std::pair(_request.time, _request.number) < std::pair(sender.time, sender.number);
    if (_lifter && isLate) return;
    LetGo();
    _lifter = lifter;
    _request = sender;
    Stop();
    _isLifted.Set(true);
    lifter->SetLiftable(this);
    if (std::exchange(_isVirgin, false)) {
        _untilBlink = ActiveTime;
        _blinkElapsed = _sinceToggle = 0;
    }
}

void Liftable::Throw(Orvane::Lifter& lifter, const ThrowInformation& info)
{
    if (_lifter.Get() == &lifter) Call<&Liftable::CallThrow>(net::To::AllInTurn, _lifter, info);
}

void Liftable::CallThrow(const Ref<Orvane::Lifter>& lifter, const ThrowInformation& info, const net::Sender& sender)
{
    if (!lifter || lifter != _lifter) return;
    CheckHands(*lifter, sender);
    Release(info);
}

// By value: whoever lets go may forget his throw at once.
void Liftable::Release(ThrowInformation info)
{
    LetGo();
    Resume();
    ThrowBehavior->Throw(info);
    _throwEvent.OnNext(info);
}

void Liftable::LetGo()
{
    const auto before = std::exchange(_lifter, {});
    if (before) before->SetLiftable({});
    _isLifted.Set(false);
}

// ---- Its end ----

void Liftable::Success()
{
    if (!IsRemote() && !_isEnd) Call<&Liftable::OnSucceeded>(net::To::AllInTurn);
}

void Liftable::Timeout()
{
    if (!IsRemote() && !_isEnd) Call<&Liftable::OnTimeout>(net::To::AllInTurn);
}

void Liftable::OnSucceeded()
{
    if (std::exchange(_isEnd, true)) return;
    _isDisplaying.Set(true);
    _successEvent.OnNext();
}

void Liftable::OnTimeout()
{
    if (std::exchange(_isEnd, true)) return;
    if (_lifter) Release({});  // it falls out of his hands
    _isDisplaying.Set(false);
    _timeOutEvent.OnNext();
}

void Liftable::OnUpdate()
{
    if (_isLifted.Value() && !_lifter) Release({});  // who held it has left the run
    if (_isVirgin || _isEnd || ActiveTime <= 0) return;
    if (_untilBlink > 0) {
        _untilBlink -= Time().delta;
    } else {
        Blink(Time().delta);
    }
}

// Faster and faster.
void Liftable::Blink(float step)
{
    const float span = BlinkSpanStart + _blinkElapsed / BlinkTime * (BlinkSpanEnd - BlinkSpanStart);
    _blinkElapsed += step;
    _sinceToggle += step;
    if (_sinceToggle < span) return;
    _sinceToggle = 0;
    _isDisplaying.Set(!_isDisplaying.Value());
    if (_blinkElapsed >= BlinkTime) Timeout();
}

}
