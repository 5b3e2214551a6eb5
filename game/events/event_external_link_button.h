#pragma once

#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Leads from an event's screen to the page of its campaign. It hides where there is none.
class EventExternalLinkButton : public ScreenPart {
public:
    struct EventExternalLink {
        std::string EventID;  // BBE, CHE, THE or TWG
        std::string Url;
        std::string Label1;
        std::string Label2;
    };
    struct EventExternalLinkSetting {
        static constexpr const char* Path = "Configurations/EventExternalLinks";

        std::vector<EventExternalLink> Links;

        const EventExternalLink* GetSetting(const std::string& eventId) const;  // none for an event without
    };

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    const EventExternalLink* Current() const;

    Ref<Button> SelfButton;
    Ref<Label> LabelText1, LabelText2;
};

}
