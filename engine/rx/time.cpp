#include "engine/rx/time.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <mutex>
#include <queue>

#include "engine/core/log.h"
#include "engine/rx/subject.h"

namespace engine {

namespace {

// Nanoseconds: sums of frames stay exact, so that sixty sixtieths are a second.
std::int64_t Nanoseconds(double seconds) { return std::llround(std::min(seconds, 9e9) * 1e9); }
constexpr std::int64_t stepLength = 20'000'000;
constexpr std::int64_t tolerance = 1000;  // a frame's length is rounded; a timer doesn't miss it by that

// One wait. Its heap keeps it until it is due, but who gives up lets go of the chain below at once.
struct Alarm final : Counted, Upstream {
    Ptr<Receiver<std::int64_t>> down;
    std::int64_t due = 0;
    std::int64_t period = -1;  // negative: fires once
    std::int64_t fired = 0;
    std::int64_t frame = 0;  // in which it was set: it never fires in the same
    std::uint64_t order = 0;

    ~Alarm() override
    {
        if (down) down->Leave(*this);
    }
    void Drop(Link&) override { down = nullptr; }
};

struct Later {
    bool operator()(const Ptr<Alarm>& a, const Ptr<Alarm>& b) const
    {
        return a->due != b->due ? a->due > b->due : a->order > b->order;
    }
};
using Alarms = std::priority_queue<Ptr<Alarm>, std::vector<Ptr<Alarm>>, Later>;

}

struct Ticker::State {
    FrameTime time;
    std::int64_t now[2] = {};  // by clock
    std::int64_t physicsRest = 0;
    float frameDelta = 0;
    std::int64_t passes = 0;
    std::uint64_t order = 0;
    Alarms alarms[2];  // by clock
    Alarms frames;     // due counts passes
    std::uint64_t Next() { return ++order; }

    Subject<Unit> update, late, physics, end;

    std::mutex mutex;
    std::vector<std::function<void()>> posted;
};

namespace {

Ticker::State* running = nullptr;

Ticker::State& Running()
{
    if (!running) throw InvalidOperationException("no engine runs");
    return *running;
}

void Set(Alarms& alarms, const Ptr<Receiver<std::int64_t>>& down, std::int64_t due, std::int64_t period = -1)
{
    auto& state = Running();
    const auto alarm = New<Alarm>();
    alarm->down = down;
    alarm->due = due;
    alarm->period = period;
    alarm->frame = state.time.frame;
    alarm->order = state.Next();
    down->Join(*alarm);
    alarms.push(alarm);
}

// Fires what is due. What is set meanwhile waits for the next time, even if it is due already.
void Fire(Alarms& alarms, std::int64_t now, bool sameFrameToo)
{
    auto& state = Running();
    std::vector<Ptr<Alarm>> back;
    const auto last = state.order;
    while (!alarms.empty() && alarms.top()->due <= now) {
        const auto alarm = alarms.top();
        alarms.pop();
        const auto down = alarm->down;
        if (!down) continue;
        if (alarm->order > last || (!sameFrameToo && alarm->frame == state.time.frame)) {
            back.push_back(alarm);
            continue;
        }
        down->Next(alarm->fired++);
        if (alarm->period < 0) {
            down->End();
        } else if (alarm->down) {
            alarm->due = now + alarm->period - tolerance;
            alarm->order = state.Next();
            alarm->frame = state.time.frame;
            back.push_back(alarm);
        }
    }
    for (const auto& alarm : back) alarms.push(alarm);
}

}

const FrameTime& Time() { return Running().time; }
void SetTimeScale(float scale) { Running().time.scale = std::max(0.0f, scale); }
void RestartPhysicsStep() { Running().physicsRest = 0; }

Stream<std::int64_t> Interval(double delay, double period, Clock clock)
{
    return Stream<std::int64_t>::Make([=](const Ptr<Receiver<std::int64_t>>& down) {
        const auto index = static_cast<int>(clock);
        Set(Running().alarms[index], down, Running().now[index] + Nanoseconds(delay) - tolerance,
            std::max<std::int64_t>(0, Nanoseconds(period)));
    });
}

Stream<std::int64_t> Timer(double seconds, Clock clock)
{
    return Stream<std::int64_t>::Make([=](const Ptr<Receiver<std::int64_t>>& down) {
        const auto index = static_cast<int>(clock);
        Set(Running().alarms[index], down, Running().now[index] + Nanoseconds(seconds) - tolerance);
    });
}

Stream<Unit> NextFrame() { return Timer(0, Clock::Real).ToUnit(); }

Stream<Unit> Frames(int count)
{
    return Stream<std::int64_t>::Make([count](const Ptr<Receiver<std::int64_t>>& down) {
               Set(Running().frames, down, Running().passes + count + 1);
           })
        .ToUnit();
}

Stream<Unit> EndOfFrame()
{
    return Defer([] { return Running().end.First(); });
}
Stream<Unit> EveryFrame()
{
    return Defer([] { return Stream<Unit>(Running().update); });
}
Stream<Unit> EveryLateFrame()
{
    return Defer([] { return Stream<Unit>(Running().late); });
}
Stream<Unit> EveryPhysicsStep()
{
    return Defer([] { return Stream<Unit>(Running().physics); });
}

void PostToMainThread(std::function<void()> function)
{
    auto& state = Running();
    const std::lock_guard lock(state.mutex);
    state.posted.push_back(std::move(function));
}

// ---- The loop's side ----

Ticker::Ticker() : _state(std::make_unique<State>()) { running = _state.get(); }

Ticker::~Ticker()
{
    // What still waits is freed while the clock can be asked.
    for (auto* alarms : {&_state->alarms[0], &_state->alarms[1], &_state->frames}) {
        while (!alarms->empty()) {
            const auto alarm = alarms->top();
            alarms->pop();
        }
    }
    if (running == _state.get()) running = nullptr;
}

void Ticker::MakeCurrent() { running = _state.get(); }

void Ticker::BeginFrame(double seconds)
{
    auto& s = *_state;
    const auto real = Nanoseconds(std::max(0.0, seconds));
    const auto game = Nanoseconds(std::max(0.0, seconds) * s.time.scale);
    s.now[0] += game;
    s.now[1] += real;
    s.physicsRest += game;
    ++s.time.frame;
    s.time.game = static_cast<double>(s.now[0]) * 1e-9;
    s.time.real = static_cast<double>(s.now[1]) * 1e-9;
    s.time.delta = s.frameDelta = static_cast<float>(static_cast<double>(game) * 1e-9);
    s.time.unscaledDelta = static_cast<float>(static_cast<double>(real) * 1e-9);
}

bool Ticker::NextPhysicsStep()
{
    auto& s = *_state;
    // After a long stop the course doesn't run through it: a third of a second is made up for at most.
    s.physicsRest = std::min<std::int64_t>(s.physicsRest, 16 * stepLength);
    if (s.physicsRest + tolerance < stepLength) return false;
    s.physicsRest -= stepLength;
    s.time.delta = physicsStep;
    return true;
}

void Ticker::PhysicsStep() { _state->physics.OnNext(); }
void Ticker::EndPhysics()
{
    auto& s = *_state;
    s.time.delta = s.frameDelta;
    s.time.stepShare = std::clamp(static_cast<float>(s.physicsRest) / stepLength, 0.0f, 1.0f);
}

void Ticker::Update()
{
    auto& s = *_state;
    std::vector<std::function<void()>> posted;
    {
        const std::lock_guard lock(s.mutex);
        posted.swap(s.posted);
    }
    for (const auto& function : posted) {
        try {
            function();
        } catch (...) {
            LogError("posted function", std::current_exception());
        }
    }
    ++s.passes;
    s.update.OnNext();
    Fire(s.frames, s.passes, true);
    Fire(s.alarms[0], s.now[0], false);
    Fire(s.alarms[1], s.now[1], false);
}

void Ticker::LateUpdate() { _state->late.OnNext(); }
void Ticker::EndFrame() { _state->end.OnNext(); }

}
