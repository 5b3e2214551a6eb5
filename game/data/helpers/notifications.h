#pragma once

#include <string>

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(NotificationID, Token_Full = 0, Retention_Reward_Full = 1)

// Messages on the device's own screen. Each id has a channel of its own.
namespace EtcHelper {

void RegisterNotificationChannel(const std::string& title, const std::string& body, NotificationID notificationID);

// Takes the place of an earlier one with the id.
void SetLocalPushTime(const std::string& title, const std::string& body, bool isShowInForeground, double fireSecond,
                      NotificationID notificationID);

}

}
