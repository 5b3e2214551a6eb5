#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/date_time.h"

namespace engine {

// Messages that the device shows by itself while the game isn't in front.
class Notifications {
public:
    struct Channel {
        std::string name;
        std::string description;
    };
    struct Notification {
        std::string channel;
        std::string title;
        std::string text;
        double after = 0;  // seconds from the call
    };

    void Register(const std::string& channel, Channel what) { _channels[channel] = std::move(what); }
    void Schedule(int id, Notification what);  // instead of one with the same id
    void Cancel(int id) { _scheduled.erase(id); }

    // Hands those whose time has come to the desktop. Who has the game before him sees by himself what they tell.
    void ShowDue(bool isInFront);

    const std::map<std::string, Channel>& Channels() const { return _channels; }
    const std::map<int, Notification>& Scheduled() const { return _scheduled; }

private:
    std::map<std::string, Channel> _channels;
    std::map<int, Notification> _scheduled;
    std::map<int, DateTime> _due;
};

}
