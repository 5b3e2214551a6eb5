/*
 * Plays a written list of steps on the game through a Hand. The constructor unfolds journeys named
 * inside a journey into one flat list, so playing is a plain loop. Play gives the steps in order
 * to Do, which picks the action by the verb that VerbOf finds, and an exception from a step ends
 * the journey as a failure. Memory, frame times and the running Recorder stay in the Journey from
 * step to step, so a later step can compare with or end what an earlier one began.
 */
#include "tools/journey/journey.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/ui/display.h"
#include "tools/journey/evening.h"
#include "tools/journey/habits.h"

namespace tools {

using namespace engine;

namespace {

// The verb of a step. What else stands in the step must belong to it: a misspelt word would pass as a step that only
// waits.
std::string_view VerbOf(const Json& step)
{
    // The order counts, because "seconds" is both a verb and an addition. It stands below the
    // verbs that allow it, so {"wait": "Menu_Home", "seconds": 30} is found as a wait and not as a
    // pause. A step with two other verbs fails: the first one in the table doesn't list the
    // second.
    static const std::pair<std::string_view, std::vector<std::string_view>> verbs[] = {{"wait", {"seconds"}},
                                                                                       {"gone", {"seconds"}},
                                                                                       {"tap", {"seconds", "until"}},
                                                                                       {"hold", {"seconds"}},
                                                                                       {"swipe", {"on"}},
                                                                                       {"run", {"seconds"}},
                                                                                       {"type", {"in"}},
                                                                                       {"expect", {"in", "seconds"}},
                                                                                       {"key", {}},
                                                                                       {"shot", {}},
                                                                                       {"journey", {"times"}},
                                                                                       {"seconds", {}},
                                                                                       {"memory", {}},
                                                                                       {"frames", {}},
                                                                                       {"evening", {}},
                                                                                       {"film", {"every"}},
                                                                                       {"screen", {}},
                                                                                       {"listen", {}}};
    for (const auto& [verb, others] : verbs) {
        if (!step.Find(verb)) continue;
        for (const auto& [key, value] : step.Members()) {
            if (key == verb || std::ranges::find(others, key) != others.end()) continue;
            throw ArgumentException("\"" + std::string(verb) + "\" doesn't go with \"" + key + "\"");
        }
        return verb;
    }
    throw ArgumentException("no known verb");
}

const std::string& TextOf(const Json& step, std::string_view key)
{
    const auto& text = step[key].AsString();
    if (text.empty()) throw ArgumentException("\"" + std::string(key) + "\" must be a text");
    return text;
}

double SecondsOf(const Json& step, double otherwise)
{
    // -1 stands for what isn't a number, so that and negative numbers fail alike. Zero passes.
    const double seconds = step.Find("seconds") ? step["seconds"].AsNumber(-1) : otherwise;
    if (seconds < 0) throw ArgumentException("\"seconds\" must be a number");
    return seconds;
}

// Its own steps, and in the places where it names other journeys theirs.
void AddSteps(const std::string& path, std::vector<Json>& steps, int depth = 0)
{
    // The first file has depth 0, so journeys may nest ten deep below it. A file that names itself
    // would otherwise unfold without end.
    if (depth > 10) throw FormatException(path + " leads back to itself");
    const auto own = Json::Parse(ReadFile(path), path);
    if (own.Items().empty()) throw FormatException(path + " has no steps");
    for (const auto& step : own.Items()) {
        // Steps without this key aren't checked yet; a misspelt verb among them comes to light in
        // Do, when its turn comes.
        if (step.Find("journey") && VerbOf(step) == "journey") {
            const auto other = std::filesystem::path(path).replace_filename(TextOf(step, "journey"));
            // Fractions are cut off: 2.9 plays it twice, while 0.5 becomes 0 and is refused.
            const int times = step.Find("times") ? static_cast<int>(step["times"].AsNumber(0)) : 1;
            if (times < 1) throw ArgumentException("\"times\" must be a number");
            for (int i = 0; i < times; ++i) AddSteps(other, steps, depth + 1);
        } else {
            steps.push_back(step);
        }
    }
}

}

Journey::Journey(const std::string& path, std::string shots) : _shots(std::move(shots)) { AddSteps(path, _steps); }

bool Journey::Play(Hand& hand)
{
    int passed = 0;
    for (const auto& step : _steps) {
        try {
            Do(step, hand);
            // Asked after the step, since the first "frames" step sets the flag itself and this
            // first call to FrameTimes starts the timing. Fetching after each step lets a slow
            // frame be told with the step it fell in.
            if (_areFramesTimed) {
                for (const auto& time : hand.FrameTimes()) _frames.push_back({time, step.Text()});
            }
            ++passed;
        } catch (const std::exception& error) {
            // Counts in the unfolded list: after a journey of three steps played twice, the next
            // step is 7.
            std::printf("step %d %s: %s\n", passed + 1, step.Text().c_str(), error.what());
            Shoot(hand, "failed.png");
            std::printf("%d passed, 1 failed\n", passed);
            return false;
        }
    }
    std::printf("%d passed, 0 failed\n", passed);
    return true;
}

void Journey::Shoot(Hand& hand, const std::string& name) const
{
    if (!_shots.empty()) hand.Shoot(_shots + "/" + name);
}

void Journey::ExpectMemory(double more)
{
    const double now = MegabytesInUse();
    // 0 means not measured yet. The base stays that of the first such step, so slow growth adds
    // up: with 200 MB at first, a later {"memory": 30} fails above 230.
    if (_memory == 0) _memory = now;
    std::printf("%.1f MB in use\n", now);
    if (now > _memory + more) throw Exception("memory has grown by " + std::to_string(now - _memory) + " MB");
}

void Journey::TellFrames(const std::string& name)
{
    constexpr double felt = 25;  // by who plays
    // std::exchange sets the flag and gives its old value, so the first step of this kind just
    // switches timing on. The test for no frames also keeps the mean below from dividing by zero.
    if (!std::exchange(_areFramesTimed, true) || _frames.empty()) return;
    double sum = 0, longest = 0;
    int missed = 0;  // in a row
    for (const auto& [time, during] : _frames) {
        sum += time.milliseconds;
        longest = std::max(longest, time.milliseconds);
        missed = std::max(missed, time.missed);
        // Frames of 10, 12 and 38 ms give one line for the last, then a summary of 3 frames of
        // 20.0 ms, the longest 38.0.
        if (time.milliseconds <= felt) continue;
        std::printf("%6.1f ms at %.2f s, in %s\n", time.milliseconds, time.at, during.c_str());
    }
    std::printf("%s: %zu frames of %.1f ms, the longest %.1f", name.c_str(), _frames.size(),
                sum / static_cast<double>(_frames.size()), longest);
    if (missed > 0) std::printf("; at most %d in a row showed nothing new", missed);
    std::puts("");
    _frames.clear();
}

void Journey::Do(const Json& step, Hand& hand)
{
    // Checked before anything is done, so a step with a wrong word doesn't touch the game.
    const auto verb = VerbOf(step);
    const auto text = [&](std::string_view key) { return TextOf(step, key); };
    const auto patience = [&] { return SecondsOf(step, Hand::Patience); };
    if (verb == "wait") {
        hand.WaitFor(text(verb), patience());
    } else if (verb == "gone") {
        hand.WaitUntilGone(text(verb), patience());
    } else if (verb == "tap" && step.Find("until")) {
        // Has to be asked before the plain tap, which would take the step and pass over "until".
        TapUntil(hand, text(verb), text("until"), SecondsOf(step, 60));
    } else if (verb == "tap") {
        hand.Tap(text(verb), patience());
    } else if (verb == "hold") {
        hand.Hold(text(verb), SecondsOf(step, 1));
    } else if (verb == "swipe") {
        hand.Swipe(text(verb), step.Find("on") ? text("on") : "");
    } else if (verb == "run") {
        PlayRun(hand, {.until = text(verb), .seconds = SecondsOf(step, 600), .isDrawn = !_shots.empty()});
    } else if (verb == "type") {
        hand.Type(text(verb), text("in"));
    } else if (verb == "expect") {
        hand.Expect(text(verb), text("in"), patience());
    } else if (verb == "key") {
        hand.Press(text(verb));
    } else if (verb == "evening") {
        Evening(hand, _shots).Spend(static_cast<int>(step[verb].AsNumber(0)));
    } else if (verb == "memory") {
        ExpectMemory(step[verb].AsNumber(0));
    } else if (verb == "frames") {
        TellFrames(text(verb));
    } else if (verb == "shot") {
        Shoot(hand, text(verb));
    } else if (verb == "screen") {
        const auto size = Split(text(verb), "x");
        // Both "750" and "1x2x3" fail here, with one piece and with three.
        if (size.size() != 2) throw ArgumentException("a screen is as \"750x1334\"");
        const Vector2 pixels{ParseNumber<float>(size[0]), ParseNumber<float>(size[1])};
        Display::Current().SetDevice(pixels, {0, 0, pixels.x, pixels.y});
    } else if (verb == "listen") {
        const auto& name = step[verb].AsString();
        // The old recorder has to go first: its destructor clears the mixer's listener, and would
        // clear the new one's if that were already set. The name is read without TextOf, which
        // refuses the empty one that ends a recording.
        _recorder.reset();
        if (!name.empty()) _recorder = std::make_unique<Recorder>(_shots.empty() ? name : _shots + "/" + name);
    } else if (verb == "film") {
        const auto& name = step[verb].AsString();
        // An empty name goes on without the folder, since Film ends at an empty path. Without
        // "every" there are five pictures a second.
        hand.Film(name.empty() ? name : _shots + "/" + name, step.Find("every") ? step["every"].AsNumber(0) : 0.2);
    } else {
        // "seconds" alone ends up here, and patience reads its number. So would a verb that is
        // added to the table but not to this chain: it would just wait, ten seconds if it has no
        // "seconds".
        hand.Wait(patience());
    }
}

}
