#include "framework/assets/catalog_assets_manager.h"

#include "framework/core/logging.h"

namespace Brindle::Host {

void CatalogAssetsManager::Add(const std::string& addressOrLabel, AnyAsset asset)
{
    _held->insert_or_assign(addressOrLabel, std::move(asset));
}

void CatalogAssetsManager::Release(const std::string& addressOrLabel)
{
    if (_held->erase(addressOrLabel) == 0) {
        Logging::LogWarning("CatalogAssetManager::Release: Not found (address or label={0})", addressOrLabel);
    }
}

void CatalogAssetsManager::ReleaseAll(const Function<bool(const std::string&)>& test)
{
    std::erase_if(*_held, [&](const auto& one) { return test(one.first); });
}

const AnyAsset& CatalogAssetsManager::Find(const std::string& addressOrLabel) const
{
    const auto found = _held->find(addressOrLabel);
    if (found == _held->end()) throw KeyNotFoundException("no asset is held under \"" + addressOrLabel + "\"");
    return found->second;
}

CatalogAssetsManager& GlobalCatalogAssetsManager::Assets() { return Own<CatalogAssetsManager>(); }
void GlobalCatalogAssetsManager::Clear() { Assets().Dispose(); }

}
