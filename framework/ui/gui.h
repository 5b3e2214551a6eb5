#pragma once

#include <string>

#include "engine/core/geometry.h"
#include "framework/names.h"

// Buttons that developers put on the screen with one line. They show as long as somebody says them anew in each frame.
//
//     if (GUIExtention::Button({0.5f, 0, 0.5f, 0.1f}, "アニメテスト")) StartGame("AnimationTest");
namespace Brindle::Host::GUIExtention {

Rect MakeRect(float x, float y, float width, float height);  // pixels from shares of the screen

// The area is in shares of the screen, from its upper left corner. True once after each click.
bool Button(const Rect& area, const std::string& label);

}
