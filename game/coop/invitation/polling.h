#pragma once

#include "engine/rx/flow.h"
#include "engine/rx/time.h"
#include "framework/names.h"

namespace Orvane {

// Asks at once and then ten seconds after each answer, while it is enabled and nobody holds it. What it is told to ask
// never fails.
class Polling {
public:
    static constexpr double Pause = 10;  // seconds

    explicit Polling(Function<Stream<Unit>()> ask) : _ask(std::move(ask)) {}
    ~Polling() { life.Dispose(); }

    void SetEnable(bool isEnabled)
    {
        _isEnabled = isEnabled;
        Begin();
    }
    void Hold(bool isHeld)
    {
        _isHeld = isHeld;
        Begin();
    }

    Life life;

private:
    void Begin()
    {
        _cycle = Subscription();
        if (_isEnabled && !_isHeld) _cycle = AskAgainAndAgain().Subscribe();
    }
    Flow<Unit> AskAgainAndAgain()
    {
        for (;;) {
            co_await _ask();
            co_await Timer(Pause, Clock::Real);
        }
    }

    Function<Stream<Unit>()> _ask;
    bool _isEnabled = false;
    bool _isHeld = false;
    SerialSubscription _cycle;
};

}
