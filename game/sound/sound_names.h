#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

// Of all sounds that the game has, those whose names begin so.
std::vector<std::string> SoundsNamed(std::initializer_list<std::string_view> beginnings);

}
