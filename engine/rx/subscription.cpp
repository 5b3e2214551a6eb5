#include "engine/rx/subscription.h"

#include <algorithm>

#include "engine/rx/steps.h"

namespace engine {

Subscription Subscription::Of(Function<void()> atDispose)
{
    struct Action : Disposable {
        explicit Action(Function<void()> run) : run(std::move(run)) {}
        void Dispose() override { rx::RunLast(std::exchange(run, {})); }
        bool IsDisposed() const override { return !run; }
        Function<void()> run;
    };
    return Subscription(New<Action>(std::move(atDispose)));
}

void Subscription::AddTo(Life& life) const
{
    if (_running) life.Add(_running);
}

void Life::Add(const Ptr<Disposable>& one)
{
    if (_over) return one->Dispose();
    if (one->IsDisposed()) return;
    // A button that is clicked all day adds one each time: what has ended goes before the list grows.
    if (_all.size() >= _sweepAt) {
        std::erase_if(_all, [](const auto& old) { return old->IsDisposed(); });
        _sweepAt = std::max<std::size_t>(16, _all.size() * 2);
    }
    _all.push_back(one);
}

void Life::Remove(const Subscription& one)
{
    std::erase(_all, one.Running());
    one.Dispose();
}

void Life::Clear()
{
    for (const auto& one : std::exchange(_all, {})) one->Dispose();
}

void Life::Dispose()
{
    _over = true;
    if (_pass) _pass->life = nullptr;
    Clear();
}

const Ptr<Life::Pass>& Life::Token()
{
    if (!_pass) {
        _pass = New<Pass>();
        if (!_over) _pass->life = this;
    }
    return _pass;
}

std::size_t Life::Count() const
{
    return static_cast<std::size_t>(std::ranges::count_if(_all, [](const auto& one) { return !one->IsDisposed(); }));
}

}
