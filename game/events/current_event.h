#pragma once

#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "game/data/models/event.h"
#include "framework/names.h"

namespace Orvane {

// Several events may run at once, and one of them is the current one: that whose screen was opened last. A menu of
// events calls this before it shows anything. Of several of its kind the one that the player has chosen stays. One whose
// time is over throws.
const Models::GameEvent& EnterEvent(Models::GameEventType kind);

std::string EndOf(const Models::GameEvent& event);  // until when it can be played; nothing for one that stays

// The event's own picture that explains it, and whether this device has seen it by itself.
bool IsFirstVisit(Models::TipsSceneID scene, const Models::GameEvent& event);  // and then never again
Stream<Unit> OpenEventInfoDialog(const std::string& eventId);          // yields when the player has closed it

Stream<Unit> OpenEventMissions();  // the mission menu on those of events

namespace EventSceneLoader {

// The characters that missions of this event give.
std::vector<Stream<Unit>> GetPreLoaders(const Models::GameEvent& event);

}

}
