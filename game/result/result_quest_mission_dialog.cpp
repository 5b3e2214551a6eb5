/*
 * Fills the rows of a mission list from a quest and two snapshots of the player's mission records,
 * one from before the run and one from after. The dialog looks each shown mission up in both, and
 * its row compares the two states to choose what to show.
 */
#include "game/result/result_quest_mission_dialog.h"

#include <algorithm>

namespace Orvane {

FIELDS(ResultQuestMissionNode, Title, ClearedIcon, Reward, animator)
FIELDS(ResultQuestMissionDialog, Missions)

namespace {

MissionState StateOf(const ResultQuestMissionDialog::States& states, const std::string& id)
{
    // A mission without a record counts as NotClear, so an empty snapshot is fine.
    const auto found = std::ranges::find(states, id, &UserQuestMission::ID);
    return found == states.end() ? MissionState::NotClear : found->Status;
}

}

void ResultQuestMissionNode::SetParameter(const Models::QuestMission& mission, MissionState before, MissionState after)
{
    Title->SetText(mission.Name);
    Reward->Show({mission.RewardID, mission.RewardType, mission.RewardCount, before == MissionState::Claimed,
                  Quest::Models::Reward::Type::Mission});
    // NotClear to Claimed plays the motion; Claimed to Claimed shows the icon at rest.
    animator->SetEnabled(before != after && after == MissionState::Claimed);
    ClearedIcon->SetActive(after == MissionState::Claimed);
}

void ResultQuestMissionDialog::Show(const Models::Quest& quest, const States& before, const States& after)
{
    for (std::size_t i = 0; i < Missions.size(); ++i) {
        // Rows beyond the quest's missions are hidden, and missions beyond the rows are left out.
        const bool isShown = i < quest.QuestMissions.size();
        Missions[i]->SetActive(isShown);
        if (!isShown) continue;
        const auto& mission = quest.QuestMissions[i];
        Missions[i]->SetParameter(mission, StateOf(before, mission.ID), StateOf(after, mission.ID));
    }
}

}
