#pragma once

// What nearly every test includes, read once for all of them.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/component.h"
#include "engine/rx/flow.h"
#include "engine/rx/stream.h"
