#pragma once

#include <string>
#include <vector>

#include "framework/names.h"

namespace Orvane {

// One element of an article: its kind, "Text" or "Image", and what belongs to it.
struct LayoutNode {
    std::vector<std::string> Values;
};

// An article that comes as data, in reading order.
struct LayoutData {
    std::vector<LayoutNode> Layout;
};

}
