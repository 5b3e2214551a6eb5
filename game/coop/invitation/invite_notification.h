#pragma once

#include <string>

#include "game/coop/invitation/polling.h"
#include "game/coop/invitation/unanswered.h"

namespace Orvane {

struct InviteData {
    std::string TeamCode;
    std::string BackendID;  // of who invites
};

// Which teams this player is invited to. It lasts as long as the process, and looks while home shows.
class InviteNotification {
public:
    static InviteNotification& Instance();

    void SetEnable(bool isEnabled) { _polling.SetEnable(isEnabled); }
    bool TryGetRequester(InviteData& invite);  // the next that waits
    void ShowAgain(const std::string& teamCode) { _invitations.ShowAgain(teamCode); }

    // Either way the server forgets the invitation. Who accepts it joins the team by himself.
    Stream<Unit> Accept(std::string teamCode) { return Answer(std::move(teamCode), true); }
    Stream<Unit> Denial(std::string teamCode) { return Answer(std::move(teamCode), false); }

private:
    Stream<Unit> Ask();
    Stream<Unit> Answer(std::string teamCode, bool isAccepted);

    Unanswered<InviteData, &InviteData::TeamCode> _invitations;
    Polling _polling{[this] { return Ask(); }};
};

}
