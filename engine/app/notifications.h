#pragma once

#include <map>
#include <string>

namespace engine {

// Messages that the device shows by itself while the game isn't in front. Where the system knows none, they wait here.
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
    void Schedule(int id, Notification what) { _scheduled[id] = std::move(what); }  // instead of one with the same id
    void Cancel(int id) { _scheduled.erase(id); }

    const std::map<std::string, Channel>& Channels() const { return _channels; }
    const std::map<int, Notification>& Scheduled() const { return _scheduled; }

private:
    std::map<std::string, Channel> _channels;
    std::map<int, Notification> _scheduled;
};

}
