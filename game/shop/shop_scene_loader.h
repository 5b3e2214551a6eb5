#pragma once

#include <vector>

#include "game/data/models/shop.h"
#include "game/ui/image_asset.h"

namespace Orvane::ShopSceneLoader {

// The pictures of all that is on sale, the heroes among it first.
std::vector<Stream<Unit>> GetPreLoaders();

}
