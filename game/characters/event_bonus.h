#pragma once

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/data/models/event.h"
#include "game/data/user/user_character.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class CharacterNode;

// Of which event a screen tells what somebody is worth more.
ENUM(BonusEvent, Selected,  // the selected quest's: he is about to run
     Current)               // whichever quest is selected: the player plans at home

// Who is worth more during an event, and what of.
class EventBonus {
public:
    explicit EventBonus(Models::GameEventPtr gameEvent) : _event(std::move(gameEvent)) {}

    std::string GetEventBonusTitle() const;
    int GetCharacterBonusPercent(const std::string& characterID) const;

    // 0 unless the event can be played and a bonus counts there.
    static int PercentNow(const std::string& characterID, BonusEvent event = BonusEvent::Selected);
    static bool IsShownNow(BonusEvent event = BonusEvent::Selected);

private:
    Models::GameEventPtr _event;
};

class EventCharacterNode : public UIBase {
public:
    void Initialize(const OwnedCharacter& userCharacter, const std::string& rateText);

private:
    Ref<Orvane::CharacterNode> CharacterNode;
    Ref<Label> EventBonusRateText;
    Life _shown;
};

class EventBonusDialog : public DialogBase {
public:
    using DialogBase::Open;
    void Initialize();  // for the current event
    Stream<Unit> Open() override;

protected:
    void OnStart() override;

private:
    void ShowCharacters(const Models::GameEvent& event);

    Ref<Button> CloseButton;
    Ref<Label> EventBonusDetail, DateText;
    Ref<Entity> RashText;  // what a tower's bonus leaves out
    Ref<ScrollView> Scroll;
    Ref<Entity> ScrollContent;
    Ref<Entity> CharacterTemplate;
    std::string _detail;
    std::vector<Ref<EventCharacterNode>> poolCharas;
};

}
