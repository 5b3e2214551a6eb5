/*
 * Finds the link under a click on the label and passes it to OpenOutside; a click beside the links
 * makes no sound and asks nothing.
 */
#include "game/ui/notice_hyper_link_text.h"

#include "engine/object/entity.h"
#include "engine/ui/label.h"
#include "game/ui/button_block.h"
#include "game/ui/outside_pages.h"

namespace Orvane {

FIELDS(NoticeHyperLinkText, BASE(TouchArea))

void NoticeHyperLinkText::PointerClick(const PointerEvent& event)
{
    TouchArea::PointerClick(event);
    const auto address = Get<Label>()->LinkAt(event.position);
    if (address.empty()) return;
    PlayMenuSFX(MenuButtonType::OpenWindow);
    OpenOutside(address).Subscribe().AddTo(this);
}

}
