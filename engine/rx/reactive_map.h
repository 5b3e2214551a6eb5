#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/rx/subject.h"

namespace engine {

// A small table that can be watched. It keeps the order in which its keys came.
template<class K, class V> class ReactiveMap {
public:
    using Item = std::pair<K, V>;

    const std::vector<Item>& Items() const { return _items; }
    V Find(const K& key) const  // an empty value if there is no such key
    {
        const auto found = std::ranges::find(_items, key, &Item::first);
        return found == _items.end() ? V{} : found->second;
    }

    void Set(K key, V value)  // in the place of the former one, if there is one
    {
        if (const auto found = std::ranges::find(_items, key, &Item::first); found != _items.end()) {
            [[maybe_unused]] const V gone = std::exchange(found->second, std::move(value));
            return;
        }
        _items.emplace_back(std::move(key), std::move(value));
        _count.Set(static_cast<int>(_items.size()));
    }
    void Remove(const K& key)
    {
        const auto found = std::ranges::find(_items, key, &Item::first);
        if (found == _items.end()) return;
        [[maybe_unused]] const Item gone = *found;  // lives until those who watch have let go of it
        _items.erase(found);
        _count.Set(static_cast<int>(_items.size()));
    }

    const Stream<int>& Count() const { return _count; }  // the current one first

private:
    std::vector<Item> _items;
    Property<int> _count;
};

}
