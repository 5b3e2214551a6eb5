#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace engine {
struct Sprite;
}

namespace Orvane::EnemyAssetLoader {

std::string IconName(const std::string& enemyId);     // empty for what is no id of an enemy
Stream<Sprite> LoadIcon(const std::string& enemyId);  // an empty one then

}
