/*
 * Lets the player try out a difficulty before it counts. The dialog clones one button per quest,
 * and these share one working property, so a tap on one moves the frame to it. The menu's own
 * SelectedQuest is read when the dialog opens and written only when OK has closed it.
 */
#include "game/events/event_difficulty_dialog.h"

#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/data/master_loader.h"
#include "game/data/models/quest.h"
#include "game/events/event_base.h"
#include "game/events/quest_difficulty_appearance.h"
#include "game/quest/quest_asset_loader.h"
#include "game/quest/quest_helper.h"

namespace Orvane {

FIELDS(EventDifficultyButton, SelfButton, QuestBanner, QuestName, Skulls, SelectedFrame, LockImage)
FIELDS(EventDifficultyDialog, BASE(DialogBase), CancelButton, ComfirmButton, QuestBannerParent, QuestBannerTemplate)

void EventDifficultyButton::Initialize(const Models::EventQuest& data, Property<Models::EventQuest>& selectQuest)
{
    // The button keeps its own copy of the quest but only a reference to the property, which
    // therefore has to outlive it.
    Bind(SelfButton, MenuButtonType::Common, [data, &selectQuest] { selectQuest.Set(data); });
    selectQuest
        .Subscribe([this, id = data.QuestID](const Models::EventQuest& chosen) {
            SelectedFrame->SetActive(chosen.QuestID == id);
        })
        .AddTo(this);
    const auto quest = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue")->GetQuest(data.QuestID);
    // A quest that the catalogue doesn't have hides its button, so it can't be chosen.
    if (!quest) return SetActive(false);
    QuestName->SetText(quest->Name);
    QuestAssetLoader::LoadThumb(quest, QuestBanner);
    LockImage->SetActive(!QuestHelper::IsQuestUnlocked(*quest));
    QuestDifficultyAppearance::ShowSkulls(Skulls, data.Difficulty);
}

void EventDifficultyDialog::Initialize(const std::vector<Models::EventQuest>& quests)
{
    SetActive(true);
    // Starts again from the menu's choice, so a pick that was cancelled last time is gone.
    _currentEventQeust.Set(Chosen().Value());
    DestroyChildren(*QuestBannerParent);
    for (const auto& quest : quests) {
        TemplateFactory::Clone<EventDifficultyButton>(*QuestBannerTemplate, {.parent = QuestBannerParent.Get()})
            ->Initialize(quest, _currentEventQeust);
    }
    Open().Subscribe().AddTo(this);
}

Property<Models::EventQuest>& EventDifficultyDialog::Chosen() const { return GetInParent<EventBase>()->SelectedQuest; }

void EventDifficultyDialog::OnStart()
{
    BindClose(CancelButton, MenuButtonType::CloseWindow, Cause::Complete);
    Bind(ComfirmButton, MenuButtonType::Ok,
         [this] { return Close(Cause::Complete).Do([this](Unit) { Chosen().Set(_currentEventQeust.Value()); }); });
}

}
