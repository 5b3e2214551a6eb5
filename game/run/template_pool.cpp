#include "game/run/template_pool.h"

#include "engine/rx/combine.h"
#include "framework/assets/template_factory.h"
#include "game/server/orvane_assets_downloader.h"

namespace Orvane {

namespace {

std::string AddressOf(const std::string& name) { return name + ".template"; }

}

Stream<Unit> TemplatePool::Load(const std::vector<std::string>& names)
{
    std::vector<Stream<Unit>> loads;
    for (const auto& name : names) {
        loads.push_back(OrvaneAssetsDownloader::LoadAssetAsObservable<Entity>(AddressOf(name), _assets).ToUnit());
    }
    return WaitAll(std::move(loads));
}

const Entity& TemplatePool::Find(const std::string& name) const { return *_assets.Get<Entity>(AddressOf(name)); }

Entity& TemplatePool::Clone(const std::string& name, Entity* parent) const
{
    return TemplateFactory::Clone(Find(name), {.parent = parent});
}

}
