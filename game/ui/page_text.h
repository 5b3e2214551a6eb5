#pragma once

#include <string>
#include <string_view>

#include "framework/names.h"

namespace Orvane {

// The text of an HTML page as a label shows it: headings, bold type, lists and links. Damaged pages give what can be
// read of them, and nothing in a page can pass for a tag of ours.
std::string PageText(std::string_view html);

}
