#pragma once

#include "game/quest/abstract_quest_list.h"

namespace Orvane {

// The quests of the treasure hunts that can be played, in the quest menu.
class TreasureHuntQuestList : public AbstractQuestList {
public:
    Stream<Quests> OnSelectedQuestMasters() const override { return Never<Quests>(); }
    Stream<std::pair<Quests, std::string>> OnSelectedLastQuest() const override { return _onSelectedLastQuest; }
    void Initialize(Orvane::ButtonBlock& buttonBlock) override;

    static Quests GetTreasureHuntQuest();

protected:
    void OnEnable() override;

private:
    Subject<std::pair<Quests, std::string>> _onSelectedLastQuest;
};

}
