#pragma once

#include "framework/names.h"

namespace Orvane {

// The party has landed on something soft. It flies up, so much of its skills' rest is over at once, and the boss whose
// pillow that was feels it in one of his shields.
void Bounce(const Component& boss, float charge, float shield = 400);

}
