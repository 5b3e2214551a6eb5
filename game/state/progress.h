#pragma once

#include <vector>

#include "game/data/user/user_data.h"
#include "game/state/badge_state.h"

namespace Orvane {

struct SeasonPassData;

// What follows from the player's missions, passes and badges.
namespace EtcHelper {

// Take the place of the player's missions and passes, and of the lists that the menus show. What has no master row is
// left out there and logged.
void OverwriteNewMission(const std::vector<UserMission>& missions);
void OverwriteNewSeasonPass(const std::vector<UserPass>& passes);

inline bool IsShowMission(const UserMission& mission) { return mission.MissionStatus() != MissionState::Locked; }
bool CanGrowth(const UserCharacter& userCharacter, const UserData& userData);  // its board or its level
bool ShouldShowBadge(BadgeType badgeType);                                     // on the home screen

bool IsSeasonPassNotRepeatable(const SeasonPassData& pass);
int GetCurrentTierTotalNeededPoint(const SeasonPassData& pass, int tier);  // asked by nobody yet
int GetCurrentTierNeededPoint(const SeasonPassData& pass);                 // the length of the bar,
int GetCurrentTierOwnedPoint(const SeasonPassData& pass);                  // and how much of it is filled

int GetCurrentTreasureMedalCount();  // 0 outside a treasure hunter event

}

}
