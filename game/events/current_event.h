#pragma once

#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "framework/names.h"
#include "game/data/models/event.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

// Several events may run at once, and one of them is the current one: that whose screen was opened last. A menu of
// events calls this before it shows anything. Of several of its kind the one that the player has chosen stays. One
// whose time is over throws.
const Models::GameEvent& EnterEvent(Models::GameEventType kind);

std::string EndOf(const Models::GameEvent& event);  // until when it can be played; nothing for one that stays
std::string TimeUntilItsGone(const Models::GameEvent& event);  // with its shop and all that takes what it gave

// What explains an event shows by itself at the first visit on this device, and then never again.
bool IsFirstVisit(Models::TipsSceneID scene, const Models::GameEvent& event);
Stream<Unit> ExplainAtFirstVisit(Models::TipsSceneID scene, const Models::GameEvent& event);  // with its own picture

Stream<Unit> OpenEventMissions();  // the mission menu on those of events

namespace EventSceneLoader {

// What the menu of this kind wants to have on the device: the event's own pictures, and the faces of those whom its
// missions give.
Stream<ILoadableMenu::LoadList> GetPreLoaders(Models::GameEventType kind);

}

}
