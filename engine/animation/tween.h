#pragma once

#include <cstdint>

#include "engine/animation/ease.h"
#include "engine/object/entity.h"
#include "engine/rx/time.h"

namespace engine {

// A value on its way from here to there. It starts with its making and is moved once a frame. Each callback is one:
// setting it again replaces it. Killing runs OnKill; so does the natural end, after OnComplete. A tween is killed with
// its target, in time for its callbacks to use it, and when one of them throws.
//
//     ScaleTo(window, {1, 1, 1}, 0.2f)->SetEase(Ease::OutBack)->OnComplete([this] { Ready(); });
class Tween : public Disposable {
public:
    Tween* SetEase(Ease ease);  // OutQuad, if nobody says otherwise
    Tween* SetDelay(float seconds);
    Tween* SetLoops(int count, bool backAndForth = false);  // -1: without end
    Tween* SetClock(Clock clock);                           // Game, if nobody says otherwise
    Tween* OnStart(Function<void()> call);
    Tween* OnUpdate(Function<void()> call);
    Tween* OnComplete(Function<void()> call);
    Tween* OnKill(Function<void()> call);

    void Kill();      // stays where it is
    void Complete();  // jumps to its end; one without end is killed
    void Dispose() final { Kill(); }
    bool IsActive() const { return _active; }
    bool IsDisposed() const final { return !_active; }
    float Duration() const;  // with its delay and loops

protected:
    explicit Tween(float length) : _length(length) {}

    virtual void Begin() {}               // takes the value from which it starts
    virtual void Put(float seconds) = 0;  // shows its state that long after the beginning, also backwards
    virtual void Killed() {}

    Ease _ease = Ease::OutQuad;
    float _length;

private:
    friend class Tweens;
    friend class Sequence;

    bool Advance(float seconds);  // false when it is over
    void MoveTo(float seconds);
    void Finish();
    void Forget();

    Function<void()> _onStart, _onUpdate, _onComplete, _onKill;
    float _delay = 0;
    float _at = 0;
    int _loops = 1;
    Clock _clock = Clock::Game;
    bool _backAndForth = false;
    bool _begun = false;
    bool _active = true;
    bool _owned = false;  // by a sequence, which moves it
};

// Any value that can be mixed. `get` is asked when the motion begins.
template<class T> class ValueTween final : public Tween {
public:
    ValueTween(Function<T()> get, T to, float length, Function<void(const T&)> set)
        : Tween(length), _get(std::move(get)), _set(std::move(set)), _to(to)
    {
    }

private:
    void Begin() override { _from = _get(); }
    void Put(float seconds) override
    {
        const float share = Eased(_ease, _length > 0 ? seconds / _length : 1);
        if constexpr (std::is_integral_v<T>) {
            _set(share >= 1 ? _to : static_cast<T>(_from + static_cast<double>(_to - _from) * share));
        } else {
            _set(share >= 1 ? _to : T(_from + (_to - _from) * share));
        }
    }

    Function<T()> _get;
    Function<void(const T&)> _set;
    T _from{};
    T _to;
};

void Play(const Object* target, const Ptr<Tween>& tween);  // none: it lives for itself

template<class T>
Ptr<Tween> TweenValue(const Object* target, std::type_identity_t<Function<T()>> get, T to, float seconds,
                      std::type_identity_t<Function<void(const T&)>> set)
{
    const Ptr<Tween> tween = New<ValueTween<T>>(std::move(get), to, seconds, std::move(set));
    Play(target, tween);
    return tween;
}

// From a value to another that nobody else holds: counting numbers, gauges.
template<class T>
Ptr<Tween> Count(const Object* target, T from, std::type_identity_t<T> to, float seconds,
                 std::type_identity_t<Function<void(const T&)>> set)
{
    return TweenValue<T>(target, [from] { return from; }, to, seconds, std::move(set));
}

Ptr<Tween> MoveTo(Entity& entity, const Vector3& position, float seconds);  // relative to the parent
Ptr<Tween> ScaleTo(Entity& entity, const Vector3& scale, float seconds);

// Tweens one after another and side by side, as one. What is put in no longer runs by itself.
class Sequence final : public Tween {
public:
    static Ptr<Sequence> Make(const Object* target = nullptr);  // begins with the next frame

    Sequence* Append(const Ptr<Tween>& tween);
    Sequence* Join(const Ptr<Tween>& tween);  // beside the one appended last
    Sequence* AppendInterval(float seconds);
    Sequence* AppendCallback(Function<void()> call);

private:
    template<class T, class... A> friend Ptr<T> engine::New(A&&...);
    Sequence() : Tween(0) { _ease = Ease::Linear; }
    void Put(float seconds) override;
    void Killed() override;
    void Insert(float at, const Ptr<Tween>& tween);

    struct Part {
        float at;
        Ptr<Tween> tween;  // or
        Function<void()> call;
    };
    std::vector<Part> _parts;
    float _lastAt = 0;
    float _shown = -1;
};

// One unit when it completes; a tween that is killed ends it without. Ending the subscription leaves the tween alone.
// It takes the tween's OnComplete and OnKill.
Stream<Unit> WaitForCompleted(const Ptr<Tween>& tween);

}
