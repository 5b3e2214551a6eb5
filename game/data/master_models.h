#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "game/data/models/master_object.h"

namespace Orvane {

class MasterTables;
struct SpecialItemDetail;

// What the tables mean, found by type and key: the id of a row, or the name of a table that is one model as a whole.
class MasterModels {
public:
    // A row that can't be used is left out and logged. A table that is missing altogether throws.
    static MasterModels Import(const MasterTables& tables, const SpecialItemDetail& names);
    static MasterModels ImportForRun(const MasterTables& tables, const SpecialItemDetail& names);

    template<class T> std::shared_ptr<const T> Find(std::string_view key) const  // none if there is no such model
    {
        return std::static_pointer_cast<const T>(Find(typeid(T), key));
    }
    template<class T> bool Has() const { return _all.contains(typeid(T)); }

    template<class T> void Put(const std::vector<std::shared_ptr<const T>>& models)
    {
        auto& byKey = _all[typeid(T)];
        byKey.clear();
        for (const auto& model : models) byKey.emplace(model->MasterName, model);  // the first of a name counts
    }
    template<class T> void Put(std::shared_ptr<const T> model) { Put(std::vector{std::move(model)}); }

private:
    using ByKey = std::unordered_map<std::string_view, std::shared_ptr<const Models::MasterObject>>;

    std::shared_ptr<const Models::MasterObject> Find(const std::type_info& type, std::string_view key) const;

    std::unordered_map<std::type_index, ByKey> _all;
};

}
