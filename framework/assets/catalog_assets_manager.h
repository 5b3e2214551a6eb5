#pragma once

#include <map>
#include <string>

#include "engine/app/assets.h"
#include "framework/names.h"

namespace Brindle::Host {

// Holds loaded assets by address or label until they are released. Who uses one holds it too, so releasing or clearing
// never takes it from under anybody.
class CatalogAssetsManager {
public:
    void Add(const std::string& addressOrLabel, AnyAsset asset);
    bool Has(const std::string& addressOrLabel) const { return _held.contains(addressOrLabel); }
    void Release(const std::string& addressOrLabel);  // one that isn't held is a warning
    void ReleaseAll(const Function<bool(const std::string& addressOrLabel)>& test);
    void Dispose() { _held.clear(); }

    const AnyAsset& Find(const std::string& addressOrLabel) const;           // a missing key throws
    template<class T> Asset<T> Get(const std::string& addressOrLabel) const  // and so does a wrong type
    {
        return Find(addressOrLabel).template As<T>(addressOrLabel);
    }
    // What is held comes at once, anything else when it is loaded; then it is held.
    template<class T> Stream<Asset<T>> LoadAssetAsObservable(const std::string& addressOrLabel)
    {
        return Defer([this, key = addressOrLabel]() -> Stream<Asset<T>> {
            if (Has(key)) return Return(Get<T>(key));
            return LoadAsset<T>(key).Do([this, key](const Asset<T>& asset) { Add(key, {asset, typeid(T)}); });
        });
    }

private:
    std::map<std::string, AnyAsset> _held;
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
    return Assets().LoadAssetAsObservable<T>(key);
}

}

}

namespace Brindle {
using Host::CatalogAssetsManager;
namespace GlobalCatalogAssetsManager = Host::GlobalCatalogAssetsManager;
}
