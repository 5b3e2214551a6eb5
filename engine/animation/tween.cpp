/*
 * Moves values over time, once a frame. Tweens hands the frame's seconds to the active tweens that
 * no sequence owns; Advance adds them up, MoveTo turns the sum into a place within the present
 * loop, and Put shows it. A natural end passes through Finish into Kill, where the callbacks are
 * let go. A Sequence is itself a tween whose Put moves its parts, so they follow its clock and not
 * their own.
 */
#include "engine/animation/tween.h"

#include <algorithm>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/core/log.h"

namespace engine {

class Tweens {
public:
    Tweens()
    {
        EveryFrame().Subscribe([this](Unit) { Advance(); }).AddTo(life);
    }
    ~Tweens()
    {
        // Who waits for one may hold it: both would stay for ever.
        for (const auto& tween : _all) tween->Forget();
    }
    void Add(const Ptr<Tween>& tween) { _all.push_back(tween); }

    Life life;

private:
    void Advance()
    {
        // In the order of Clock's values, which pick one of them below.
        const float seconds[] = {Time().delta, Time().unscaledDelta};
        // The count is taken beforehand: a tween made by a callback joins the list now and moves
        // from the next frame on.
        for (std::size_t i = 0, count = _all.size(); i < count; ++i) {
            const auto tween = _all[i];
            if (tween->_owned || !tween->_active) continue;
            try {
                tween->Advance(seconds[static_cast<int>(tween->_clock)]);
            } catch (...) {  // it would fail on each frame, and keep all behind it from moving
                LogError("tween", std::current_exception());
                tween->Kill();
            }
        }
        std::erase_if(_all, [](const auto& tween) { return tween->_owned || !tween->_active; });
    }

    std::vector<Ptr<Tween>> _all;
};

void Play(const Object* target, const Ptr<Tween>& tween)
{
    // The target's life holds the tween and ends it. With a target that is neither component nor
    // entity, it runs untied.
    auto* owner = const_cast<Object*>(target);
    if (auto* component = dynamic_cast<Component*>(owner)) {
        component->life.Add(tween);
    } else if (auto* entity = dynamic_cast<Entity*>(owner)) {
        entity->life.Add(tween);
    }
    if (tween->IsActive()) Own<Tweens>().Add(tween);
}

namespace {

// What a callback throws is logged and goes no further, so the tween runs on. An error from Begin
// or Put does reach Tweens, which kills it.
void Call(const Function<void()>& function)
{
    if (!function) return;
    try {
        const auto kept = function;  // it may replace itself
        kept();
    } catch (...) {
        LogError("tween", std::current_exception());
    }
}

}

Tween* Tween::SetEase(Ease ease) { return _ease = ease, this; }
Tween* Tween::SetDelay(float seconds) { return _delay = seconds, this; }
Tween* Tween::SetClock(Clock clock) { return _clock = clock, this; }
Tween* Tween::OnStart(Function<void()> call) { return _onStart = std::move(call), this; }
Tween* Tween::OnUpdate(Function<void()> call) { return _onUpdate = std::move(call), this; }
Tween* Tween::OnComplete(Function<void()> call) { return _onComplete = std::move(call), this; }
Tween* Tween::OnKill(Function<void()> call) { return _onKill = std::move(call), this; }
Tween* Tween::SetLoops(int count, bool backAndForth)
{
    _loops = count;
    _backAndForth = backAndForth;
    return this;
}

// The delay counts once, not for each loop: 0.5 before 3 loops of 1 second makes 3.5. For a tween
// without end, a huge number stands in.
float Tween::Duration() const { return _loops < 0 ? 1e9f : _delay + _length * static_cast<float>(_loops); }

bool Tween::Advance(float seconds)
{
    // A callback may let go of the last handle.
    const Ptr<Tween> keep(this);
    _at += seconds;
    MoveTo(_at);
    if (!_active) return false;
    // The small allowance makes up for rounding in the sum of many frames.
    if (_at < Duration() - 1e-5f) return true;
    Finish();
    return false;
}

void Tween::MoveTo(float seconds)
{
    const float since = seconds - _delay;
    if (since < 0) return;
    // Not before the delay is over, so the motion starts from the value as it is then.
    if (!std::exchange(_begun, true)) {
        Begin();
        Call(_onStart);
    }
    float within = since;
    if (_length > 0 && _loops != 1) {
        auto run = static_cast<int>(since / _length);
        // At the end of 3 loops of 2 seconds, 6 / 2 would give a fourth run. Held to the third,
        // the tween ends at 2 and not at 0.
        if (_loops > 0) run = std::min(run, _loops - 1);
        within = std::min(since - static_cast<float>(run) * _length, _length);
        // Every second run goes back: 3.5 seconds into loops of 2 is 1.5 into the second, shown as
        // 0.5.
        if (_backAndForth && run % 2 == 1) within = _length - within;
    }
    Put(std::min(within, _length));
    Call(_onUpdate);
}

void Tween::Finish()
{
    Call(_onComplete);
    if (_active) Kill();
}

void Tween::Kill()
{
    // Marked first, so a Kill from within Killed or OnKill does nothing more.
    if (!std::exchange(_active, false)) return;
    const Ptr<Tween> keep(this);
    Killed();
    Call(std::exchange(_onKill, {}));
    Forget();
}

// What the callbacks hold goes now, not with the last handle.
void Tween::Forget() { _onStart = _onUpdate = _onComplete = _onKill = {}; }

void Tween::Complete()
{
    if (!_active) return;
    if (_loops < 0) return Kill();
    const Ptr<Tween> keep(this);
    // A tween that hasn't begun does so here, so OnStart and OnUpdate are still called before
    // OnComplete.
    MoveTo(_at = Duration());
    Finish();
}

// ---- Places ----

Ptr<Tween> MoveTo(Entity& entity, const Vector3& position, float seconds)
{
    return TweenValue<Vector3>(
        &entity, [&entity] { return entity.place.position; }, position, seconds,
        [&entity](const Vector3& value) { entity.place.position = value; });
}

Ptr<Tween> ScaleTo(Entity& entity, const Vector3& scale, float seconds)
{
    return TweenValue<Vector3>(
        &entity, [&entity] { return entity.place.scale; }, scale, seconds,
        [&entity](const Vector3& value) { entity.place.scale = value; });
}

// ---- Sequences ----

Ptr<Sequence> Sequence::Make(const Object* target)
{
    const auto sequence = New<Sequence>();
    // It is in the list before it has parts. One left empty until the next frame completes there,
    // so it has to be filled before.
    Play(target, sequence);
    return sequence;
}

// The duration is read now, so delay and loops have to be set before. With a tween of 0.3 appended
// and one of 0.5 joined to it, both begin at 0 and the next is appended at 0.5.
void Sequence::Insert(float at, const Ptr<Tween>& tween)
{
    tween->_owned = true;
    _parts.push_back({at, tween, {}});
    _lastAt = at;
    _length = std::max(_length, at + tween->Duration());
}

Sequence* Sequence::Append(const Ptr<Tween>& tween) { return Insert(_length, tween), this; }
Sequence* Sequence::Join(const Ptr<Tween>& tween) { return Insert(_lastAt, tween), this; }
// Leaves _lastAt alone: a Join after it still begins with the tween before the gap.
Sequence* Sequence::AppendInterval(float seconds) { return _length += seconds, this; }
Sequence* Sequence::AppendCallback(Function<void()> call)
{
    _parts.push_back({_length, {}, std::move(call)});
    return this;
}

void Sequence::Put(float seconds)
{
    const bool again = seconds < _shown && !_backAndForth;  // the next loop
    // -1 lies before all parts, so a callback at 0 can be called again in the next loop. Running
    // backwards calls none, as no time is later than before and yet within seconds.
    const float before = again ? -1 : _shown;
    _shown = seconds;
    for (std::size_t i = 0; i < _parts.size(); ++i) {
        // A copy, since a callback may append parts or kill the sequence, which empties the list.
        const auto part = _parts[i];
        if (part.call) {
            if (part.at > before && part.at <= seconds) Call(part.call);
            continue;
        }
        if (!part.tween->_active) continue;  // what it moved is gone
        const float end = part.tween->Duration();
        const auto hasEnded = [&](float at) { return at - part.at >= end - 1e-4f; };
        // Each part is shown as long as it runs, and once more at its end.
        if ((seconds < part.at && before <= part.at) || (hasEnded(seconds) && hasEnded(before))) continue;
        part.tween->MoveTo(hasEnded(seconds) ? end : std::max(0.0f, seconds - part.at));
        // The part is only shown at its end, not finished, so the next loop can move it again.
        // That is why OnComplete is called from here, while OnKill waits until the part is killed.
        if (hasEnded(seconds)) Call(part.tween->_onComplete);
        if (!_active) return;
    }
}

void Sequence::Killed()
{
    // The parts are killed before the sequence's own OnKill is called.
    for (const auto& part : std::exchange(_parts, {})) {
        if (part.tween) part.tween->Kill();
    }
}

Stream<Unit> WaitForCompleted(const Ptr<Tween>& tween)
{
    return Stream<Unit>::Make([tween](const Ptr<Receiver<Unit>>& down) {
        // The callbacks are set on subscribing. A tween that is over by then would never call
        // them, so the stream ends at once.
        if (!tween->IsActive()) return down->End();
        tween->OnComplete([down] {
            down->Next({});
            down->End();
        });
        tween->OnKill([down] { down->End(); });
    });
}

}
