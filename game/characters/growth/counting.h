#pragma once

#include <string_view>

#include "engine/ui/label.h"
#include "framework/names.h"

namespace Orvane {

// Lets a number run up or down to its new value and hop once, so that the player sees what he got. One that doesn't
// change stays still.
void CountUp(const Ref<engine::Label>& label, float from, float to, std::string_view format = "#,0.#");

}
