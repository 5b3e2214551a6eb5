/*
 * Hangs a scaled spinner under a component and finds it again by its tag, so no list of spinners
 * is kept. Create loads the template first and then decides whether the spinner is still wanted;
 * SearchLoadingUI serves both that decision and the removal.
 */
#include "game/ui/loading_icon_creator.h"

#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"

namespace Orvane::LoadingIconCreator {

namespace {

constexpr const char* spinnerTag = "AssetLoadingUI";

void Attach(Entity& spinner, Component& target, LoadingSizeRate size)
{
    spinner.SetParent(&target.Self(), false);
    spinner.tag = spinnerTag;
    const float scale = GetScale(size);
    spinner.place.scale = {scale, scale, scale};
}

}

float GetScale(LoadingSizeRate rate)
{
    switch (rate) {
        case LoadingSizeRate::Middle:
            return 0.5f;
        case LoadingSizeRate::Small:
            return 0.35f;
        case LoadingSizeRate::VerySmall:
            return 0.15f;
        default:
            return 1;
    }
}

Ref<Entity> SearchLoadingUI(const Ref<Component>& target)
{
    if (!target) return {};
    for (auto* child : target->Self().Children()) {
        // Looks at direct children alone. One that is already destroyed may still be listed and
        // must not count as a running spinner.
        if (child->tag == spinnerTag && !child->IsDestroyed()) return child;
    }
    return {};
}

void DestroyLoadingUI(const Ref<Component>& target)
{
    if (const auto spinner = SearchLoadingUI(target)) spinner->Destroy();
}

Stream<Unit> Create(const Ref<Component>& target, LoadingSizeRate size)
{
    return engine::Defer([=] {
        return TemplateFactory::CloneAsync("Templates/UI/LoadingUI").Map([=](const Ref<Entity>& spinner) {
            // Asked after the template has loaded, since much can change meanwhile: the target may
            // be gone, its picture may have come and enabled it, or another call may have attached
            // a spinner first.
            const bool isTooLate = !target || target->IsEnabled() || SearchLoadingUI(target);
            if (isTooLate) {
                spinner->Destroy();
            } else {
                Attach(*spinner, *target, size);
            }
            return Unit{};
        });
    });
}

}
