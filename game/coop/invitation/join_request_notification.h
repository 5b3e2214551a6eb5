#pragma once

#include <string>

#include "game/coop/invitation/polling.h"
#include "game/coop/invitation/unanswered.h"

namespace Orvane {

// Who asks to join the team that this player has made. It lasts as long as the process, and looks while home shows.
class JoinRequestNotification {
public:
    static JoinRequestNotification& Instance();

    void SetObserveTeam(const std::string& teamCode);  // until the room is left
    void SetEnable(bool isEnabled);

    bool StillAsks(const std::string& requesterID) const { return _requests.WasTaken(requesterID); }
    bool HasRequester() const { return _requests.HasNext(); }
    bool TryGetRequester(std::string& requesterID);                                           // the next who waits
    void RejectHistory(const std::string& requesterID) { _requests.ShowAgain(requesterID); }  // if he still waits then

private:
    Stream<Unit> Ask();

    std::string _teamCode;  // empty: no team is watched
    bool _isEnabled = false;
    Unanswered<std::string> _requests;
    Polling _polling{[this] { return Ask(); }};
    SerialSubscription _end;
};

}
