#pragma once

// What nearly every file includes, read once for all of them. Only what rarely changes, since everything follows.
#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <ranges>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/app/engine.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/net/value.h"
#include "engine/object/component.h"
#include "engine/rx/combine.h"
#include "engine/rx/flow.h"
#include "engine/rx/time.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
