#pragma once

#include "engine/rx/stream.h"
#include "framework/names.h"

// What the game says over streams again and again.
namespace Orvane::EtcHelper {

// One unit as soon as the flag is true.
inline Stream<Unit> Flagged(const Stream<bool>& flag) { return flag.IsTrue().First().ToUnit(); }

// One unit when the source completes, with values or without.
template<class T> Stream<Unit> WaitComplete(const Stream<T>& source)
{
    return source.Filter([](const T&) { return false; }).ToUnit().Concat(ReturnUnit());
}

// One value more behind the last.
template<class T> Stream<T> EndWith(const Stream<T>& source, T value)
{
    return source.Concat(Return(std::move(value)));
}

// Once, however it ends.
template<class T> Stream<T> DoOnTerminateOrCancel(const Stream<T>& source, Function<void()> onAction)
{
    return source.Finally(std::move(onAction));
}

// Whether all are the very same object; none is not.
template<class List> bool Same(const List& pointers)
{
    for (const auto& each : pointers) {
        if (!each || each != *std::begin(pointers)) return false;
    }
    return true;
}

}
