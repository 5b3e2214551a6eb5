#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"
#include "game/data/models/quest.h"
#include "game/data/user/user_records.h"
#include "game/quest/view/quest_details.h"

namespace Orvane {

class ResultQuestMissionNode : public BrindleBehaviour {
public:
    void SetParameter(const Models::QuestMission& mission, MissionState before, MissionState after);

private:
    Ref<Label> Title;
    Ref<Entity> ClearedIcon;
    Ref<Quest::View::Reward> Reward;  // crossed off if an earlier run has brought it
    Ref<Animator> animator;           // plays what tells that it is new
};

// The quest's missions, and which of them this run has done.
class ResultQuestMissionDialog : public BrindleBehaviour {
public:
    using States = std::vector<UserQuestMission>;
    void Show(const Models::Quest& quest, const States& before, const States& after);

private:
    std::vector<Ref<ResultQuestMissionNode>> Missions;
};

}
