#pragma once

#include "game/quest/abstract_quest_list.h"

namespace Orvane {

namespace Quest::View {
class EncounterScheduleDialog;
class EventButton;
class TabGroup;
}

// Everyday quests under two tabs, and the way to the running event. What is on offer is asked for anew each time:
// bosses change three times a day, and quests come and go.
class NormalQuestList : public AbstractQuestList {
public:
    enum TabIndex { Normal = 0, Special = 1 };

    Stream<Quests> OnSelectedQuestMasters() const override { return _questMasters; }
    Stream<std::pair<Quests, std::string>> OnSelectedLastQuest() const override { return _lastQuest; }
    void Initialize(Orvane::ButtonBlock& buttonBlock) override;
    const Quests& GetQuestList(int tab) const { return tab == Special ? _special : _normal; }

protected:
    void OnEnable() override;
    virtual void OpenEvent(const Quest::Models::EventQuest& event);
    virtual Quests QuestsOf(const Quest::Models::EventQuest& event) const;  // that stand in this list
    void OfferEvent(const Quest::Models::EventQuest& event, const Quests& quests);

private:
    void UpdateQuestList();
    void UpdateQuestList(Function<void()> finish);
    void SetLastQuest();
    void OpenOn(TabIndex tab, const std::string& questID);
    bool OpenOnEvent(const std::string& questID);
    bool IsOfEvent(const std::string& questID) const;
    bool JumpToLink();
    Models::QuestPtr WhatFollows(const Models::QuestPtr& quest) const;
    void ShowEvents();
    void UnselectEvents();
    void SelectTab(int key);

    Ref<Quest::View::TabGroup> TabGroup;
    Ref<Entity> EventButtons;  // one for each event that can be played
    Ref<Entity> EventButtonTemplate;
    Ref<Button> OpenToEncounterSchedule;
    Ref<Quest::View::EncounterScheduleDialog> EncounterScheduleDialog;

    std::vector<Ref<Quest::View::EventButton>> _eventButtons;
    Quests _normal;
    Quests _special;
    bool _isInitialized = false;
    Subject<Quests> _questMasters;
    Subject<std::pair<Quests, std::string>> _lastQuest;
    Orvane::ButtonBlock* _buttonBlock = nullptr;
    SerialSubscription _loading;
};

}
