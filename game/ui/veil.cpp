/*
 * Sets the alpha of a veil late in each frame from the darkness of the veils above it.
 */
#include "game/ui/veil.h"

#include <algorithm>

#include "engine/object/world.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/rectangle.h"

namespace Orvane {

FIELDS(Veil)

void Veil::OnLateUpdate()
{
    // The instance id decides between veils of one layer, so that just one of two gives way.
    const auto height = [](const Veil& veil) { return std::pair(veil.Layer(), veil.InstanceID()); };
    float light = 1;
    for (const auto& other : World::Current().FindAll<Veil>(false)) {
        // With veils of 0.6 and 0.5 above, 0.4 * 0.5 = 0.2 is left.
        if (height(*other) > height(*this)) light *= 1 - other->Darkness();
    }
    Self().GetOrAdd<CanvasGroup>()->SetAlpha(light);
}

float Veil::Darkness() const
{
    const auto image = Get<Image>();
    float darkness = image ? image->Color().a : 0;
    // Begins at the parent: the veil's own group holds the alpha that OnLateUpdate sets, which
    // must not count here.
    for (const auto* above = Self().Parent(); above; above = above->Parent()) {
        if (const auto group = above->Get<CanvasGroup>()) darkness *= group->Alpha();
    }
    return std::clamp(darkness, 0.0f, 1.0f);
}

std::size_t Veil::Layer() const
{
    const auto& layers = Layout::Current().Layers();
    const auto* top = Get<Rectangle>().Get();
    while (top && !top->On().canvas) top = top->Above();
    return static_cast<std::size_t>(std::ranges::find(layers, top) - layers.begin());
}

}
