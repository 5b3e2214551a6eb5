#include "tools/journey/journey.h"

#include <cstdio>

#include "engine/core/exception.h"
#include "engine/core/files.h"

namespace tools {

using namespace engine;

Journey::Journey(const std::string& path, std::string shots)
    : _steps(Json::Parse(ReadFile(path), path)), _shots(std::move(shots))
{
    if (_steps.Items().empty()) throw FormatException(path + " is no list of steps.");
}

bool Journey::Play(Hand& hand)
{
    int passed = 0;
    for (const auto& step : _steps.Items()) {
        try {
            Do(step, hand);
            ++passed;
        } catch (const std::exception& error) {
            std::printf("step %d %s: %s\n", passed + 1, step.Text().c_str(), error.what());
            hand.Shoot(_shots + "/failed.png");
            std::printf("%d passed, 1 failed\n", passed);
            return false;
        }
    }
    std::printf("%d passed, 0 failed\n", passed);
    return true;
}

void Journey::Do(const Json& step, Hand& hand) const
{
    const auto text = [&](std::string_view key) { return step[key].AsString(); };
    const bool hasTime = step.Find("seconds");
    const double patience = step["seconds"].AsNumber(Hand::Patience);
    if (step.Find("wait")) {
        hand.WaitFor(text("wait"), patience);
    } else if (step.Find("gone")) {
        hand.WaitUntilGone(text("gone"), patience);
    } else if (step.Find("tap")) {
        hand.Tap(text("tap"), patience);
    } else if (step.Find("hold")) {
        hand.Hold(text("hold"), hasTime ? patience : 1);
    } else if (step.Find("swipe")) {
        hand.Swipe(text("swipe"), text("on"));
    } else if (step.Find("type")) {
        hand.Type(text("type"), text("in"));
    } else if (step.Find("expect")) {
        hand.Expect(text("expect"), text("in"), patience);
    } else if (step.Find("key")) {
        hand.Press(text("key"));
    } else if (step.Find("shot")) {
        hand.Shoot(_shots + "/" + text("shot"));
    } else if (hasTime) {
        hand.Wait(patience);
    } else {
        throw ArgumentException("no known verb");
    }
}

}
