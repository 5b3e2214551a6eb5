#pragma once

#include "game/coop/session.h"
#include "game/ingame/stage_load_parameter.h"
#include "game/quest/result/quest_result_params.h"

namespace Orvane {

// How the members of a room get ready for a run: each tells whom it brings, loads, tells so and waits for the others.
// Who leaves meanwhile is waited for no longer.
class RunGathering {
public:
    static constexpr const char* Member_Property_Party = "PARTY";
    static constexpr const char* Member_Property_Resource_Loaded = "RESOURCE_LOADED";

    explicit RunGathering(SessionPtr session) : _session(std::move(session)) {}

    void TellParty() const;
    void SetLoadTemplateComplete() const;
    void ResetLoadTemplateComplete() const;  // so that the room's next run begins anew

    Stream<StageLoadParameter> Parties() const;  // of all members; it ends when each has told its own
    Stream<Unit> AreAllHere() const;             // in the same scene
    Stream<Unit> HaveAllLoaded() const;

    std::vector<ResultPlayerParam> Participants() const;  // as the result shows them

private:
    Stream<Unit> WaitForEach(Function<bool(const SessionMember&)> isSo) const;

    SessionPtr _session;
};

}
