/*
 * Declares tweens for fading and moving; forward declarations spare callers the headers of the
 * classes they act on.
 */
#pragma once

#include "engine/animation/tween.h"
#include "engine/core/color.h"

// Tweens of what lies on the screen.
namespace engine {

class CanvasGroup;
class Graphic;
class Rectangle;

Ptr<Tween> FadeTo(CanvasGroup& group, float alpha, float seconds);
Ptr<Tween> FadeTo(Graphic& graphic, float alpha, float seconds);
Ptr<Tween> MoveTo(Rectangle& rectangle, Vector2 anchoredPosition, float seconds);

}
