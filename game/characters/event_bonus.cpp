/*
 * Looks up the bonus an event gives to certain characters and lists those characters in a dialog.
 * The static calls answer for the current event and give 0 when no bonus is to be shown. On each
 * opening the dialog reads the current event again, fills its texts and hands the bonus characters
 * to a pool of nodes, which are reused from one opening to the next.
 */
#include "game/characters/event_bonus.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/quest/quest_helper.h"
#include "game/state/gv.h"
#include "game/ui/character_detail_dialog.h"
#include "game/ui/character_node.h"

namespace Orvane {

FIELDS(EventCharacterNode, CharacterNode, EventBonusRateText)
FIELDS(EventBonusDialog, BASE(DialogBase), CloseButton, EventBonusDetail, DateText, RashText, Scroll, ScrollContent,
       CharacterTemplate)

std::string EventBonus::GetEventBonusTitle() const
{
    if (!_event) return "";
    switch (_event->EventType) {
        case Models::GameEventType::TreasureHunter:
            return "獲得できるトレジャーメダル";
        case Models::GameEventType::TrialTower:
            return "獲得できるスコア";
        default:
            return "None";
    }
}

int EventBonus::GetCharacterBonusPercent(const std::string& characterID) const
{
    if (!_event) return 0;
    const auto& list = _event->EventBonusCharacterList;
    const auto found = std::ranges::find(list, characterID, &Models::EventCharacterData::ID);
    // A character missing from the event's list has no bonus, which is not an error.
    return found == list.end() ? 0 : found->EventBonusRate;
}

bool EventBonus::IsShownNow(BonusEvent event)
{
    const auto& current = gv::Instance().CurrentEvent;
    // Selected asks for more than a current event: the player must also have that event selected.
    if (!current || (event == BonusEvent::Selected && !gv::Instance().IsSelectedEvent())) return false;
    return (current->EventType == Models::GameEventType::TreasureHunter ||
            current->EventType == Models::GameEventType::TrialTower) &&
           OrvaneDateTime::Now() <= current->AchievableEndDate;
}

int EventBonus::PercentNow(const std::string& characterID, BonusEvent event)
{
    return IsShownNow(event) ? EventBonus(gv::Instance().CurrentEvent).GetCharacterBonusPercent(characterID) : 0;
}

void EventCharacterNode::Initialize(const OwnedCharacter& userCharacter, const std::string& rateText)
{
    // Nodes are reused, so the long tap of the previous character has to go first. Otherwise one
    // long tap would open a dialog for each character the node has ever shown.
    _shown.Clear();
    CharacterNode->Initialize(userCharacter);
    EventBonusRateText->SetText(rateText);
    CharacterNode->OnLongTapAsObservable()
        .FlatMap([id = userCharacter->ID](Unit) {
            return CharacterDetailDialog::ShowCharacter(id, CharacterDetailStatus::Max);
        })
        .Subscribe()
        .AddTo(_shown);
}

void EventBonusDialog::OnStart() { BindClose(CloseButton); }

void EventBonusDialog::Initialize()
{
    const auto& event = gv::Instance().CurrentEvent;
    if (!event) return;
    // Keeps the text with its {bonus} mark from the first time. After SetText the label no longer
    // has the mark, and a later event would find nothing to replace.
    if (_detail.empty()) _detail = EventBonusDetail->Text();
    EventBonusDetail->SetText(Replace(_detail, "{bonus}", EventBonus(event).GetEventBonusTitle()));
    RashText->SetActive(event->EventType == Models::GameEventType::TrialTower);
    const auto left = QuestHelper::IsInEventRemainingTime(*event);
    const bool isPermanent = QuestHelper::IsPermanent(event->StartDate, event->AchievableEndDate);
    // The remaining time appears only if there is one and the event is not permanent; otherwise
    // the label is emptied, which also removes the text of an earlier opening.
    DateText->SetText(left && !isPermanent ? "残り" + *left : "");
    ShowCharacters(*event);
}

void EventBonusDialog::ShowCharacters(const Models::GameEvent& event)
{
    constexpr int evolution = 2;
    constexpr int level = 30;
    std::size_t used = 0;
    for (const auto& entry : event.EventBonusCharacterList) {
        if (entry.ID.empty()) continue;
        // The pool grows only when every node in it is taken, and it does not shrink.
        if (used == poolCharas.size()) {
            poolCharas.push_back(
                TemplateFactory::Clone<EventCharacterNode>(*CharacterTemplate, {.parent = ScrollContent.Get()}));
        }
        const auto master = MasterLoader::GetMaster<Models::Character>(entry.ID);
        if (!master) continue;
        // Built from master data alone and raised to the evolution and level above, so the list
        // shows characters the player may not own, and the player's own are not touched.
        UserCharacter grown(master);
        grown.Evolution = evolution;
        grown.LV = level;
        // The count moves on only for entries that are really shown, so the used nodes stay
        // together at the front. With six nodes and four characters, nodes 4 and 5 are switched
        // off below.
        const auto& node = poolCharas[used++];
        node->SetActive(true);
        node->Initialize(std::make_shared<const UserCharacter>(std::move(grown)), entry.EventBonusRateText());
    }
    for (std::size_t i = used; i < poolCharas.size(); ++i) poolCharas[i]->SetActive(false);
}

Stream<Unit> EventBonusDialog::Open()
{
    return Defer([this] {
        // Filled at subscription, before the base dialog opens, so each opening shows the event
        // current at that time.
        Initialize();
        Scroll->ScrollToTop();
        return DialogBase::Open();
    });
}

}
