/*
 * Looks up the link of the current event in the settings, shows the button with its two labels if
 * there is one, and opens the page on a tap. Both the showing and the tap go through Current,
 * which gives null without an event or a matching entry.
 */
#include "game/events/event_external_link_button.h"

#include <algorithm>

#include "engine/app/content.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "game/data/models/event.h"
#include "game/state/gv.h"
#include "game/ui/outside_pages.h"

namespace Orvane {

FIELDS(EventExternalLinkButton, SelfButton, LabelText1, LabelText2)
FIELDS(EventExternalLinkButton::EventExternalLink, EventID, Url, Label1, Label2)
FIELDS(EventExternalLinkButton::EventExternalLinkSetting, Links)

auto EventExternalLinkButton::EventExternalLinkSetting::GetSetting(const std::string& eventId) const
    -> const EventExternalLink*
{
    // With one ID twice the first entry counts.
    const auto found = std::ranges::find(Links, eventId, &EventExternalLink::EventID);
    return found == Links.end() ? nullptr : &*found;
}

auto EventExternalLinkButton::Current() const -> const EventExternalLink*
{
    const auto& event = gv::Instance().CurrentEvent;
    return event ? Settings<EventExternalLinkSetting>(EventExternalLinkSetting::Path).GetSetting(event->EventID)
                 : nullptr;
}

// Its screen shows one event after another, so it stays switched on and only can't be seen.
void EventExternalLinkButton::OnEnable()
{
    const auto* link = Current();
    const auto group = Self().GetOrAdd<CanvasGroup>();
    group->SetAlpha(link ? 1 : 0);
    // Alpha 0 alone would leave an unseen button that still takes touches.
    group->SetBlocksTouches(link != nullptr);
    if (!link) return;
    LabelText1->SetText(link->Label1);
    LabelText2->SetText(link->Label2);
}

void EventExternalLinkButton::OnStart()
{
    Bind(SelfButton, MenuButtonType::Common, [this] {
        // Asked anew at the tap, because the event may have changed since the labels were set.
        const auto* link = Current();
        return link ? OpenOutside(link->Url) : ReturnUnit();
    });
}

}
