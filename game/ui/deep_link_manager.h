#pragma once

#include "framework/app/unique_component.h"

namespace Orvane {

// Takes links from outside: "skyvault://inviteteam?CODE" invites into a team. Anybody can write such a link, so the
// player is asked before it takes him anywhere.
class DeepLinkManager : public UniqueComponent<DeepLinkManager> {
public:
    std::string InviterTeamCode;  // of the last invitation, until home takes it

    Flow<std::string> TakeInvitation();  // the code of a team that the player wants to join, if there is one

protected:
    void OnCreate() override;

private:
    void Open(const std::string& link);
    Flow<Unit> AskForTitle();

    bool _isAsking = false;
    bool _isAgreed = false;  // he has said so before he went to the title
};

}
