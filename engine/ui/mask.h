#pragma once

#include "engine/object/component.h"

namespace engine {

// Cuts off what is below its object where it leaves the rectangle, for eyes and fingers. Scroll views do so anyway.
class Mask final : public Component {};

}
