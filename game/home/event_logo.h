#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/models/event.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Leads from home to an event that is on. The large one also tells how long it can still be played.
class EventLogo : public ScreenPart {
public:
    void Show(const Models::GameEventPtr& event);

protected:
    void OnStart() override;

private:
    Stream<Unit> Open() const;
    void ShowRemainingTime();

    Ref<Button> EventLogoButton;
    Ref<Image> EventLogoImage;
    Ref<Label> OngoingDateText;
    Ref<Entity> Time;  // these two are missing in a small one
    Models::GameEventPtr _event;
};

// One for each event that is on: large whose screens the player used last, the others small below it.
class EventLogos : public UIBase {
protected:
    void OnEnable() override;

private:
    Ref<EventLogo> Current;
    Ref<Entity> Others;
    Ref<Entity> OtherTemplate;
    std::vector<Ref<EventLogo>> _others;
};

}
