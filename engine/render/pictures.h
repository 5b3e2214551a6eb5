#pragma once

#include <string>
#include <string_view>

#include "engine/core/function.h"
#include "engine/core/geometry.h"
#include "engine/render/bitmap.h"

namespace engine {

// All that a drawing needs, read and at hand. Any thread may draw it; it shares nothing that somebody might change.
struct Draft {
    Function<Bitmap()> Draw;
    int width = 0;
    int height = 0;
};

bool HasPicture(std::string_view address);

// The size that a picture of content/pictures was made for. Works without a screen.
Vector2 PictureSize(std::string_view address);

// A picture in the wanted size. Until there is a painted "hero_icon.png", the shapes of hero_icon.svg stand in for it.
// One that is missing shows a sign for it and is logged once.
Draft DraftPicture(std::string_view address, int width, int height, const Rect& part = {0, 0, 1, 1});
Draft DraftIcon(std::string_view name, int width, int height);

// Gives a picture that comes from elsewhere an address.
void AddPicture(const std::string& address, Bitmap picture);
void ForgetPicture(const std::string& address);  // whoever drew it may still have it

}
