/*
 * Keeps waiting jobs in a queue and starts the next from the end of the running one. A job that
 * ends within its own Subscribe is handled by the loop, not by deeper and deeper calls.
 */
#include "game/data/helpers/observable_queue_worker.h"

namespace Orvane {

void ObservableQueueWorker::Enqueue(Function<Stream<Unit>()> asyncAction)
{
    _eventQueue.push_back(std::move(asyncAction));
    SubscribeNext();
}

void ObservableQueueWorker::SubscribeNext()
{
    if (_starting) return;  // a job that ended at once; the loop goes on with the next
    _starting = true;
    while (!_running && !_eventQueue.empty() && !life.IsOver()) {
        const auto job = std::move(_eventQueue.front());
        _eventQueue.pop_front();
        // Set before subscribing, since a job may end at once and clear it; set afterwards, it
        // would stay true and block the queue.
        _running = true;
        Defer(job)
            .Finally([this] {
                _running = false;
                SubscribeNext();
            })
            .Subscribe()
            .AddTo(this);
    }
    _starting = false;
}

}
