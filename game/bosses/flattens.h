#pragma once

namespace Orvane {

class PlayerController;

// Whom something heavy has struck stays below it for so many seconds, instead of being thrown up.
void LieFlat(PlayerController& party, float seconds);

}
