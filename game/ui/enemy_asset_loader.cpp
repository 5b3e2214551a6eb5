#include "game/ui/enemy_asset_loader.h"

#include <algorithm>

#include "game/ui/image_asset.h"

namespace Orvane::EnemyAssetLoader {

std::string IconName(const std::string& enemyId)
{
    constexpr std::string_view start = "EMY";
    for (auto at = enemyId.find(start); at != enemyId.npos; at = enemyId.find(start, at + 1)) {
        std::string number = enemyId.substr(at + start.size(), 7);
        const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
        if (number.size() < 7 || !std::ranges::all_of(number, isDigit)) continue;
        if (number.front() == '8') number.front() = '7';  // stronger ones look like those that they come from
        return "enemy_icon_" + number + ".png";
    }
    return {};
}

Stream<Sprite> LoadIcon(const std::string& enemyId)
{
    const auto name = IconName(enemyId);
    return name.empty() ? Return(Sprite()) : ImageAsset::Load(name);
}

}
