#pragma once

#include "engine/app/engine.h"
#include "engine/core/log.h"
#include "engine/rx/subject.h"

namespace engine {

// Runs the stream now and on to its end, or that of the engine, whoever still listens. Everybody who subscribes gets
// what comes of it: one value, a failure, or nothing. With the engine it ends silently, since whoever went on then
// would find no world. A failure that finds nobody listening any more is logged.
template<class T> Stream<T> RunToEnd(const Stream<T>& stream)
{
    struct Running {
        Life life;
    };
    const auto result = std::make_shared<ResultSubject<T>>();
    const auto isHandedOut = std::make_shared<bool>(false);
    stream.Finally([result] { result->Dispose(); })
        .Subscribe([result](const T& value) { result->OnNext(value); },
                   [result, isHandedOut](const std::exception_ptr& error) {
                       if (*isHandedOut && !result->HasObservers()) LogError("failed with nobody waiting", error);
                       result->OnError(error);
                   },
                   [result] { result->OnCompleted(); })
        .AddTo(Own<Running>());
    *isHandedOut = true;
    return *result;
}

}
