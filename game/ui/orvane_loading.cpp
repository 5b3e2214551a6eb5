/*
 * Shares one waiting overlay among all callers by counting references. Show clones the template
 * only when no overlay is alive, and gives each caller a counted reference to it. The setters act
 * on the living overlay and do nothing when there is none.
 */
#include "game/ui/orvane_loading.h"

#include "engine/app/engine.h"
#include "engine/ui/ui_canvas.h"
#include "framework/assets/ref_countable_entity.h"
#include "framework/assets/template_factory.h"
#include "game/ui/loading_content.h"

namespace Orvane::OrvaneLoading {

namespace {

struct State {
    Ref<Entity> overlay;
};

// The state keeps its reference after the overlay has been destroyed, so a destroyed one has to
// count as none; otherwise Show would add a reference to a dead entity.
Ref<Entity> Current()
{
    const auto& overlay = Own<State>().overlay;
    return overlay && !overlay->IsDestroyed() ? overlay : Ref<Entity>();
}

}

Subscription Show()
{
    auto overlay = Current();
    if (!overlay) {
        overlay = Own<State>().overlay = &TemplateFactory::Clone("Templates/UI/Loading");
        overlay->GetInChildren<LoadingContent>()->SetString("");
    }
    return AddRef(*overlay);
}

Stream<Subscription> Clone() { return Return(Show()); }
bool IsNowLoading() { return bool(Current()); }

void SetContentString(const std::string& text)
{
    if (const auto overlay = Current()) overlay->GetInChildren<LoadingContent>()->SetString(text);
}

void SetActiveBackground(bool isActive)
{
    if (const auto overlay = Current()) overlay->GetInChildren<LoadingContent>()->SetActiveBackground(isActive);
}

void SetCanvasSortOrder(int order)
{
    if (const auto overlay = Current()) overlay->Get<UICanvas>()->SetOrder(order);
}

}
