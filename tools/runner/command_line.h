#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/function.h"

namespace tools {

// The words behind a tool's name: names of options, each followed by its value, which goes where the tool wants it:
//
//     ReadOptions(count, words, {{"--runs", Into(runs)}, {"--skill", Into(skills)}});
//
// An ArgumentException names what is unknown, or lacks a value.
using OptionReader = engine::Function<void(const std::string& value)>;
void ReadOptions(int count, char** words, const std::map<std::string_view, OptionReader>& options);

OptionReader Into(int& number);
OptionReader Into(double& number);
OptionReader Into(std::string& text);
OptionReader Into(std::vector<int>& numbers);  // with commas between
OptionReader Into(std::vector<std::string>& texts);

}
