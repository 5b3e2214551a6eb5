#include "game/player/status_notification.h"

#include "engine/animation/animator.h"
#include "engine/app/content.h"
#include "engine/scenery/world_sprite.h"
#include "game/combat/state.h"

namespace Orvane {

FIELDS(StatusNotification, Animator, Renderer)

void StatusNotification::Show(const State& state)
{
    if (!Self().IsActiveSelf()) SetActive(true);
    if (!Animator->IsIn("Open")) Animator->Play("Open");
    const auto picture = state.GetIconPath() + ".svg";
    Renderer->Picture = HasContent("pictures", picture) ? picture : "";
    _isShow = true;
}

void StatusNotification::Hide()
{
    if (!std::exchange(_isShow, false)) return;
    if (!Animator->IsIn("Close")) Animator->Play("Close");
}

}
