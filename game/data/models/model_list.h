#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Orvane::Models {

// Models in their table's order, found by id without a walk through them.
template<class T> class ModelList : public std::vector<std::shared_ptr<const T>> {
public:
    ModelList() = default;
    ModelList(std::vector<std::shared_ptr<const T>> all) : std::vector<std::shared_ptr<const T>>(std::move(all))
    {
        for (std::size_t i = 0; i < this->size(); ++i) _byID.emplace((*this)[i]->ID, i);  // the first of an id counts
    }

    // None for an unknown id.
    std::shared_ptr<const T> Find(std::string_view id) const
    {
        const auto found = _byID.find(id);
        return found == _byID.end() ? nullptr : (*this)[found->second];
    }

private:
    std::unordered_map<std::string_view, std::size_t> _byID;  // the texts are the models' own
};

}
