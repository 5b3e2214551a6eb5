/*
 * Plays the game by tapping for 3000 rounds, with random delays of the services and random pauses
 * between taps. Before each tap the buttons within reach are looked up afresh, and one whose name
 * has the fewest taps is chosen. The log is gathered from before the first tap and judged after
 * the last.
 */
#include <algorithm>
#include <map>

#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/touches.h"
#include "tests/ingame/on_the_road.h"
#include "tests/support/log_lines.h"

using namespace Orvane;
using namespace engine;

namespace {

std::vector<Ref<Button>> WithinReach()
{
    const Vector2 size = Display::Current().Pixels();
    const Rect screen{0, 0, size.x, size.y};
    std::vector<Ref<Button>> reached;
    for (const auto& button : World::Current().FindAll<Button>(false)) {
        const auto at = button->Get<Rectangle>()->ScreenArea().Center();
        // A button counts only if a touch at its centre would reach it, so one that lies under
        // something else is left out.
        if (button->IsInteractable() && screen.Contains(at) && Touches::Current().TargetAt(at) == button) {
            reached.push_back(button);
        }
    }
    return reached;
}

}

// Somebody taps whatever he has tapped least, again and again, while the services take their time. Whatever he comes
// to, he is never left without a way on, and nothing goes wrong but what the services refuse.
TEST_F(OnTheRoad, LeadsOnWhateverIsTapped)
{
    // The fixed seed gives the same row of random numbers in each run.
    RandomSource chance(1);
    std::map<std::string, int> taps;
    std::string last;
    const LogLines log;
    for (int tap = 0; tap < 3000; ++tap) {
        auto buttons = WithinReach();
        // Gives the game up to 3600 frames to offer a button, since a slow service may hold up the
        // next screen.
        for (int frames = 0; buttons.empty() && frames < 60 * 60; ++frames, buttons = WithinReach()) stage->Frame();
        ASSERT_FALSE(buttons.empty()) << "no way on from " << last;
        // Buttons of the same name share one count, and a name not met before starts at zero.
        const auto often = [&](const Ref<Button>& button) { return taps[button->Self().Name()]; };
        const auto button = *std::ranges::min_element(buttons, {}, often);
        // Noted before the tap, which may take the button away.
        last = button->Self().Parent()->Name() + "/" + button->Self().Name();
        ++taps[button->Self().Name()];
        services->Trouble.Delay = chance.Range(0.0f, 2.0f);
        const auto at = button->Get<Rectangle>()->ScreenArea().Center();
        Input::Current().Press(1, at);
        stage->Frame();
        Input::Current().Release(1, at);
        stage->Frames(chance.Range(2, 60));
    }
    for (const auto& [level, text] : log.lines) {
        const auto has = [&](const char* words) { return text.find(words) != std::string::npos; };
        const bool isRefusal = has("HTTP/1.1 400") || has("Handle Error") || has("OrvaneBaseException");
        EXPECT_TRUE(level < LogLevel::Error || isRefusal) << text;
    }
}
