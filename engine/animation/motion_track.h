#pragma once

#include <deque>
#include <memory>
#include <string>

#include "engine/rx/subject.h"

namespace engine {

// What a paper figure does, one motion after the other. Who asked for a motion keeps its entry, and hears when another
// takes its place.
class MotionTrack {
public:
    struct Motion {
        std::string name;
        bool loops = false;
    };
    using Entry = std::shared_ptr<const Motion>;
    struct Change {
        Entry from, to;
    };

    Entry Set(std::string name, bool loops);  // at once, instead of what plays and waits
    Entry Add(std::string name, bool loops);  // after all others; what loops before it ends with its round

    const Entry& Current() const { return _current; }  // none at first
    const std::string& Name() const;
    float Seconds() const { return _seconds; }  // since the present one began, or since the first frame
    void Advance(const std::string& figure, float seconds);

    Stream<Change> Changed() const { return _changed; }

private:
    void Begin(Entry next, float seconds);

    Entry _current;
    std::deque<Entry> _waiting;
    float _seconds = 0;
    Subject<Change> _changed;
};

}
