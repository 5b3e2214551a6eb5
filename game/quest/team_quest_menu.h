#pragma once

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/quest/abstract_quest_list.h"

namespace Orvane {

namespace Quest::View {
class QuestBannerCell;
class QuestDetailDialog;
}

// A quest that the team's host may choose. One that he hasn't opened yet tells him how.
class TeamQuestCell : public UIBase {
public:
    void Initialize(Orvane::ButtonBlock& buttonBlock);
    void Show(const Quest::Models::QuestPtr& quest);
    Stream<Quest::Models::QuestPtr> OnOpenInformation() const { return _openInformation; }

private:
    Stream<Unit> Choose();

    Ref<Quest::View::QuestBannerCell> QuestBannerCell;
    Ref<Label> QuestName, ConditionText;
    Ref<engine::Button> Button, InfoButton;
    Quest::Models::QuestPtr _quest;
    Subject<Quest::Models::QuestPtr> _openInformation;
};

// Where the host of a team chooses what all of them play. The choice leads back to the team.
class TeamQuestMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    Stream<LoadList> GetPreLoaders() override;

protected:
    void OnStart() override;

private:
    void Show(const AbstractQuestList::Quests& quests);
    void Add(const Models::QuestPtr& quest);

    Ref<AbstractQuestList> QuestList;
    Ref<ScrollView> Scroll;
    Ref<Entity> Contents;
    Ref<Entity> QuestTemplate;
    Ref<Entity> TowerTitleTemplate;
    Ref<Entity> EmptyObject;
    Ref<Quest::View::QuestDetailDialog> QuestDetailDialog;
};

}
