/*
 * Puts raw SDL events in the queue and checks what the input makes of them: where a finger lies,
 * that it is cancelled when the window loses focus, and which text is composed and typed. The
 * fixture opens a window on SDL's dummy driver. Mouse only queues an event; Read hands the queue
 * to ReadWindowEvents and runs a frame, so input shows nothing of an event before Read.
 */
#include "engine/input/window_events.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

// A window that nobody sees, and what the system would report to it.
struct WindowEvents : testing::Test {
    WindowEvents()
    {
        // This has to come before the window is made, because SDL looks at the variable when its
        // video part starts.
        SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
        screen = Screen::InWindow("", 375, 667);
    }
    ~WindowEvents() override { ::unsetenv("SDL_VIDEODRIVER"); }

    TestStage stage;
    std::unique_ptr<Screen> screen;
    Input& input = Input::Current();

    void Mouse(SDL_EventType type, int x, int y)
    {
        SDL_Event event{};
        event.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
        SDL_PushEvent(&event);
    }
    void Read()
    {
        ReadWindowEvents(*screen);
        stage.Frame();
    }
};

}

TEST_F(WindowEvents, BecomeFingersAndText)
{
    Read();
    Mouse(SDL_MOUSEBUTTONDOWN, 100, 600);
    Read();
    ASSERT_EQ(input.Pointers().size(), 1u);
    // The window is 667 high and SDL counts y from the top, so 600 becomes 667 - 600 = 67.
    EXPECT_EQ(input.Pointers()[0].position, Vector2(100, 67));  // from the lower left corner

    // The window loses the finger together with the player's attention.
    SDL_Event lost{};
    lost.type = SDL_WINDOWEVENT;
    lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SDL_PushEvent(&lost);
    Read();
    EXPECT_EQ(input.Pointers()[0].phase, PointerPhase::Cancelled);
    Mouse(SDL_MOUSEBUTTONUP, 100, 600);
    Read();
    EXPECT_TRUE(input.Pointers().empty());

    std::string told;
    input.composed.Subscribe([&](const std::string& draft) { told += "[" + draft + "]"; }).AddTo(stage);
    input.typed.Subscribe([&](const std::string& text) { told += text; }).AddTo(stage);
    SDL_Event draft{};
    draft.type = SDL_TEXTEDITING_EXT;
    // The receiver of this kind of event frees its text, so it needs a copy from SDL's own
    // allocator. The 19 characters take 57 bytes, more than the 32 of SDL's plain editing event.
    draft.editExt.text = SDL_strdup("くものうえをはしるおうこくのものがたり");
    SDL_PushEvent(&draft);
    SDL_Event text{};
    text.type = SDL_TEXTINPUT;
    SDL_strlcpy(text.text.text, "雲", sizeof text.text.text);
    SDL_PushEvent(&text);
    Read();
    EXPECT_EQ(told, "[くものうえをはしるおうこくのものがたり]雲");
}

TEST_F(WindowEvents, LieWhereTheFingerIsAtAnyResolution)
{
    for (const Vector2 resolution : {Vector2{200, 356}, {750, 1334}}) {
        screen->SetResolution(resolution);
        Mouse(SDL_MOUSEBUTTONDOWN, 100, 600);
        Read();
        EXPECT_EQ(input.Pointers().at(0).position, Vector2(100, 67)) << resolution.x;
        Mouse(SDL_MOUSEBUTTONUP, 100, 600);
        Read();
        Read();
    }
}
