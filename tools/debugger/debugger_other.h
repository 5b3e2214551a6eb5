#pragma once

#include "engine/core/date_time.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/input_field.h"
#include "tools/debugger/debugger_panel.h"

namespace Orvane {

// The frames' resolution, the overlay of figures, and another date than today's, which is only published.
class DebuggerOther : public DebuggerPanel {
public:
    const Property<TimeSpan>& ChangedDate() const { return _dateEvent; }
    const Property<TimeSpan>& ChangedMinutes() const { return _minutesEvent; }
    static TimeSpan DebugTimeSpan();  // both together; kept until the program ends

protected:
    void OnStart() override;
    void OnEnable() override { ShowTime(); }

private:
    void ApplyDate();
    void ApplyMinutes();
    void ShowTime();

    Ref<OnOffButton> ResolutionButton;
    Ref<engine::Dropdown> StatsDropdown;
    Ref<engine::InputField> ChangeYear, ChangeMonth, ChangeDay, ChangeMinutes;
    Ref<engine::Button> ApplyDateButton, ApplyMinutesButton;
    Ref<engine::Label> NowDateTimeText;
    Property<TimeSpan> _dateEvent, _minutesEvent;
};

}
