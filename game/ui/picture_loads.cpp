/*
 * Loads pictures side by side as one stream that waits for all of them. Forgiving wraps each load
 * separately, so a failure is logged and replaced by a unit, and the other loads are still waited
 * for.
 */
#include "game/ui/picture_loads.h"

#include "engine/core/log.h"
#include "engine/rx/combine.h"
#include "game/ui/image_asset.h"

namespace Orvane {

Stream<Unit> Forgiving(const Stream<Unit>& load)
{
    return load.CatchAll([](const std::exception_ptr& error) {
        LogError("a picture of the next screen", error);
        return std::optional(ReturnUnit());
    });
}

Stream<Unit> Pictures(const std::vector<std::string>& addresses)
{
    std::vector<Stream<Unit>> all;
    for (const auto& address : addresses) {
        if (!address.empty()) all.push_back(Forgiving(ImageAsset::Load(address).ToUnit()));
    }
    return WaitAll(std::move(all));
}

}
