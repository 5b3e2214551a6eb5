#pragma once

// What developers' tools ask of the game, which doesn't know them: `Own<DeveloperSwitches>()`. All off without them.
namespace Orvane {

struct DeveloperSwitches {
    bool IsIgnoreAPI = false;  // a team's quest starts without asking the server
};

}
