/*
 * Sends a player from home towards a quest, with the session's connections served by a RoomService
 * that lives in the test and moves on with the stage's frames.
 */
#pragma once

#include "game/quest/quest_helper.h"
#include "game/server/backend_api.h"
#include "game/session/session_manager.h"
#include "service/rooms/room_service.h"
#include "tests/home/at_home.h"

// A player at home who sets out for a quest. Even alone he takes a room.
class OnTheRoad : public AtHome {
protected:
    explicit OnTheRoad(bool areServicesKept = false) : AtHome(areServicesKept)
    {
        Orvane::SessionManager::SetAccess(
            {[this] { return rooms.Connect(); }, [] { return Orvane::BackendAPI::Current().SessionTicket; }});
        // Rooms run on unscaled time, so a slowed or halted game clock doesn't hold up their
        // traffic.
        engine::EveryFrame()
            .Subscribe([this](engine::Unit) { rooms.Tick(engine::Time().unscaledDelta); })
            .AddTo(stage->life);
    }
    ~OnTheRoad() override { stage.reset(); }  // before its rooms

    void OpenDeckFor(const char* quest)
    {
        Orvane::QuestHelper::SelectQuest(State().GetQuestByID(quest));
        auto& hand = stage->hand;
        hand.Tap("OpenToQuestChoice");
        hand.Tap("Tips/CloseButton");
        hand.WaitUntilGone("Tips");
        OpenDeck();
    }
    void OpenDeck()
    {
        auto& hand = stage->hand;
        hand.Tap("OpenToDeckSelect");
        hand.WaitFor("Menu_DeckSelect");
        stage->Pass(0.6s);
        hand.Tap("Menu_DeckSelect/OKButton");
        stage->Pass(0.6s);
    }

    // Derived members die before those of the base, so without the reset in the destructor the
    // stage's subscription would outlive the rooms it ticks.
    service::RoomService rooms{[this](const std::string& ticket) { return services->PlayerOf(ticket); }};
};
