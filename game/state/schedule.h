#pragma once

namespace Orvane::EtcHelper {

// When the day or the events have changed, what the game knows is out of date: the player reads so and begins anew.
bool CheckDayChangedSinceLastScene();  // true: he is on his way out
void CheckNewEvent();

}
