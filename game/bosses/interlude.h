#pragma once

#include <functional>
#include <string>

#include "framework/names.h"

namespace Orvane {

class CustomizableBehaviour;

// What a boss does between his attacks, and nobody is hurt by. After this time, as soon as he has ended what he does,
// he plays the motion, and begins nothing new until it is over.
Flow<Unit> PlayInterlude(Ref<CustomizableBehaviour> boss, float after, std::string motion,
                         std::function<void()> begins);

}
