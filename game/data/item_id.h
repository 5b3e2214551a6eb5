#pragma once

#include <string>

namespace Orvane {

struct Item;

const std::string& IDOf(const Item& item);  // of its character or its row; empty for what is only counted

}
