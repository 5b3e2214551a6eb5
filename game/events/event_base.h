#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/data/mission_data.h"
#include "game/data/models/event.h"
#include "game/rules/mission_condition.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class EventDifficultyDialog;
struct SeasonPassData;

// How far the event pass is: towards the next tier, or to the next of the rewards after the last one.
struct EventPassGauge {
    explicit EventPassGauge(const SeasonPassData& pass);

    int Tier = 0;
    int Current = 0;
    int Target = 0;
    float Share() const { return Target > 0 ? static_cast<float>(Current) / static_cast<float>(Target) : 1; }
};

// The top screen of a boss battle and of a challenge: what is left of the event, what it gives, how hard it shall be,
// and the start. Heirs add what counts in their kind of event.
class EventBase : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    Stream<Unit> Load() override;
    Stream<LoadList> GetPreLoaders() override;

    // Whether a mission asks for a score of a boss battle, of this kind, and is open.
    static bool IsEventMission(const MissionData& mission, MissionCondition missionType, DateTime nowTime);

    Property<Models::EventQuest> SelectedQuest;  // the chosen difficulty

protected:
    EventBase(Models::GameEventType kind, Models::TipsSceneID scene) : _kind(kind), _scene(scene) {}

    const Models::GameEvent& CurrentEvent() const { return *_currentEvent; }
    virtual void OnShow() {}   // whenever the screen opens; the event is known by then
    virtual void OnBegin() {}  // once, after the first of those

    void MissionOnEnable();
    void ShowMissionProgress(int achieved, int total);

    void OnEnable() final;
    void OnStart() final;
    void OnDisable() final { _shopTime = Subscription(); }

private:
    void BindButtons();
    void AroundEventPass();
    void ControlDifficultyButton();
    void ShowShop();
    void ShowDifficulty(const Models::EventQuest& quest);
    const std::vector<Models::EventQuest>& GetCurrentEventQuest() const;
    const std::string& GetCurrentShopID() const;
    Flow<Unit> SelectQuestButton();

    Ref<Image> BackgroundImage;
    Ref<Label> EventTitle;
    Ref<Button> EventPassButton, MissionButton, ShopButton, QuestSelectButton, DifficultyButton;
    Ref<Slider> EventPassProgressBar;
    Ref<Label> EventPassProgressText, EventPassRankText;
    Ref<Label> MissionProgressText, ShopRemainingTime;
    Ref<Entity> MissionClearImage;

    Ref<Image> QuestBanner;  // the chosen difficulty
    Ref<Label> QuestName;
    std::vector<Ref<Image>> SelectButtonCurrentSkulls;
    Ref<EventDifficultyDialog> SelectDifficultyDialog;

    Models::GameEventType _kind;
    Models::TipsSceneID _scene;
    Models::GameEventPtr _currentEvent;
    SerialSubscription _shopTime;
};

}
