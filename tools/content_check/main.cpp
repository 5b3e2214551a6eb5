#include <cstdio>

#include "engine/app/engine.h"
#include "tools/content_check/content_check.h"

int main(int count, char** arguments)
{
    engine::Engine engine{engine::EngineSettings{}};  // judges the blocks of the course
    const auto faults = Orvane::CheckContent(count > 1 ? arguments[1] : "content");
    for (const auto& fault : faults) std::puts(fault.Text().c_str());
    std::printf("%zu faults\n", faults.size());
    return faults.empty() ? 0 : 1;
}
