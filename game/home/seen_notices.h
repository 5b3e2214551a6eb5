#pragma once

#include <string>
#include <vector>

#include "game/data/server/information.h"

// Which notices the player has seen on this device.
namespace Orvane::SeenNotices {

using Notices = std::vector<Server::InformationTitleData>;

bool IsOpened(const std::string& id);
void SetOpened(const std::string& id);

void SaveLatest(const Notices& notices);  // the list has been looked at
bool HasNews(const Notices& notices);     // since then; never before the first time

}
