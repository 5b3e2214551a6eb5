#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "framework/names.h"

namespace Orvane {

// How hard quests look: one to five skulls, in ever new colours.
struct QuestDifficultyAppearance {
    static constexpr const char* Path = "Configurations/DifficultyName";

    std::vector<Sprite> SkullImages;  // one for each colour

    static const QuestDifficultyAppearance& Instance();
    static Sprite SkullImage(int difficulty);  // beyond the last colour that one
    static void ShowSkulls(const std::vector<Ref<Image>>& row, int difficulty);
};

}
