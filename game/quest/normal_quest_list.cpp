/*
 * Fills the two tabs and the row of event buttons, and decides on which quest the list opens. The
 * events come first, because the tabs leave out whatever stands behind a button. The boss
 * timetable is then loaded, _normal and _special are built from it, and a finishing step passed in
 * by the caller sends the result. On opening that goes out through _lastQuest, together with a
 * quest's id; after a tap on a tab or an event it goes through _questMasters.
 */
#include "game/quest/normal_quest_list.h"

#include <algorithm>
#include <set>

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_helper.h"
#include "game/data/models/event.h"
#include "game/data/tables/quest_tables.h"
#include "game/quest/quest_helper.h"
#include "game/quest/view/encounter_schedule.h"
#include "game/quest/view/event_button.h"
#include "game/quest/view/tab_group.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(NormalQuestList, TabGroup, EventButtons, EventButtonTemplate, OpenToEncounterSchedule, EncounterScheduleDialog)

namespace {

// Compares ids and not pointers, since the timed bosses in _special are copies of the quests known
// elsewhere.
bool Contains(const AbstractQuestList::Quests& quests, const std::string& id)
{
    return std::ranges::count(quests, id, [](const auto& quest) { return quest->ID; }) > 0;
}

}

void NormalQuestList::OnEnable()
{
    auto& sound = SoundPlayer::Instance();
    if (!sound.IsPlayingBGM("bgm_home")) sound.PlayBGM("bgm_home");
    // Before Initialize there is no _buttonBlock for new event buttons, so the first filling is
    // left to Initialize and each later showing refreshes the lists here.
    if (_isInitialized) UpdateQuestList();
}

void NormalQuestList::Initialize(Orvane::ButtonBlock& buttonBlock)
{
    TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::QuestSelect).Subscribe().AddTo(this);
    // Kept as a bare pointer and used whenever a button is added later, so the block must outlive
    // this list. It has to be set before UpdateQuestList below.
    _buttonBlock = &buttonBlock;
    TabGroup->OnTap().Subscribe([this](int key) { SelectTab(key); }).AddTo(this);
    TabGroup->Initialize(buttonBlock, false);
    OpenToEncounterSchedule->Self().SetActive(false);
    BindToOnClick(OpenToEncounterSchedule, buttonBlock, MenuButtonType::Common, [this] {
        return EncounterScheduleDialog->Open();
    }).AddTo(this);
    // This may send to _lastQuest as soon as the timetable is there, and a Subject doesn't repeat
    // a value for those who subscribe afterwards.
    UpdateQuestList();
    _isInitialized = true;
}

// ---- What is on offer

void NormalQuestList::UpdateQuestList()
{
    // Has to come before the tabs are built: IsOfEvent looks at the buttons' quests, and with old
    // buttons an event's quests could turn up under a tab.
    ShowEvents();
    UpdateQuestList([this] { SetLastQuest(); });
}

void NormalQuestList::ShowEvents()
{
    const auto now = OrvaneDateTime::Now();
    // A copy, so that dropping the events not running now leaves the shared list whole. Both the
    // start and the end still count as running.
    auto events = gv::Instance().CurrentEvents;
    std::erase_if(events,
                  [now](const auto& event) { return now < event->StartDate || now > event->AchievableEndDate; });
    // Buttons are added but not taken away. If five events shrink to three, five buttons stay and
    // the last two are given null below.
    while (_eventButtons.size() < events.size()) {
        const auto button =
            TemplateFactory::Clone<Quest::View::EventButton>(*EventButtonTemplate, {.parent = EventButtons.Get()});
        button->Initialize(*_buttonBlock);
        button->OnSelectedEvent()
            .Subscribe([this](const Quest::Models::EventQuest& event) { OpenEvent(event); })
            .AddTo(this);
        _eventButtons.push_back(button);
    }
    for (std::size_t i = 0; i < _eventButtons.size(); ++i) {
        _eventButtons[i]->UpdateEvent(i < events.size() ? events[i] : nullptr);
    }
    UnselectEvents();
}

void NormalQuestList::UnselectEvents()
{
    for (const auto& button : _eventButtons) button->ForceUnselected();
}

void NormalQuestList::UpdateQuestList(Function<void()> finish)
{
    using enum Models::QuestType;
    // Assigning to _loading drops the load before it, so after two quick taps just the later one's
    // finish runs.
    _loading = MasterHelper::LoadMaster<Models::BossCycleQuest>("BCQCatalogue")
                   .Subscribe([this, finish](const auto& timetable) {
                       const auto now = OrvaneDateTime::Now();
                       std::set<std::string_view> planned;
                       // A quest named in any slot is kept out of the ordinary lists at all hours;
                       // it gets in through its slot alone, further down.
                       for (const auto& slot : timetable->BossCycleQuests) planned.insert(slot.QuestID);
                       const auto open = [&](std::initializer_list<Models::QuestType> types) {
                           Quests quests;
                           // The order of the types given is the order shown: all Normal quests
                           // stand before the Material ones, each group as QuestList has it.
                           for (const auto type : types) {
                               for (const auto& quest : gv::Instance().QuestList()) {
                                   if (quest->Type == type && !planned.contains(quest->ID) && !IsOfEvent(quest->ID) &&
                                       QuestHelper::QuestIsInTimeAndNotTutotail(*quest, now)) {
                                       quests.push_back(quest);
                                   }
                               }
                           }
                           return quests;
                       };
                       _normal = open({Normal, Material});
                       _special = open({Special});
                       for (const auto* slot : timetable->GetIsInRangeDateTime(now)) {
                           const auto quest = gv::Instance().GetQuestByID(slot->QuestID, now);
                           if (!quest) continue;
                           // The change is made to a copy, or the shorter end would show wherever
                           // else the quest is used.
                           auto present = *quest;  // for these hours it ends with them
                           present.GetEndDate = slot->GetEndDateTime(now);
                           _special.push_back(std::make_shared<const Models::Quest>(std::move(present)));
                       }
                       finish();
                   });
}

// ---- Where it opens

// Who has cleared a quest sees at once which one it has opened.
Models::QuestPtr NormalQuestList::WhatFollows(const Models::QuestPtr& quest) const
{
    // Goes one step at most, and looks through _normal, so the lists must be built already. If A
    // is cleared and B waits for A but also needs a higher level than the player has, the list
    // stays on A.
    if (!quest || !QuestHelper::IsQuestClear(quest->ID)) return quest;
    const auto next = std::ranges::find_if(_normal, [&](const auto& one) {
        return one->ReleaseConditionQuest == quest->ID && QuestHelper::IsQuestUnlocked(*one) &&
               !QuestHelper::IsQuestClear(one->ID);
    });
    return next == _normal.end() ? quest : *next;
}

void NormalQuestList::SetLastQuest()
{
    // A link goes before the remembered quest. That one is looked for behind the event buttons,
    // then under Normal, then under Special; if it is nowhere on offer, the Normal tab opens.
    if (JumpToLink()) return;
    const auto selected = WhatFollows(gv::Instance().SelectedQuest);
    if (selected) {
        if (OpenOnEvent(selected->ID)) return;
        for (const auto tab : {Normal, Special}) {
            if (Contains(GetQuestList(tab), selected->ID)) return OpenOn(tab, selected->ID);
        }
    }
    TabGroup->ForceTabChanged(Normal, true);
}

bool NormalQuestList::JumpToLink()
{
    const auto id = gv::Instance().SceneParameter.GetQuestID();
    const auto quest = id.empty() ? nullptr : gv::Instance().GetQuestByID(id);
    // An empty or unknown id counts as no link and leaves the choice to SetLastQuest.
    if (!quest) return false;
    if (OpenOnEvent(id)) return true;
    // The type alone decides the tab here: Special and BossCycle go to Special, and the rest,
    // Material among them, to Normal.
    const bool isSpecial = quest->Type == Models::QuestType::Special || quest->Type == Models::QuestType::BossCycle;
    OpenOn(isSpecial ? Special : Normal, id);
    return true;
}

// An event's quests stand behind its button and nowhere else.
bool NormalQuestList::IsOfEvent(const std::string& questID) const
{
    return std::ranges::any_of(_eventButtons,
                               [&](const auto& button) { return Contains(QuestsOf(button->EventQuest()), questID); });
}

bool NormalQuestList::OpenOnEvent(const std::string& questID)
{
    for (const auto& button : _eventButtons) {
        const auto quests = QuestsOf(button->EventQuest());
        if (!Contains(quests, questID)) continue;
        // The other buttons need no unselecting, as ShowEvents has done that at the start of the
        // same update.
        button->ForceSelect(false);
        TabGroup->ForceUnselectedAll();
        OpenToEncounterSchedule->Self().SetActive(false);
        _lastQuest.OnNext({quests, questID});
        return true;
    }
    return false;
}

void NormalQuestList::OpenOn(TabIndex tab, const std::string& questID)
{
    TabGroup->ForceTabChanged(tab, false);
    OpenToEncounterSchedule->Self().SetActive(tab == Special);
    _lastQuest.OnNext({GetQuestList(tab), questID});
}

// ---- What the player chooses

void NormalQuestList::OpenEvent(const Quest::Models::EventQuest& event)
{
    using enum Models::GameEventType;
    // These two kinds have menus of their own, so the list, its marks and its listeners stay as
    // they were.
    if (event.EventType == TreasureHunter || event.EventType == TrialTower) {
        const auto* menu = event.EventType == TrialTower ? "TrialTower" : "TreasureHunter";
        MenuTransitionController::Instance().Open(menu).Subscribe().AddTo(this);
        return;
    }
    OfferEvent(event, QuestsOf(event));
}

NormalQuestList::Quests NormalQuestList::QuestsOf(const Quest::Models::EventQuest& event) const { return event.Quests; }

void NormalQuestList::OfferEvent(const Quest::Models::EventQuest& event, const Quests& quests)
{
    // All marks go first, so that what is marked afterwards is the chosen banner alone.
    UnselectEvents();
    for (const auto& button : _eventButtons) {
        if (button->EventQuest().EventBannerName == event.EventBannerName) button->ForceSelect(false);
    }
    TabGroup->ForceUnselectedAll();
    OpenToEncounterSchedule->Self().SetActive(false);
    _questMasters.OnNext(quests);
}

void NormalQuestList::SelectTab(int key)
{
    UnselectEvents();
    OpenToEncounterSchedule->Self().SetActive(key == Special);
    // The marks change at once, but the quests follow when the timetable is there. The event
    // buttons aren't renewed here; they stay as the last full update left them.
    UpdateQuestList([this, key] { _questMasters.OnNext(GetQuestList(key)); });
}

}
