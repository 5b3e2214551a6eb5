#pragma once

#include "game/quest/shown_quest.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

// Decides which quests a quest menu offers, and on which of them it opens. Everyday quests, towers and treasure hunts
// have one each.
class AbstractQuestList : public UIBase {
public:
    using Quests = std::vector<Models::QuestPtr>;

    virtual Stream<Quests> OnSelectedQuestMasters() const = 0;
    virtual Stream<std::pair<Quests, std::string>> OnSelectedLastQuest() const = 0;  // with the id of that one
    virtual void Initialize(Orvane::ButtonBlock& buttonBlock) = 0;                   // after those two are listened to
    virtual void Show(const Quest::Models::Quest&) {}                                // what the menu shows now
    virtual Stream<Unit> Load() { return ReturnUnit(); }
    virtual Stream<Unit> Load(const TransitionData&) { return Load(); }
};

}
