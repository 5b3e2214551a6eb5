/*
 * Stands for one event: an update swaps its quests and banner, and a tap selects it and tells the
 * listeners.
 */
#include "game/quest/view/event_button.h"

#include "engine/ui/button.h"
#include "game/quest/quest_asset_loader.h"
#include "game/state/gv.h"

namespace Orvane::Quest::View {

FIELDS(EventButton, Button, Picture, SelectedObject)

void EventButton::Initialize(Orvane::ButtonBlock& buttonBlock)
{
    BindToOnClick(Button, buttonBlock, MenuButtonType::Common, [this] { ForceSelect(true); }).AddTo(this);
}

void EventButton::UpdateEvent(const Master::GameEventPtr& event)
{
    _event = event;
    _quests = event ? Models::EventQuest(*event) : Models::EventQuest();
    SetActive(event != nullptr);
    QuestAssetLoader::LoadThumb(_quests.EventBannerName, Picture);
}

void EventButton::ForceSelect(bool notify)
{
    SelectedObject->SetActive(true);
    gv::Instance().CurrentEvent = _event;
    // Comes last, so that a listener who asks gv already finds this event there.
    if (notify) _onSelected.OnNext(_quests);
}

}
