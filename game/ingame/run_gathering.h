#pragma once

#include <set>

#include "engine/rx/flow.h"
#include "game/result/quest_result_params.h"
#include "game/run/stage_load_parameter.h"
#include "game/session/session.h"

namespace Orvane {

// How the members of a room get ready for a run: each tells whom it brings, loads, tells so and waits for the others.
// Who leaves meanwhile is waited for no longer; who is there and never gets ready is given up, and the others run
// without him. A host like that is left, as if he were gone.
class RunGathering {
public:
    static constexpr const char* Member_Property_Party = "PARTY";
    static constexpr const char* Member_Property_Resource_Loaded = "RESOURCE_LOADED";

    // From when all have come, each has so long to load. Who hasn't by then leaves by himself, and the others wait a
    // little longer.
    static constexpr double Longest_Load = 60;
    static constexpr double Longest_Wait = 75;

    explicit RunGathering(SessionPtr session) : _session(std::move(session)) {}

    void TellParty() const;
    void SetLoadTemplateComplete() const;
    void ResetLoadTemplateComplete() const;  // so that the room's next run begins anew

    Flow<std::vector<StageLoadParameter>> Parties();  // of all members, when each has told its own
    Flow<Unit> AreAllHere();                          // in the same scene
    Flow<Unit> HaveAllLoaded();
    Flow<Unit> HaveAllSpawned(Function<bool(int)> hasSpawned);  // by their numbers

    std::vector<ResultPlayerParam> Participants() const;  // as the result shows them

    Life life;

private:
    using Question = Function<bool(const SessionMember&)>;

    Flow<Unit> WaitForEach(Question isSo, double longest);
    bool IsSoForAll(const Question& isSo) const;
    Flow<Unit> GiveUpWhoIsLate(Question isSo);

    SessionPtr _session;
    std::set<int> _givenUp;  // their numbers
};

}
