/*
 * Keeps the list of back key targets and hands each press of the key to one of them. Targets leave
 * the list through the stream they supply themselves.
 */
#include "game/ui/back_key_manager.h"

#include <algorithm>

#include "engine/input/input.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

FIELDS(BackKeyManager)

void BackKeyManager::Add(const Ref<IBackable>& backable)
{
    if (!backable) return;
    if (backable->IsPin()) {
        // The former pinned target moves to the place just below the new one. With A pinned and B
        // after it, adding a pinned C gives B, A, C, so A is next when C leaves.
        if (const auto pinned = std::exchange(_pinedObject, backable)) {
            Remove(pinned);
            _objects.push_back(pinned);
        }
    }
    _objects.push_back(backable);
    backable->InactiveAsObservable()
        .First()
        .Subscribe([this, backable](Unit) {
            if (_pinedObject == backable) _pinedObject = {};
            Remove(backable);
        })
        .AddTo(this);
}

void BackKeyManager::Remove(const Ref<IBackable>& backable)
{
    const auto found = std::ranges::find(_objects, backable);
    if (found != _objects.end()) _objects.erase(found);
}

void BackKeyManager::OnUpdate()
{
    if (!Input::Current().IsKeyDown(Key::Escape) || _blocker || _objects.empty() || OrvaneLoading::IsNowLoading())
        return;
    // Set before subscribing, since the stream may end at once and Finally must have the last
    // word.
    _blocker = true;
    const auto target = _pinedObject ? _pinedObject : _objects.back();
    Defer([target] { return target->TryBackAsObservable(); })
        .First()
        .Finally([this] { _blocker = false; })
        .Subscribe()
        .AddTo(this);
}

}
