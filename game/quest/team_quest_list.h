#pragma once

#include "game/quest/normal_quest_list.h"

namespace Orvane {

// What a team can play. Towers and treasure hunts stand in the same list as all others, each tower with its floors.
class TeamQuestList : public NormalQuestList {
public:
    static std::string TowerOf(const Models::Quest& quest);  // its name; empty for a quest that is on none

protected:
    void OpenEvent(const Quest::Models::EventQuest& event) override { OfferEvent(event, QuestsOf(event)); }
    Quests QuestsOf(const Quest::Models::EventQuest& event) const override;
};

}
