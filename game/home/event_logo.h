#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Leads from home to the event that is on, and tells how long it can still be played.
class EventLogo : public ScreenPart {
protected:
    void OnStart() override;

private:
    void ShowRemainingTime();

    Ref<Button> EventLogoButton;
    Ref<Image> EventLogoImage;
    Ref<Label> OngoingDateText;
    Ref<Entity> DateTitle;
};

}
