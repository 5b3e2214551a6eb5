/*
 * Keeps values in a list ordered by use, beside a hash map from key to list node. Find and Add put
 * a node at the front, and Add drops nodes from the back while the bytes named by the callers
 * exceed the limit. The map's keys are views of the strings inside the nodes, so an entry has to
 * leave the map before its node is destroyed.
 */
#pragma once

#include <list>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace engine {

// Things under keys, as many as the memory allows. What was not used for longest goes first.
template<class T> class Recent {
public:
    explicit Recent(std::size_t limit) : _limit(limit) {}

    bool Has(std::string_view key) const { return _byKey.contains(key); }
    T* Find(std::string_view key)
    {
        const auto found = _byKey.find(key);
        if (found == _byKey.end()) return nullptr;
        // Relinks the node without moving its contents, so the map's view and iterator stay valid.
        _all.splice(_all.begin(), _all, found->second);
        return &found->second->value;
    }

    T& Add(std::string_view key, T value, std::size_t bytes)
    {
        _all.push_front({std::string(key), std::move(value), bytes});
        _byKey[_all.front().key] = _all.begin();
        _bytes += bytes;
        // The newest stays even if it alone exceeds the limit.
        while (_bytes > _limit && _all.size() > 1) {
            _bytes -= _all.back().bytes;
            _byKey.erase(_all.back().key);
            _all.pop_back();
        }
        return _all.front().value;
    }
    std::optional<T> Take(std::string_view key)
    {
        const auto found = _byKey.find(key);
        if (found == _byKey.end()) return std::nullopt;
        const auto one = found->second;
        _byKey.erase(found);
        std::optional<T> taken(std::move(one->value));
        _bytes -= one->bytes;
        _all.erase(one);
        return taken;
    }
    std::size_t Bytes() const { return _bytes; }

private:
    struct One {
        std::string key;
        T value;
        std::size_t bytes;
    };

    std::size_t _limit;
    std::size_t _bytes = 0;
    std::list<One> _all;  // the latest used first
    std::unordered_map<std::string_view, typename std::list<One>::iterator> _byKey;
};

}
