/*
 * Draws a difficulty as a row of skulls, with their number and colour taken from QuestHelper and
 * the pictures from the settings.
 */
#include "game/events/quest_difficulty_appearance.h"

#include <algorithm>

#include "engine/app/content.h"
#include "engine/object/entity.h"
#include "game/quest/quest_helper.h"

namespace Orvane {

FIELDS(QuestDifficultyAppearance, SkullImages)

const QuestDifficultyAppearance& QuestDifficultyAppearance::Instance()
{
    return Settings<QuestDifficultyAppearance>(Path);
}

Sprite QuestDifficultyAppearance::SkullImage(int difficulty)
{
    const auto& all = Instance().SkullImages;
    // Without this, last would be -1 and clamp would get a range upside down.
    if (all.empty()) return {};
    const int last = static_cast<int>(all.size()) - 1;
    return all[static_cast<std::size_t>(std::clamp(QuestHelper::SkullColor(difficulty), 0, last))];
}

void QuestDifficultyAppearance::ShowSkulls(const std::vector<Ref<Image>>& row, int difficulty)
{
    // A negative count must become 0 before the cast, or it would turn into a huge number and
    // light the whole row.
    const auto count = static_cast<std::size_t>(std::max(QuestHelper::SkullCount(difficulty), 0));
    for (std::size_t i = 0; i < row.size(); ++i) {
        row[i]->Self().SetActive(i < count);
        row[i]->SetPicture(SkullImage(difficulty));
    }
}

}
