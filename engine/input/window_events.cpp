/*
 * Empties SDL's event queue and translates it for Input and the engine. ReadWindowEvents brings
 * mouse and fingers to pixels from the lower left corner and passes keys, text and drafts on;
 * ReadWindowState tells focus and pause. Input only queues the reports, so its listeners hear
 * nothing of them before its next update, whereas quitting, focus and pause go to the engine at
 * once.
 */
#include "engine/input/window_events.h"

#include <SDL2/SDL.h>

#include <optional>

#include "engine/app/engine.h"
#include "engine/input/clipboard.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"

namespace engine {

namespace {

// The left button is reported as a finger of this number, so that its press, moves and release
// belong to one touch.
constexpr int Mouse = -1;

// Codes that aren't listed give nothing and are dropped. The back key counts as escape and the
// keypad's enter as return.
std::optional<Key> KeyOf(SDL_Keycode code)
{
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            return Key::Escape;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::Return;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_TAB:
            return Key::Tab;
        case SDLK_SPACE:
            return Key::Space;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_b:
            return Key::B;
        case SDLK_e:
            return Key::E;
        case SDLK_q:
            return Key::Q;
        case SDLK_s:
            return Key::S;
        case SDLK_F1:
            return Key::F1;
        default:
            return std::nullopt;
    }
}

bool IsPaste(const SDL_Keysym& key) { return key.sym == SDLK_v && (key.mod & (KMOD_CTRL | KMOD_GUI)); }

void ReadWindowState(const SDL_WindowEvent& event)
{
    auto& engine = Engine::Current();
    switch (event.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return engine.focusChanged.OnNext(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            Input::Current().CancelAll();  // their ends may be told to somebody else
            return engine.focusChanged.OnNext(false);
        case SDL_WINDOWEVENT_MINIMIZED:
            return engine.pauseChanged.OnNext(true);
        case SDL_WINDOWEVENT_RESTORED:
            return engine.pauseChanged.OnNext(false);
    }
}

}

void ReadWindowEvents(const Screen& screen)
{
    auto& input = Input::Current();
    const auto mouse = [&](int x, int y) { return screen.ToPixels({float(x), float(y)}); };
    // SDL gives a finger's place as parts of the window from the upper left corner. On 1080 by
    // 1920 pixels, 0.5 and 0.25 become 540 and 1440.
    const auto finger = [&](const SDL_TouchFingerEvent& at) { return Vector2{at.x, 1 - at.y} * screen.Pixels(); };

    // SDL is told only when the wish and its state differ, so that a phone's keyboard isn't called
    // up each frame.
    if (input.IsTyping() && !SDL_IsTextInputActive()) SDL_StartTextInput();
    if (!input.IsTyping() && SDL_IsTextInputActive()) SDL_StopTextInput();
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
            case SDL_QUIT:
                Engine::Current().Quit();
                break;
            case SDL_WINDOWEVENT:
                ReadWindowState(event.window);
                break;
            case SDL_KEYDOWN:
                // Pasting goes the way of typed text. A held key pastes again, while the line
                // below lets a held key through only once.
                if (IsPaste(event.key.keysym) && input.IsTyping()) input.Type(CopiedText());
                if (const auto key = KeyOf(event.key.keysym.sym); key && !event.key.repeat) input.PressKey(*key);
                break;
            case SDL_TEXTINPUT:
                input.Type(event.text.text);
                break;
            case SDL_TEXTEDITING:
                input.Compose(event.edit.text);
                break;
            case SDL_TEXTEDITING_EXT:
                input.Compose(event.editExt.text);
                // SDL leaves this text to the receiver to free. Compose has its own copy by now.
                SDL_free(event.editExt.text);
                break;
            // A touch is reported as a mouse as well; one of them is enough.
            case SDL_MOUSEBUTTONDOWN:
                if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
                input.Press(Mouse, mouse(event.button.x, event.button.y));
                break;
            case SDL_MOUSEMOTION:
                // Without the left button down a mouse is only hovering, which counts as no touch.
                if (event.motion.which == SDL_TOUCH_MOUSEID || !(event.motion.state & SDL_BUTTON_LMASK)) break;
                input.Move(Mouse, mouse(event.motion.x, event.motion.y));
                break;
            case SDL_MOUSEBUTTONUP:
                if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
                input.Release(Mouse, mouse(event.button.x, event.button.y));
                break;
            case SDL_FINGERDOWN:
                input.Press(int(event.tfinger.fingerId), finger(event.tfinger));
                break;
            case SDL_FINGERMOTION:
                input.Move(int(event.tfinger.fingerId), finger(event.tfinger));
                break;
            case SDL_FINGERUP:
                input.Release(int(event.tfinger.fingerId), finger(event.tfinger));
                break;
        }
    }
}

// On phones too this switch decides whether the display may go dark.
void LetScreenSleep(bool may) { may ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver(); }

}
