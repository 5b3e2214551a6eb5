#pragma once

#include <string>

#include "engine/core/date_time.h"
#include "engine/core/exception.h"
#include "engine/rx/stream.h"
#include "framework/names.h"

// What the player has agreed to, seen and hidden on this device.
namespace Orvane {

namespace UserConfig {

bool IsTermOfServiceAgreed();
void AgreeTermsOfService();
void ResetTermOfServiceAgreed();

bool IsReviewPopupViewed();
void ReviewPopupViewed();

int GetClearedMissionCount();
void SetClearedMissionCount(int count);

ENGINE_EXCEPTION(InvalidNameException, Exception)

// Under the loading overlay. A name that others may not see is an InvalidNameException.
Stream<Unit> UpdateDisplayName(const std::string& userID, const std::string& displayName);

bool HasNonShowAnnounce(const std::string& announceId);
void SetNonShowAnnounce(const std::string& announceId);

}

// Which edition of the terms the player has agreed to.
namespace OthersDataVersions {

void UpdateTermOfService(DateTime date);
bool IsUpdateTermOfService(DateTime date);  // it is newer
bool IsFirstTimeTermOfService();

}

// When the player is asked to rate the game.
namespace InAppReviewSettings {

int GetClearNum();  // after so many cleared quests

}

}
