#pragma once

#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/data/mission_data.h"
#include "game/ui/loadable_menu.h"
#include "game/ui/tab.h"

namespace Orvane {

class ReceivedDialog;

namespace Models {
struct MissionCategory;
}

// A group of missions, at the left edge of the list.
class MissionCategoryButton : public Tab {
public:
    void Show(const Models::MissionCategory& category);
    void ShowMarks();

private:
    Ref<Image> Sign;
    Ref<Entity> ClearImage, NotifyImage;  // all is taken; something waits or is new
};

// What there is to do, group by group: first what can be taken, last what was.
class MissionMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
protected:
    void OnEnable() override;
    void OnStart() override;

private:
    using Missions = std::vector<std::shared_ptr<const MissionData>>;

    void ShowCategories();
    void Open(Models::MissionType type);
    void Refresh(bool toTop);
    Missions ReceivableMissions() const;  // of the group that shows
    Flow<Unit> ReceiveMission(std::vector<std::string> ids, bool isReceiveAll);

    Ref<Entity> CategoryTemplate, CategoryParent;
    Ref<ScrollView> MissionScroll;
    Ref<ListView> MissionParent;
    Ref<Entity> NoMission;
    Ref<Button> ReceiveAllButton;
    Ref<ReceivedDialog> RewardDialog;

    Models::MissionType _currentCategory = Models::MissionType::Daily;
    std::vector<Ref<MissionCategoryButton>> _categories;
    Property<bool> _canReceive;
};

}
