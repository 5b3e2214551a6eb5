#pragma once

#include "engine/ui/image.h"
#include "game/data/models/event.h"
#include "game/quest/shown_quest.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane::Quest::View {

// The way to one of the running events, beside the tabs.
class EventButton : public UIBase {
public:
    Stream<Models::EventQuest> OnSelectedEvent() const { return _onSelected; }
    const Models::EventQuest& EventQuest() const { return _quests; }

    void Initialize(Orvane::ButtonBlock& buttonBlock);
    void UpdateEvent(const Master::GameEventPtr& event);  // none hides it
    void ForceUnselected() { SelectedObject->SetActive(false); }
    void ForceSelect(bool notify);  // and makes it the current event

private:
    Ref<engine::Button> Button;
    Ref<Image> Picture;
    Ref<Entity> SelectedObject;
    Master::GameEventPtr _event;
    Models::EventQuest _quests;
    Subject<Models::EventQuest> _onSelected;
};

}
