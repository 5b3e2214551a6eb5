/*
 * Feeds several streams into one receiver. The connect functions make an rx::Joint that the inlets
 * of the streams keep alive, and what the callbacks share, such as the latest values or a
 * countdown, sits behind a shared_ptr. A stream may deliver or end while it is still being
 * connected, so the loops look again before they take on the next one.
 */
#pragma once

#include <tuple>

#include "engine/rx/stream.h"

// Streams that run side by side and come together.

namespace engine {

template<class T> Stream<T> Merge(std::vector<Stream<T>> streams)
{
    return Stream<T>::Make([streams = std::move(streams)](const Ptr<Receiver<T>>& down) {
        const auto joint = New<rx::Joint<T>>(down);
        // A stream may complete inside Listen. Without the hold, a first stream that does so would
        // be the last one the joint knows of, and would end the result before the second is
        // connected.
        joint->Hold();
        for (const auto& stream : streams) {
            // An error, or a receiver that wants nothing more, can close the joint during an
            // earlier Listen. The remaining streams are then not started.
            if (!joint->IsOpen()) return;
            // A plain pointer is enough: the inlet that owns this function owns the joint too.
            joint->template Listen<T>(stream, [j = joint.Get()](const T& value) { j->Emit(value); }).Detach();
        }
        joint->Release();
    });
}
template<class T, class... More> Stream<T> Merge(const Stream<T>& first, const More&... more)
{
    // AsStream lets flows stand among the later arguments, but they must yield T as well to fit
    // into one vector.
    return Merge(std::vector<Stream<T>>{first, AsStream(more)...});
}

// Waits for all of them to complete and yields the last value of each, in order. The first error fails it, one that
// ends without a value ends it without one, and an empty list completes at once with an empty list.
template<class T> Stream<std::vector<T>> WhenAll(std::vector<Stream<T>> streams)
{
    using All = std::vector<T>;
    return Stream<All>::Make([streams = std::move(streams)](const Ptr<Receiver<All>>& down) {
        const auto joint = New<rx::Joint<All>>(down);
        const auto values = std::make_shared<std::vector<std::optional<T>>>(streams.size());
        // It starts at the full number, so no Hold is needed: of three streams, one that completes
        // while being connected leaves 2, and only the third completion reaches 0.
        const auto missing = std::make_shared<std::size_t>(streams.size());
        const auto finish = [j = joint.Get(), values] {
            All all;
            for (const auto& value : *values) {
                if (!value) return j->Finish();
                all.push_back(*value);
            }
            j->Emit(all);
            j->Finish();
        };
        // No inlet would be there to call finish. It meets no gap in the empty values, so it emits
        // an empty list and completes.
        if (streams.empty()) return finish();
        for (std::size_t i = 0; i < streams.size() && joint->IsOpen(); ++i) {
            joint
                ->template Listen<T>(
                    streams[i], [values, i](const T& value) { (*values)[i] = value; },
                    [missing, finish] {
                        if (--*missing == 0) finish();
                    })
                .Detach();
        }
    });
}
// The same for streams of any kind whose values nobody needs: one unit when all have completed, yielding or not.
Stream<Unit> WaitAll(std::vector<Stream<Unit>> streams);
template<class... T> Stream<Unit> WaitAll(const Stream<T>&... streams)
{
    // ToUnit brings streams of different types to one type, so that a single vector can hold them.
    return WaitAll(std::vector<Stream<Unit>>{streams.ToUnit()...});
}

// The first that says anything wins; the others are ended.
template<class T> Stream<T> Race(std::vector<Stream<T>> streams)
{
    return Stream<T>::Make([streams = std::move(streams)](const Ptr<Receiver<T>>& down) {
        const auto joint = New<rx::Joint<T>>(down);
        auto* j = joint.Get();
        struct State {
            std::vector<const Disposable*> inlets;  // to compare only: they may be gone
            std::optional<std::size_t> winner;
        };
        const auto state = std::make_shared<State>();
        state->inlets.resize(streams.size());
        for (std::size_t i = 0; i < streams.size() && !state->winner; ++i) {
            // The first to call this takes the win and has the other inlets dropped. Later calls
            // only compare: once stream 1 has won, stream 0 gets false and passes nothing on.
            const auto wins = [j, state, i] {
                if (!state->winner) {
                    state->winner = i;
                    // The entry is still null if stream i speaks inside its own Listen, because it
                    // is filled in only after that returns. KeepOnly then keeps the newest inlet,
                    // which is that of i, as no later stream has been connected.
                    j->KeepOnly(state->inlets[i]);
                }
                return *state->winner == i;
            };
            const auto inlet = joint->template Listen<T>(
                streams[i],
                [j, wins](const T& value) {
                    if (wins()) j->Emit(value);
                },
                [j, wins] {
                    // Completing without a value can win too, and then ends the race without one.
                    if (wins()) j->Finish();
                });
            state->inlets[i] = inlet.Running().Get();
        }
    });
}

// The latest of each whenever one speaks, once all have spoken.
template<class... T> Stream<std::tuple<T...>> CombineLatest(const Stream<T>&... streams)
{
    using All = std::tuple<T...>;
    return Stream<All>::Make([above = std::tuple(streams...)](const Ptr<Receiver<All>>& down) {
        const auto joint = New<rx::Joint<All>>(down);
        const auto latest = std::make_shared<std::tuple<std::optional<T>...>>();
        const auto tell = [j = joint.Get(), latest] {
            std::apply(
                [j](const auto&... each) {
                    // If the first stream gives 1 and 2 before the second gives 5, the only tuple
                    // so far is (2, 5); the 1 has been overwritten.
                    if ((each.has_value() && ...)) j->Emit(All(*each...));
                },
                *latest);
        };
        joint->Hold();
        // The fold connects from left to right. It needs no check in between, because Listen
        // connects nothing once the joint has ended.
        const auto listen = [&]<std::size_t... I>(std::index_sequence<I...>) {
            (joint
                 ->template Listen<T>(std::get<I>(above),
                                      [latest, tell](const T& value) {
                                          std::get<I>(*latest) = value;
                                          tell();
                                      })
                 .Detach(),
             ...);
        };
        listen(std::index_sequence_for<T...>{});
        joint->Release();
    });
}

// The same over a list of streams.
template<class T> Stream<std::vector<T>> CombineLatest(std::vector<Stream<T>> streams)
{
    using All = std::vector<T>;
    // Unlike WhenAll, an empty list of streams yields no empty list here, since only an arriving
    // value leads to Emit.
    return Stream<All>::Make([streams = std::move(streams)](const Ptr<Receiver<All>>& down) {
        const auto joint = New<rx::Joint<All>>(down);
        const auto latest = std::make_shared<std::vector<std::optional<T>>>(streams.size());
        joint->Hold();
        for (std::size_t i = 0; i < streams.size() && joint->IsOpen(); ++i) {
            joint
                ->template Listen<T>(streams[i],
                                     [j = joint.Get(), latest, i](const T& value) {
                                         (*latest)[i] = value;
                                         // Built anew for each value, so one that arrives during
                                         // the Emit changes latest but not the list being handed
                                         // down.
                                         All all;
                                         for (const auto& each : *latest) {
                                             if (!each) return;
                                             all.push_back(*each);
                                         }
                                         j->Emit(all);
                                     })
                .Detach();
        }
        joint->Release();
    });
}

}
