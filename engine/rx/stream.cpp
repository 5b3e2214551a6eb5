/*
 * Ends chains and keeps the books on who is connected to whom. A joint tracks its inlets and
 * finishes once none is left and nothing holds it; a subject's listeners sit in numbered places.
 * Callbacks may re-enter almost anywhere, so lists are changed or moved out before anybody is
 * called.
 */
#include "engine/rx/stream.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/rx/combine.h"
#include "engine/rx/subject.h"

namespace engine {

namespace rx {

void ReportUnhandled(const std::exception_ptr& error) { LogError("stream", error); }
void ReportSubscriber(const std::exception_ptr& error) { LogError("subscriber", error); }

void RunLast(const Function<void()>& function)
{
    try {
        if (function) function();
    } catch (...) {
        ReportSubscriber(std::current_exception());
    }
}

// An error that nobody handles is logged as unhandled; what a handler throws is logged as the
// subscriber's, and goes no further.
void TellEnd(const Function<void(const std::exception_ptr&)>& error, const Function<void()>& completed,
             const std::exception_ptr& end)
{
    try {
        if (!end) {
            if (completed) completed();
        } else if (error) {
            error(end);
        } else {
            ReportUnhandled(end);
        }
    } catch (...) {
        ReportSubscriber(std::current_exception());
    }
}

// ---- Where several streams run into one ----

void JointBase::Enter(Link& inlet) { _inlets.push_back(&inlet); }
void JointBase::Exit(Link& inlet) { std::erase(_inlets, &inlet); }

// The inlet leaves first, or the idle check would still count it. A given `completed` replaces
// that check: Concat uses it to listen to its next stream.
void JointBase::End(Link& inlet, const std::exception_ptr& error, const Function<void()>& completed)
{
    Exit(inlet);
    try {
        if (error) {
            Finish(error);
        } else if (completed) {
            completed();
        } else {
            FinishIfIdle();
        }
    } catch (...) {
        Finish(std::current_exception());
    }
}

void JointBase::FinishIfIdle()
{
    if (_inlets.empty() && !_held) Finish();
}

// Null keeps the newest inlet. Stopping one may remove others, so this walks a copy and looks each
// pointer up before using it.
void JointBase::KeepOnly(const Disposable* one)
{
    const auto all = _inlets;
    for (Link* inlet : all) {
        if (inlet != (one ? one : all.back()) && std::ranges::find(_inlets, inlet) != _inlets.end()) inlet->Stop();
    }
}

void JointBase::Release()
{
    --_held;
    FinishIfIdle();
}

void JointBase::OnStop()
{
    while (!_inlets.empty()) {
        Link* last = _inlets.back();
        _inlets.pop_back();
        last->Stop();
    }
}

// ---- Who listens to a subject ----

Listeners::~Listeners()
{
    for (const auto& listener : _all) {
        if (listener) listener->Leave(*this);
    }
}

bool Listeners::Add(const Ptr<Listener>& one)
{
    if (_ended) {
        one->End(_error);
        return false;
    }
    one->Join(*this, static_cast<std::uint32_t>(_all.size()));
    _all.push_back(one);
    return true;
}

// Who subscribes from inside these calls finds `_ended` set and is told the end by Add.
void Listeners::EndAll(const std::exception_ptr& error)
{
    if (std::exchange(_ended, true)) return;
    _error = error;
    for (const auto& listener : std::exchange(_all, {})) {
        if (listener) listener->End(error);
    }
}

void Listeners::LeaveAll()
{
    _ended = true;
    for (const auto& listener : std::exchange(_all, {})) {
        if (listener) listener->Leave(*this);
    }
}

void Listeners::Drop(Link& below)
{
    const auto place = below.Place();
    if (place >= _all.size() || _all[place].Get() != &below) return;
    const auto gone = std::exchange(_all[place], {});  // its functions may raise or subscribe again
    ++_left;
    // Of four places, the third to fall empty causes a sweep. During delivery places must not
    // shift, as Hub::Next walks them by index.
    if (!_delivering && _left * 2 > _all.size()) Sweep();
}

void Listeners::Sweep()
{
    std::erase_if(_all, [](const auto& listener) { return !listener; });
    _left = 0;
    // Drop finds a listener by its place, so each must learn its new one.
    for (std::uint32_t i = 0; i < _all.size(); ++i) _all[i]->Join(*this, i);
}

}

Stream<Unit> ReturnUnit()
{
    static const auto unit = Return(Unit{});
    return unit;
}

// The units are swallowed and one follows on completion; an error passes without it.
Stream<Unit> WaitAll(std::vector<Stream<Unit>> streams)
{
    return Merge(std::move(streams)).Filter([](const Unit&) { return false; }).Concat(ReturnUnit());
}

}
