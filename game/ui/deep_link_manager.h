#pragma once

#include "framework/app/unique_component.h"

namespace Orvane {

// Takes links from outside: "skyvault://inviteteam?CODE" invites into a team. Anybody can write such a link, so the
// player is asked before it takes him from where he is.
class DeepLinkManager : public UniqueComponent<DeepLinkManager> {
public:
    std::string InviterTeamCode;  // of the last invitation, until the team's screen takes it

protected:
    void OnCreate() override;

private:
    void Open(const std::string& link);
    Flow<Unit> AskForTitle();

    bool _isAsking = false;
};

}
