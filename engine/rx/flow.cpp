#include "engine/rx/flow.h"

namespace engine::rx {

RoutineBase::~RoutineBase()
{
    if (_leash) _leash->Cut();
    FreeFrame();
}

void RoutineBase::EndWith(Life& owner)
{
    // The frame is only just being made: one that comes too late goes with the last who holds the flow.
    if (owner.IsOver()) {
        Close();
        return;
    }
    _leash = New<Leash>(*this);
    owner.Add(_leash);
}

void RoutineBase::OnStop()
{
    if (!_running) Resume();
}

void RoutineBase::Resume()
{
    const Ptr<RoutineBase> keep(this);
    if (IsOpen() && !_quiet) {
        _running = true;
        _frame.resume();
        _running = false;
        if (IsOpen() && !_quiet && !_frame.done()) return;  // waits again
    }
    const bool whole = Close() && !_quiet;
    if (_leash) _leash->Cut();
    FreeFrame();  // what it holds goes before its value is told
    Tell(whole && !_error, whole ? _error : std::exception_ptr{});
}

void RoutineBase::FreeFrame()
{
    if (auto frame = std::exchange(_frame, {})) frame.destroy();
}

}
