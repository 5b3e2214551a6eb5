#include "engine/rx/stream.h"

#include "engine/core/log.h"
#include "engine/rx/combine.h"

namespace engine {

namespace rx {

void ReportUnhandled(const std::exception_ptr& error) { LogError("stream", error); }
void ReportSubscriber(const std::exception_ptr& error) { LogError("subscriber", error); }

void RunLast(const Function<void()>& function)
{
    try {
        if (function) function();
    } catch (...) {
        ReportSubscriber(std::current_exception());
    }
}

}

Stream<Unit> ReturnUnit()
{
    static const auto unit = Return(Unit{});
    return unit;
}

Stream<Unit> WaitAll(std::vector<Stream<Unit>> streams)
{
    return Merge(std::move(streams)).Filter([](const Unit&) { return false; }).Concat(ReturnUnit());
}

}
