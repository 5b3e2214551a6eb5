/*
 * Looks up the ID of one quest in the settings kept under a fixed configuration path.
 */
#include "game/quest/tutorial_settings.h"

#include "engine/app/content.h"
#include "framework/names.h"

namespace Orvane {

namespace {

struct TutorialConfiguration {
    std::string QuestID;
};
FIELDS(TutorialConfiguration, QuestID)

}

const std::string& TutorialSettings::GetQuestID()
{
    return Settings<TutorialConfiguration>("Configurations/TutorialSettings").QuestID;
}

}
