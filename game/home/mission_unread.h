#pragma once

#include <string>
#include <vector>

#include "game/data/master_types.h"

namespace Orvane {

// Which categories of missions have some that this device has not yet seen.
namespace MissionSaveUnreadCategory {

void CheckNewMission(const std::vector<std::string>& newMissionList);  // all that a reply told, locked ones too
bool IsCategoryNew(Models::MissionType type);
bool HasNewCategoty();
void SetCategotyFlag(Models::MissionType type);
void SetCategoryFlagDown(Models::MissionType type);

}

}
