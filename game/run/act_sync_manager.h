#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// A member of a run, as the acts know him.
class IActSyncAgent {
public:
    virtual ~IActSyncAgent() = default;
    virtual std::string AgentID() const = 0;
    virtual int CurrentActIndex() const = 0;
    virtual void StartSync(int index) = 0;  // tells all members that he has come so far
};

// Lets all members begin the next step of an act together: each tells that he has arrived, then waits for the others.
// Who leaves holds nobody up, and whoever has kept them waiting once isn't waited for again.
class ActSyncManager {
public:
    using Agents = std::vector<IActSyncAgent*>;  // those who are there; one's own first

    explicit ActSyncManager(std::function<Agents()> agents) : _agents(std::move(agents)) {}
    void Sync();
    Stream<Unit> OnCompleteSync();  // once

private:
    Agents Awaited() const;
    bool IsComplete() const;
    void GiveUpWhoIsLate();

    std::function<Agents()> _agents;
    std::set<std::string> _givenUp;
    int _currentIndex = 0;
};

}
