/*
 * Takes a tool's words in pairs: ReadOptions looks up the reader for each name and hands it the
 * next word, and a reader made by Into writes the value through a reference. So the variable has
 * to outlive its reader.
 */
#include "tools/runner/command_line.h"

#include "engine/core/exception.h"
#include "engine/core/text.h"

namespace tools {

using namespace engine;

void ReadOptions(int count, char** words, const std::map<std::string_view, OptionReader>& options)
{
    // Word 0 is no option. If a later pair throws, the earlier ones have been written already.
    for (int i = 1; i < count; i += 2) {
        const std::string name = words[i];
        const auto option = options.find(name);
        if (option == options.end()) throw ArgumentException("there is no option " + name);
        if (i + 1 == count) throw ArgumentException("there is no value behind " + name);
        option->second(words[i + 1]);
    }
}

OptionReader Into(int& number)
{
    return [&number](const std::string& value) { number = ParseNumber<int>(value); };
}
OptionReader Into(double& number)
{
    return [&number](const std::string& value) { number = ParseNumber<double>(value); };
}
OptionReader Into(std::string& text)
{
    return [&text](const std::string& value) { text = value; };
}
OptionReader Into(std::vector<int>& numbers)
{
    return [&numbers](const std::string& value) {
        // The list replaces what stood there before: "18,21" leaves just these two.
        numbers.clear();
        for (const auto& one : Split(value, ",")) numbers.push_back(ParseNumber<int>(one));
    };
}
OptionReader Into(std::vector<std::string>& texts)
{
    return [&texts](const std::string& value) { texts = Split(value, ","); };
}

}
