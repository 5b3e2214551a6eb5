/*
 * Turns values into streams and runs these one after another into one receiver. A new value, the
 * completion of an inner stream and the end of the source all lead to Work, which alone starts the
 * next stream and decides when the result is complete.
 */
#pragma once

#include <deque>

#include "engine/rx/stream.h"

namespace engine {

// One inner stream at a time, in the order of the values. Streams that are ready at once run in a loop, not in each
// other. An error of an inner stream ends the result.
template<class T>
template<class R>
Stream<R> Stream<T>::SequentialFlattenTo(Function<Stream<R>(const T&)> function) const
{
    struct Queue final : rx::Joint<R> {
        Queue(Ptr<Receiver<R>> down, Function<Stream<R>(const T&)> function)
            : rx::Joint<R>(std::move(down)), function(std::move(function))
        {
        }
        void Work()
        {
            // An inner stream that completes inside Listen comes back here. Returning leaves the
            // next value to the loop below, so many ready streams don't deepen the stack.
            if (working) return;
            working = true;
            while (!running && !waiting.empty() && this->IsOpen()) {
                const T value = std::move(waiting.front());
                waiting.pop_front();
                // Must come before Listen: a stream that completes in there clears it, and setting
                // it afterwards would block the queue for good.
                running = true;
                this->template Listen<R>(
                        function(value), [this](const R& r) { this->Emit(r); },
                        [this] {
                            running = false;
                            Work();
                        })
                    .Detach();
            }
            working = false;
            if (sourceEnded && !running && waiting.empty() && this->IsOpen()) this->Finish();
        }
        Function<Stream<R>(const T&)> function;
        std::deque<T> waiting{};
        bool running = false;
        bool working = false;
        bool sourceEnded = false;
    };
    return Stream<R>::Make([above = *this, function](const Ptr<Receiver<R>>& down) {
        const auto queue = New<Queue>(down, function);
        queue
            ->template Listen<T>(
                above,
                [q = queue.Get()](const T& value) {
                    q->waiting.push_back(value);
                    q->Work();
                },
                [q = queue.Get()] {
                    // Values may still be waiting, so Work finishes only once they have run.
                    q->sourceEnded = true;
                    q->Work();
                })
            .Detach();
    });
}

}
