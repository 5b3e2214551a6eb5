/*
 * Habits that Evening and others can share: closing messages, tapping on through pages, playing a
 * run. TapUntil and PlayRun work alike: they look for the object that marks the end, act once, let
 * time pass, and throw a TimeoutException when it runs out. Both close messages on the way, which
 * would otherwise cover what has to be touched.
 */
#include "tools/journey/habits.h"

#include <malloc.h>

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/large_memory.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "game/run/run_coordinator.h"
#include "tools/runner/runner.h"

namespace tools {

using namespace engine;

bool CloseMessage(Hand& hand)
{
    constexpr const char* messages[] = {"ImageInfoWindow/CloseButton", "Tips/CloseButton", "CloseMessageButton"};
    // Ends at the first that could be tapped, so one call closes one message.
    return std::ranges::any_of(messages, [&](const char* one) { return hand.TryTap(one); });
}

void TapUntil(Hand& hand, const std::string& name, const std::string& until, double seconds)
{
    constexpr double timeToRead = 1.5;
    const auto& world = World::Current();
    // If the goal is already there, nothing is tapped.
    for (const double end = Time().real + seconds; !world.FindByName(until); hand.Wait(timeToRead)) {
        if (Time().real >= end) throw TimeoutException("\"" + name + "\" doesn't lead to \"" + until + "\"");
        if (!CloseMessage(hand)) hand.TryTap(name);
    }
}

void PlayRun(Hand& hand, const RunToPlay& run)
{
    constexpr double timeBetweenLooks = 5;
    Runner runner(RunnerSkill::Of("average"), run.seed);
    const auto& world = World::Current();
    double look = Time().real;
    for (const double end = look + run.seconds; !world.FindByName(run.until); hand.Wait(1.0 / 60)) {
        if (Time().real >= end) throw TimeoutException("the run doesn't lead to \"" + run.until + "\"");
        // Before the run exists and after it has gone, there is nothing to steer.
        if (Orvane::RunCoordinator::TryInstance()) runner.Tick();  // while he reads, too: he lifts his thumbs
        CloseMessage(hand);
        if (!run.isDrawn || Time().real < look) continue;
        hand.Look();
        // Counted from the planned time, not from now, so delays don't add up.
        look += timeBetweenLooks;
    }
}

double MegabytesInUse()
{
    // Blocks in the heap and those mapped on their own are counted separately by malloc, so both
    // are added.
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd + LargeMemory::Used()) / (1 << 20);
}

}
