/*
 * Counts quest clears outside the tutorial and calls a player a newcomer while they are few.
 */
#include "game/home/newcomer.h"

#include "game/quest/tutorial_settings.h"
#include "game/state/gv.h"

namespace Orvane {

int ClearCountWithoutTutorial()
{
    int count = 0;
    for (const auto& [questID, record] : gv::Instance().CurrentUser.Quest.QuestRecords) {
        if (questID != TutorialSettings::GetQuestID()) count += record.ClearCount;
    }
    return count;
}

bool IsNewcomer()
{
    // Clears add up over quests, so three runs of one quest are enough to end it.
    constexpr int few = 3;
    return gv::Instance().CurrentUser.Status.TutorialStep == TutorialStep::Finish && ClearCountWithoutTutorial() < few;
}

}
