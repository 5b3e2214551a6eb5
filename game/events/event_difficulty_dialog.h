#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/models/event.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// One quest of an event, with a frame while it is chosen.
class EventDifficultyButton : public ScreenPart {
public:
    void Initialize(const Models::EventQuest& data, Property<Models::EventQuest>& selectQuest);

private:
    Ref<Button> SelfButton;
    Ref<Image> QuestBanner;
    Ref<Label> QuestName;
    std::vector<Ref<Image>> Skulls;
    Ref<Entity> SelectedFrame, LockImage;
};

// How hard the next run shall be. Only its OK tells the menu of the choice.
class EventDifficultyDialog : public DialogBase {
public:
    void Initialize(const std::vector<Models::EventQuest>& quests);  // and opens

protected:
    void OnStart() override;

private:
    Property<Models::EventQuest>& Chosen() const;  // of the menu that the dialog belongs to

    Ref<Button> CancelButton, ComfirmButton;
    Ref<Entity> QuestBannerParent, QuestBannerTemplate;

    Property<Models::EventQuest> _currentEventQeust;
};

}
