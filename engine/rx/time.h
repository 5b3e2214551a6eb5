#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/core/fields.h"
#include "engine/rx/stream.h"

// Time as streams. Everything is counted on the engine's clock and fires on whole frames, never inside the subscribe
// call; nothing catches up on what a long frame missed.

namespace engine {

// Game follows the time scale and stands still while that is 0. Real is for what goes on while the game is paused:
// servers, downloads, sound.
ENUM(Clock, Game, Real)

struct FrameTime {
    float delta = 0;          // seconds since the last frame on the game's clock; inside a physics step, its length
    float unscaledDelta = 0;  // the same on the real clock
    double game = 0;          // seconds since the start
    double real = 0;
    std::int64_t frame = 0;
    float scale = 1;
    float stepShare = 0;  // how much of the next physics step has passed: what moves in steps is drawn between two
};
const FrameTime& Time();
void SetTimeScale(float scale);  // physics steps come more rarely then; each stays as long as it is

constexpr float physicsStep = 0.02f;  // seconds
void RestartPhysicsStep();            // the next one is due a whole step from now

Stream<std::int64_t> Timer(double seconds, Clock clock = Clock::Game);                  // 0, once
Stream<std::int64_t> Interval(double delay, double period, Clock clock = Clock::Game);  // 0, 1, 2...

Stream<Unit> NextFrame();        // once, in the next frame's update
Stream<Unit> Frames(int count);  // once, on the update pass number count + 1 from now
Stream<Unit> EndOfFrame();       // once, when all of this frame is done
Stream<Unit> EveryFrame();
Stream<Unit> EveryLateFrame();
Stream<Unit> EveryPhysicsStep();

// What the function returns, each frame.
template<class F, class T = std::remove_cvref_t<std::invoke_result_t<F&>>> Stream<T> Poll(F function)
{
    return EveryFrame().Map([f = std::move(function)](Unit) mutable { return f(); });
}

// Runs the function on the next frame. The only thing here that other threads may call.
void PostToMainThread(std::function<void()> function);

// ---- What Stream has for time ----

template<class T> Stream<T> Stream<T>::Delay(double seconds) const
{
    return FlatMap([seconds](const T& value) { return Timer(seconds).To(value); });
}
template<class T> Stream<T> Stream<T>::DelayFrames(int frames) const
{
    return FlatMap([frames](const T& value) { return Frames(frames).To(value); });
}
template<class T> Stream<T> Stream<T>::ThrottleFirst(double seconds) const
{
    return LiftFresh<T>([seconds] {
        return [next = -1e300, seconds](auto& self, const T& value) mutable {
            if (Time().game < next) return;
            next = Time().game + seconds;
            self.Emit(value);
        };
    });
}
template<class T> Stream<T> Stream<T>::ThrottleFirstFrame(int frames) const
{
    return LiftFresh<T>([frames] {
        return [next = std::int64_t{-1}, frames](auto& self, const T& value) mutable {
            if (Time().frame < next) return;
            next = Time().frame + frames + 1;
            self.Emit(value);
        };
    });
}
template<class T> Stream<T> Stream<T>::Timeout(double seconds) const
{
    return Make([above = *this, seconds](const Ptr<Receiver<T>>& down) {
        const auto joint = New<rx::Joint<T>>(down);
        auto* j = joint.Get();
        const auto clock = std::make_shared<Subscription>();
        *clock = joint->template Listen<std::int64_t>(
            Timer(seconds, Clock::Real),
            [j](std::int64_t) { j->Finish(std::make_exception_ptr(TimeoutException("The operation has timed out."))); },
            [] {});
        joint
            ->template Listen<T>(
                above,
                [j, clock](const T& value) {
                    clock->Dispose();
                    j->Emit(value);
                },
                [j] { j->Finish(); })
            .Detach();
    });
}

// Drives all of the above. The engine owns it and calls it.
class Ticker {
public:
    Ticker();
    ~Ticker();
    Ticker(const Ticker&) = delete;
    Ticker& operator=(const Ticker&) = delete;

    void MakeCurrent();  // each engine has its own
    void BeginFrame(double seconds);
    bool NextPhysicsStep();  // true as long as one is due; the time is the step's meanwhile
    void PhysicsStep();
    void EndPhysics();
    void Update();  // posted functions, ticks, timers
    void LateUpdate();
    void EndFrame();

    struct State;

private:
    std::unique_ptr<State> _state;
};

}
