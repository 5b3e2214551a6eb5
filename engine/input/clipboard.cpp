/*
 * Copied text is kept in the engine's own store and, while SDL's video runs, handed to the system
 * too, which is then the one asked.
 */
#include "engine/input/clipboard.h"

#include <SDL2/SDL.h>

#include "engine/app/engine.h"

namespace engine {

namespace {

struct Copied {
    std::string text;
};

}

void CopyText(const std::string& text)
{
    Own<Copied>().text = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

std::string CopiedText()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return Own<Copied>().text;
    char* text = SDL_GetClipboardText();
    const std::string copied = text;
    SDL_free(text);
    return copied;
}

}
