#include "game/run/network_object_pool.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/object/template.h"
#include "engine/rx/combine.h"
#include "framework/assets/template_factory.h"
#include "game/server/orvane_assets_downloader.h"

namespace Orvane {

NetworkObjectPool::~NetworkObjectPool()
{
    for (const auto& gimmick : _gimmicks) {
        if (gimmick) gimmick->Destroy();
    }
}

Stream<Unit> NetworkObjectPool::PreLoad(const std::vector<std::string>& paths)
{
    for (const auto& path : paths) {
        const auto* original = FindTemplate(path);
        if (!original) return Throw<Unit>(ArgumentException("there is no template \"" + path + "\""));
        _templates.emplace(path, Asset<Entity>(original, [](const Entity*) {}));  // built-in ones stay
    }
    return ReturnUnit();
}

Stream<Unit> NetworkObjectPool::PreLoadCatalog(const std::vector<std::string>& addresses)
{
    std::vector<Stream<Unit>> loads;
    for (const auto& address : addresses) {
        if (_templates.contains(address)) continue;
        loads.push_back(OrvaneAssetsDownloader::LoadAssetAsObservable<Entity>(address)
                            .Do([this, address](const Asset<Entity>& original) { _templates[address] = original; })
                            .ToUnit());
    }
    return WaitAll(std::move(loads));
}

const Entity& NetworkObjectPool::GetTemplate(const std::string& address) const
{
    const auto found = _templates.find(address);
    if (found == _templates.end()) throw KeyNotFoundException(address + " was not loaded for this run");
    return *found->second;
}

void NetworkObjectPool::ForEach(const Function<void(const Entity&)>& call) const
{
    for (const auto& [address, original] : _templates) call(*original);
}

bool NetworkObjectPool::IsAnybodys(const std::string& address) const
{
    return address == "Templates/InGame/Player" || address == "Templates/InGame/PaceMaker";
}

Entity* NetworkObjectPool::Instantiate(const std::string& address)
{
    const auto pooled = std::ranges::find_if(_gimmicks, [&](const auto& one) { return one && one->Name() == address; });
    if (pooled != _gimmicks.end()) {
        auto* gimmick = pooled->Get();
        _gimmicks.erase(pooled);
        return gimmick;
    }
    if (!Has(address)) return nullptr;
    return &TemplateFactory::Clone(GetTemplate(address), {.name = address, .active = false});
}

void NetworkObjectPool::Destroy(Entity& entity)
{
    if (!entity.Name().starts_with("GMK")) {
        entity.Destroy();
        return;
    }
    entity.SetActive(false);
    if (std::ranges::find(_gimmicks, Ref<Entity>(&entity)) == _gimmicks.end()) _gimmicks.push_back(&entity);
}

}
