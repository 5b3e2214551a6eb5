#pragma once

#include <string>

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(InformationType, Information = 0, Gacha = 1, Update = 2, Event = 3, Bug = 4, Another = 5)

// How a notice of the kind is marked in a list. An unknown kind is an ArgumentException.
std::string ConvertToCategoryName(InformationType type);
std::string ConvertToColor(InformationType type);

}
