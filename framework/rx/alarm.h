#pragma once

#include "engine/rx/time.h"
#include "framework/names.h"

// The game's timers, on its scaled time. Frames are counted in update passes from the subscription on.
namespace Brindle::Host::Alarm {

inline Stream<std::int64_t> Timer(float seconds) { return engine::Timer(seconds); }
inline Stream<std::int64_t> Snooze(float second) { return engine::Interval(second, second); }
inline Stream<std::int64_t> Snooze(float delay, float second) { return engine::Interval(delay, second); }
Stream<Unit> Delay(int frames);  // a negative count throws here
inline Stream<Unit> NextFrame() { return Delay(1); }

}

// The same after each value of a stream: one alarm for each, side by side.
namespace Brindle::Host::AlarmExtensions {

template<class T> Stream<std::int64_t> Timer(const Stream<T>& source, float seconds)
{
    return source.FlatMap([seconds](const T&) { return Alarm::Timer(seconds); });
}
template<class T> Stream<Unit> Delay(const Stream<T>& source, int frames)
{
    return source.FlatMap([frames](const T&) { return Alarm::Delay(frames); });
}
template<class T> Stream<Unit> NextFrame(const Stream<T>& source) { return Delay(source, 1); }

}
