#pragma once

#include "engine/core/geometry.h"
#include "framework/names.h"

namespace Orvane {

// A place in the world, moved aside until what stands there, this wide to either side, is wholly in the picture.
Vector3 InPicture(const Vector3& at, float half);

}
