#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "framework/names.h"

// Ways out of wherever the player is, and the texts that the account service keeps for them.
namespace Orvane::EtcHelper {

Stream<Unit> TransitionToTitle();            // through the caution; fails while another change of scene is under way
Subscription TransitionToStore();            // where the newest version of the game is
void OpenStore(const std::string& address);  // and says so where nothing opens it

Stream<std::string> GetTitleDataJSON(const std::string& key);  // a missing one is an error
Stream<std::map<std::string, std::string>> GetTitleDataJSON(std::vector<std::string> keys);

}
