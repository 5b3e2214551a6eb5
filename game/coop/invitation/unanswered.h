#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <set>
#include <string>
#include <vector>

namespace Orvane {

// What others want of the player, as the server lists it. Each entry is handed out once for as long as it is listed;
// one that comes back later is handed out again. Their keys tell them apart.
template<class Entry, auto Key = std::identity()> class Unanswered {
public:
    void Renew(const std::vector<Entry>& listed)
    {
        std::erase_if(_shown, [&](const std::string& key) {
            return std::ranges::none_of(listed, [&](const Entry& one) { return KeyOf(one) == key; });
        });
        _waiting.clear();
        for (const auto& one : listed) {
            if (!_shown.contains(KeyOf(one))) _waiting.push_back(one);
        }
    }
    bool TryTake(Entry& next)
    {
        if (_waiting.empty()) return false;
        next = std::move(_waiting.front());
        _waiting.pop_front();
        _shown.insert(KeyOf(next));
        return true;
    }
    bool HasNext() const { return !_waiting.empty(); }
    bool WasTaken(const std::string& key) const { return _shown.contains(key); }  // and is listed still
    void Remove(const std::string& key)
    {
        std::erase_if(_waiting, [&](const Entry& one) { return KeyOf(one) == key; });
    }
    void ShowAgain(const std::string& key) { _shown.erase(key); }
    void Clear() { *this = {}; }

private:
    static const std::string& KeyOf(const Entry& one) { return std::invoke(Key, one); }

    std::deque<Entry> _waiting;
    std::set<std::string> _shown;
};

}
