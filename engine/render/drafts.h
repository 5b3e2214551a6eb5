#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "engine/render/pictures.h"

namespace engine {

// Drafts that the processor's other cores draw, while the frames go on.
class Drafts {
public:
    ~Drafts();  // drops those that nobody has begun

    bool Has(std::string_view key) const { return _all.contains(key); }
    void Add(std::string_view key, Draft draft);
    std::optional<Draft> TakeBack(std::string_view key);  // unless somebody has begun it

    using Drawn = std::pair<std::string, Bitmap>;  // with its key
    std::vector<Drawn> TakeDrawn();
    std::vector<Drawn> WaitForAll();

private:
    void DrawUntilTheEnd();

    std::set<std::string, std::less<>> _all;  // that were added and not taken
    std::vector<std::thread> _cores;

    std::mutex _mutex;  // of all below
    std::condition_variable _change;
    std::deque<std::pair<std::string, Draft>> _waiting;
    std::vector<Drawn> _drawn;
    bool _isOver = false;
};

}
