#pragma once

#include "framework/names.h"

// The services speak of the game's records by their own names.
namespace service {
using namespace Orvane;
}
