/*
 * Passes channels and timed messages to the device's notifications. Both calls derive the channel
 * from Name(notificationID), so a message finds the channel registered under the same id.
 */
#include "game/data/helpers/notifications.h"

#include "engine/app/engine.h"
#include "engine/app/notifications.h"

namespace Orvane::EtcHelper {

void RegisterNotificationChannel(const std::string& title, const std::string& body, NotificationID notificationID)
{
    Own<Notifications>().Register(Name(notificationID), {title, body});
}

void SetLocalPushTime(const std::string& title, const std::string& body, bool, double fireSecond,
                      NotificationID notificationID)
{
    // The enum's number identifies the message: Retention_Reward_Full goes out as 1.
    Own<Notifications>().Schedule(static_cast<int>(notificationID), {Name(notificationID), title, body, fireSecond});
}

}
