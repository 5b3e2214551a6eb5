#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane::Models {

bool IsNone(std::string_view id);  // empty or "None": how a cell says that it names nothing

// The places 0 to `count`, sorted; equal ones keep their order.
std::vector<std::uint32_t> SortedPlaces(std::size_t count, const void* rows,
                                        bool (*less)(const void* rows, std::uint32_t a, std::uint32_t b));

// The rows of a table in their order, found by the columns named here without a walk through them:
//
//     Rows<MasterData, &MasterData::ID, &MasterData::GroupID> Groups;
//     Groups.Find(id);                                               // the first row with this ID, or none
//     for (const auto& row : Groups.All<&MasterData::GroupID>(id))   // in the table's order
//
// Places are remembered, not addresses, so that a table may be copied.
template<class Row, auto... Keys> class Rows : public std::vector<Row> {
public:
    class Some {
    public:
        struct Iterator {
            using iterator_category = std::forward_iterator_tag;
            using value_type = Row;
            using difference_type = std::ptrdiff_t;
            using pointer = const Row*;
            using reference = const Row&;

            const Row* rows = nullptr;
            const std::uint32_t* place = nullptr;
            const Row& operator*() const { return rows[*place]; }
            const Row* operator->() const { return &rows[*place]; }
            Iterator& operator++() { return ++place, *this; }
            Iterator operator++(int) { return {rows, place++}; }
            bool operator==(const Iterator& other) const { return place == other.place; }
        };
        Some(const Row* rows, const std::uint32_t* first, const std::uint32_t* last)
            : _rows(rows), _first(first), _last(last)
        {
        }
        Iterator begin() const { return {_rows, _first}; }
        Iterator end() const { return {_rows, _last}; }
        std::size_t size() const { return static_cast<std::size_t>(_last - _first); }
        bool empty() const { return _first == _last; }
        const Row& operator[](std::size_t i) const { return _rows[_first[i]]; }

    private:
        const Row* _rows;
        const std::uint32_t* _first;
        const std::uint32_t* _last;
    };

    const Row* Find(const auto& key) const
    {
        const auto found = All(key);
        return found.empty() ? nullptr : &found[0];
    }
    Some All(const auto& key) const { return All<FirstKey()>(key); }

    template<auto Key> Some All(const auto& key) const
    {
        const auto& order = _orders[OrderOf<Key>()];
        const auto* end = order.data() + order.size();
        const auto* first = std::lower_bound(order.data(), end, key,
                                             [this](std::uint32_t a, const auto& b) { return (*this)[a].*Key < b; });
        const auto* last =
            std::upper_bound(first, end, key, [this](const auto& a, std::uint32_t b) { return a < (*this)[b].*Key; });
        return {this->data(), first, last};
    }

    // Those whose first key begins with this text, in the table's order.
    std::vector<const Row*> Starting(std::string_view text) const
    {
        const auto& order = _orders[0];
        const auto before = [this](std::uint32_t a, const std::string& b) { return (*this)[a].*FirstKey() < b; };
        const auto first = std::lower_bound(order.begin(), order.end(), std::string(text), before);
        const auto last = std::lower_bound(first, order.end(), std::string(text) + '\xff', before);
        std::vector<std::uint32_t> places(first, last);
        std::sort(places.begin(), places.end());
        std::vector<const Row*> rows;
        for (const auto place : places) rows.push_back(&(*this)[place]);
        return rows;
    }

    // To be called after the last change; until then nothing is found.
    void Arrange() { (ArrangeBy<Keys>(), ...); }

    static void Describe(engine::Type& type) { engine::fields::DescribeList<Rows>(type); }

private:
    template<auto Key> struct Same {};

    static constexpr auto FirstKey()
    {
        return [](auto first, auto...) { return first; }(Keys...);
    }

    template<auto Key> static constexpr int OrderOf()
    {
        static_assert((std::is_same_v<Same<Key>, Same<Keys>> || ...), "the rows have no such key");
        int at = 0;
        (void)((std::is_same_v<Same<Key>, Same<Keys>> || (++at, false)) || ...);
        return at;
    }

    template<auto Key> void ArrangeBy()
    {
        _orders[OrderOf<Key>()] =
            SortedPlaces(this->size(), this, [](const void* rows, std::uint32_t a, std::uint32_t b) {
                const auto& all = *static_cast<const Rows*>(rows);
                return all[a].*Key < all[b].*Key;
            });
    }

    std::vector<std::uint32_t> _orders[sizeof...(Keys) + 1];  // places sorted by each key
};

}
