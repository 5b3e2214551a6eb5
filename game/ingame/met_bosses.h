#pragma once

namespace Orvane {

namespace Models {
struct Enemy;
}

// Whoever has met a boss before wants to get at him, and knows how his fight begins. The device remembers whom.
bool HasMet(const Models::Enemy& boss);
void RememberMeeting(const Models::Enemy& boss);

}
