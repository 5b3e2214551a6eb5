#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/app/assets.h"
#include "framework/names.h"

namespace Brindle::Host {

// Holds loaded assets by address or label until they are released. Who uses one holds it too, so releasing or clearing
// never takes it from under anybody.
class CatalogAssetsManager {
public:
    void Add(const std::string& addressOrLabel, AnyAsset asset);
    bool Has(const std::string& addressOrLabel) const { return _held->contains(addressOrLabel); }
    void Release(const std::string& addressOrLabel);  // one that isn't held is a warning
    void ReleaseAll(const Function<bool(const std::string& addressOrLabel)>& test);
    void Dispose() { _held = std::make_shared<Held>(); }  // what is on its way then still arrives, but isn't held

    const AnyAsset& Find(const std::string& addressOrLabel) const;           // a missing key throws
    template<class T> Asset<T> Get(const std::string& addressOrLabel) const  // and so does a wrong type
    {
        return Find(addressOrLabel).template As<T>(addressOrLabel);
    }
    // What is held comes at once, anything else when it is loaded; then it is held.
    template<class T> Stream<Asset<T>> LoadAssetAsObservable(const std::string& addressOrLabel)
    {
        return Defer([held = _held, key = addressOrLabel]() -> Stream<Asset<T>> {
            if (const auto found = held->find(key); found != held->end()) return Return(found->second.As<T>(key));
            return LoadAsset<T>(key).Do(
                [held, key](const Asset<T>& asset) { held->insert_or_assign(key, AnyAsset{asset, typeid(T)}); });
        });
    }

private:
    using Held = std::map<std::string, AnyAsset>;
    std::shared_ptr<Held> _held = std::make_shared<Held>();  // also by the loads that fill it
};

// The one that the asset downloader fills, and tables and sounds are read from.
namespace GlobalCatalogAssetsManager {

CatalogAssetsManager& Assets();
void Clear();

inline void Add(const std::string& key, AnyAsset asset) { Assets().Add(key, std::move(asset)); }
inline bool Has(const std::string& key) { return Assets().Has(key); }
inline void Release(const std::string& key) { Assets().Release(key); }
template<class T> Asset<T> Get(const std::string& key) { return Assets().Get<T>(key); }
template<class T> Stream<Asset<T>> LoadAssetAsObservable(const std::string& key)
{
    return Defer([key] { return Assets().LoadAssetAsObservable<T>(key); });
}

}

}
