/*
 * Takes the player from home through the quest page to the deck menu and its OK button, for tests
 * that need a run about to start.
 */
#pragma once

#include "game/quest/quest_helper.h"
#include "tests/home/at_home.h"

// A player at home who sets out for a quest.
struct OnTheRoad : AtHome {
    void OpenDeckFor(const char* quest)
    {
        // Selected first, so that the quest page can open on it.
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
};
