#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>

namespace service {

// Who waits, in a fair order: everybody has one turn before anybody has a second, however much he asks for.
template<class T> class Turns {
public:
    void Add(const std::string& who, T what)
    {
        auto& waiting = _waiting[who];
        if (waiting.empty()) _order.push_back(who);
        waiting.push_back(std::move(what));
    }

    std::optional<T> Next()
    {
        if (_order.empty()) return std::nullopt;
        const auto who = std::move(_order.front());
        _order.pop_front();
        const auto found = _waiting.find(who);
        std::optional<T> next = std::move(found->second.front());
        found->second.pop_front();
        if (found->second.empty()) {
            _waiting.erase(found);
        } else {
            _order.push_back(who);
        }
        return next;
    }

    bool IsEmpty() const { return _order.empty(); }

private:
    std::map<std::string, std::deque<T>> _waiting;
    std::deque<std::string> _order;
};

}
