#pragma once

#include <optional>
#include <string>

#include "game/data/scene_type.h"

namespace Orvane {

// What a button says that leads there: "ガチャへ". None for a place that no button leads to.
std::optional<std::string> ConvertToTransitionName(SceneType type);

}
