/*
 * Checks a folder, "content" by default, prints the faults and returns 1 if there are any; with
 * --blocks as the only argument it lists the points of blocks instead.
 */
#include <cstdio>
#include <string_view>

#include "tools/content_check/content_check.h"

int main(int count, char** arguments)
{
    constexpr const char* content = "content";
    if (count == 2 && std::string_view(arguments[1]) == "--blocks") {
        for (const auto& one : Orvane::JudgeContent(content)) std::printf("%5.1f %s\n", one.Points, one.Block.c_str());
        return 0;
    }
    const auto faults = Orvane::CheckContent(count > 1 ? arguments[1] : content);
    for (const auto& fault : faults) std::puts(fault.Text().c_str());
    std::printf("%zu faults\n", faults.size());
    return faults.empty() ? 0 : 1;
}
