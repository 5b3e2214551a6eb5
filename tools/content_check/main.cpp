#include <cstdio>

#include "tools/content_check/content_check.h"

int main(int count, char** arguments)
{
    const auto faults = Orvane::CheckContent(count > 1 ? arguments[1] : "content");
    for (const auto& fault : faults) std::puts(fault.Text().c_str());
    std::printf("%zu faults\n", faults.size());
    return faults.empty() ? 0 : 1;
}
