/*
 * Offers a tower's floors to the quest menu as a quest list, whose content goes out through a
 * single stream.
 */
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/tables/tower_tables.h"
#include "game/quest/abstract_quest_list.h"

namespace Orvane {

// The floors of one tower in the quest menu, with a hint for each.
class TrialTowerQuestList : public AbstractQuestList {
public:
    // Emits nothing and doesn't end; the floors go out with the last quest below.
    Stream<Quests> OnSelectedQuestMasters() const override { return Never<Quests>(); }
    Stream<std::pair<Quests, std::string>> OnSelectedLastQuest() const override { return _selectedLastQuest; }
    void Initialize(Orvane::ButtonBlock& buttonBlock) override;
    void Show(const Quest::Models::Quest& quest) override;
    // The using line beneath keeps the other Load overloads of the base visible, which this
    // override would hide.
    Stream<Unit> Load(const TransitionData& data) override;
    using AbstractQuestList::Load;

protected:
    void OnEnable() override;

private:
    void SetLastQuest();

    Ref<Label> NameLabel, HintText;
    Ref<Image> CompleteImage;
    Sprite StageClearSprite, CompleteSprite;

    // Filled by Load, then read for both the quests and the hints.
    std::vector<Models::TrialTowerFloor> _floorMasters;
    Subject<std::pair<Quests, std::string>> _selectedLastQuest;
};

}
