/*
 * Loads assets by address and type, once for all who ask while a load is under way. LoadAnyAsset
 * first looks for an asset that is still held, then joins the running load or posts Finish to the
 * main thread, which loads it and tells those who wait.
 */
#include "engine/app/assets.h"

namespace engine {

namespace {

struct Loads {
    struct Key {
        std::string address;
        std::type_index type;
        auto operator<=>(const Key&) const = default;
    };
    // Weak, so that this map keeps no asset from being freed.
    std::map<Key, std::weak_ptr<const void>> living;
    std::map<Key, std::unique_ptr<ResultSubject<AnyAsset>>> running;
};

std::string KindOf(std::string_view address)
{
    if (address.ends_with(".template")) return "templates";
    if (address.ends_with(".png")) return "pictures";
    if (address.ends_with(".acb")) return "sounds";
    return "tables";
}

void Finish(const Loads::Key& key, AnyAsset (*load)(const std::string&))
{
    auto& loads = Own<Loads>();
    // Taken out before loading, so a request made by one of the receivers doesn't join a load that
    // is over.
    const auto waiting = std::move(loads.running[key]);
    loads.running.erase(key);
    AnyAsset asset;
    try {
        asset = load(key.address);
        loads.living[key] = asset.held;
    } catch (...) {
        // Nothing was entered in living, so the next request tries again.
        return waiting->OnError(std::current_exception());
    }
    waiting->OnNext(asset);
}

}

Asset<Entity> AssetLoader<Entity>::Load(const std::string& address)
{
    const auto* found = FindTemplate(address);
    if (!found) throw IOException("there is no template \"" + address + "\"");
    // The pointer owns nothing, so its weak entry counts as expired and each later load looks the
    // template up again.
    return {std::shared_ptr<void>(), found};  // templates live as long as the engine
}

Asset<std::string> AssetLoader<std::string>::Load(const std::string& address)
{
    return std::make_shared<std::string>(ReadContent(KindOf(address), address));
}

Stream<AnyAsset> LoadAnyAsset(const std::string& address, std::type_index type, AnyAsset (*load)(const std::string&))
{
    return Defer([=]() -> Stream<AnyAsset> {
        auto& loads = Own<Loads>();
        // The type belongs to the key: one address loaded as Entity and as std::string makes two
        // loads.
        const Loads::Key key{address, type};
        if (const auto living = loads.living.find(key); living != loads.living.end()) {
            if (const auto held = living->second.lock()) return Return(AnyAsset{held, type});
            loads.living.erase(living);
        }
        auto& running = loads.running[key];
        if (!running) {
            running = std::make_unique<ResultSubject<AnyAsset>>();
            PostToMainThread([key, load] { Finish(key, load); });
        }
        return *running;
    });
}

}
