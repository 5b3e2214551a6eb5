/*
 * Builds tweens from a pair of functions, one that reads the present value and one that writes the
 * next. Both hold the target by plain reference, so they must not run after it is gone.
 */
#include "engine/ui/fades.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rectangle.h"

namespace engine {

Ptr<Tween> FadeTo(CanvasGroup& group, float alpha, float seconds)
{
    return TweenValue<float>(
        &group, [&group] { return group.Alpha(); }, alpha, seconds, [&group](float now) { group.SetAlpha(now); });
}

Ptr<Tween> FadeTo(Graphic& graphic, float alpha, float seconds)
{
    // Goes through SetColor, so a graphic that overrides it takes part in the fade.
    return TweenValue<float>(
        &graphic, [&graphic] { return graphic.Alpha(); }, alpha, seconds,
        [&graphic](float now) { graphic.SetAlpha(now); });
}

Ptr<Tween> MoveTo(Rectangle& rectangle, Vector2 anchoredPosition, float seconds)
{
    return TweenValue<Vector2>(
        &rectangle, [&rectangle] { return rectangle.AnchoredPosition(); }, anchoredPosition, seconds,
        [&rectangle](const Vector2& now) { rectangle.SetAnchoredPosition(now); });
}

}
