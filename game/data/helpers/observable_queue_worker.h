#pragma once

#include <deque>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// Runs jobs one after another: each begins when the stream of the one before has ended, well or badly.
class ObservableQueueWorker {
public:
    void Enqueue(Function<Stream<Unit>()> asyncAction);
    void Dispose() { life.Dispose(); }  // ends the running job; those that wait never begin

private:
    void SubscribeNext();

    std::deque<Function<Stream<Unit>()>> _eventQueue;
    bool _running = false;
    bool _starting = false;

public:
    Life life;  // dies first: what it ends looks at the rest
};

}
