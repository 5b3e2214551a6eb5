#pragma once

#include "engine/ui/label.h"
#include "game/quest/abstract_quest_list.h"

namespace Orvane {

namespace Quest::View {
class MissionCellGroup;
class QuestAnimation;
class QuestBG;
class QuestBannerController;
class QuestInformations;
class ReleaseConditions;
class RewardGroup;
}

// Where the player chooses the next adventure. The list says which quests there are, the carousel which of them he
// looks at, and the sheet tells of that one. In a team the choice goes back to the team's screen.
class QuestMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    Stream<Unit> Load() override { return Loaded(QuestList->Load()); }
    Stream<Unit> Load(const TransitionData& data) override { return Loaded(QuestList->Load(data)); }
    Stream<LoadList> GetPreLoaders() override;

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    using Quests = AbstractQuestList::Quests;

    Stream<Unit> Loaded(const Stream<Unit>& list);
    void FollowList();
    void FollowCarousel();
    static int PlaceOf(const Quests& quests, const std::string& id);  // the first if it isn't there
    void Offer(Quests quests, int cellIndex);
    void SetQuestBanners();
    void Select(const Quest::Models::QuestPtr& quest);
    void Show();
    Stream<Unit> Start();

    Ref<Button> BackToHomeButton, OpenToDeckSelect;
    Ref<Quest::View::QuestBannerController> QuestBannerController;
    Ref<Label> QuestName, Description;
    Ref<Quest::View::QuestInformations> QuestInformations;
    Ref<Quest::View::ReleaseConditions> ReleaseConditions;
    Ref<Quest::View::RewardGroup> RewardGroup;
    Ref<Quest::View::MissionCellGroup> MissionGroup;
    Ref<Entity> QuestInformationObject;  // of an unlocked quest
    Ref<Quest::View::QuestBG> QuestBG;
    Ref<Quest::View::QuestAnimation> BannerAnimation, InformationAnimation;
    Ref<AbstractQuestList> QuestList;

    Quests _selectedQuestMasters;  // that the carousel shows or is about to show
    int _selectedCellIndex = 0;    // on which it opens
    Property<Quest::Models::QuestPtr> _selectedQuest;
};

}
