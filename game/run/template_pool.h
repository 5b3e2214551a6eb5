#pragma once

#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "framework/assets/catalog_assets_manager.h"

namespace Orvane {

// Templates that are loaded once and copied often: the blocks of a course and what they bring. They are kept as long as
// the pool. Names are those of the files, without their ending.
class TemplatePool {
public:
    Stream<Unit> Load(const std::vector<std::string>& names);  // when all of them are there; or the first error
    const Entity& Find(const std::string& name) const;         // one that wasn't loaded throws
    Entity& Clone(const std::string& name, Entity* parent) const;

private:
    CatalogAssetsManager _assets;
};

}
