#pragma once

#include "engine/ui/label.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// How long the current event can still be played, on its own screen, and what comes and goes there with its end.
class EventEndTime : public BrindleBehaviour {
protected:
    void OnEnable() override { SetEndTime(); }
    void OnDisable() override { _timeCounting = Subscription(); }

private:
    void SetEndTime();

    Ref<Label> EndDateText;
    Ref<Entity> EndDate;
    std::vector<Ref<Entity>> ShowAfterEnd, HideAfterEnd;
    SerialSubscription _timeCounting;
};

}
