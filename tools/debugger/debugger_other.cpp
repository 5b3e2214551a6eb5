/*
 * Drives the debug controls for resolution, figures overlay and a shifted clock. The two apply
 * buttons turn typed numbers into two separate spans, one of whole days and one of minutes. A
 * change of either writes their sum into one static offset, which DebugTimeSpan hands out without
 * needing a panel.
 */
#include "tools/debugger/debugger_other.h"

#include "engine/core/text.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/state/gv.h"
#include "tools/debugger/debug_stats.h"

namespace Orvane {

FIELDS(DebuggerOther, BASE(DebuggerPanel), ResolutionButton, StatsDropdown, ChangeYear, ChangeMonth, ChangeDay,
       ChangeMinutes, ApplyDateButton, ApplyMinutesButton, NowDateTimeText)

namespace {

TimeSpan& Offset()
{
    static TimeSpan offset;
    return offset;
}

int NumberIn(const Ref<engine::InputField>& input)
{
    int number = 0;  // of what is none
    engine::TryParseNumber(input->Text(), number);
    return number;
}

}

TimeSpan DebuggerOther::DebugTimeSpan() { return Offset(); }

void DebuggerOther::OnStart()
{
    ResolutionButton->Values()
        .Subscribe([this](bool isOn) {
            ResolutionButton->Show(isOn, NormalButtonColor);
            isOn ? gv::SetGameResolution() : gv::SetFullGameResolution();
        })
        .AddTo(this);
    // The number of the chosen entry is cast straight to DisplayKind, so these labels must keep
    // the order of that enum.
    StatsDropdown->SetOptions({"None", "Simple", "Stats", "Memory", "All"});
    StatsDropdown->OnValueChanged()
        .Subscribe([](int kind) {
            if (const auto stats = DebugStats::Instance()) stats->Kind = static_cast<DebugStats::DisplayKind>(kind);
        })
        .AddTo(this);
    ApplyDateButton->OnClick().Subscribe([this](Unit) { ApplyDate(); }).AddTo(this);
    ApplyMinutesButton->OnClick().Subscribe([this](Unit) { ApplyMinutes(); }).AddTo(this);
    // Reads both properties instead of its argument, because a change of either one must keep the
    // other's share.
    const auto sum = [this](TimeSpan) { Offset() = _dateEvent.Value() + _minutesEvent.Value(); };
    _dateEvent.Subscribe(sum).AddTo(this);
    _minutesEvent.Subscribe(sum).AddTo(this);
}

void DebuggerOther::ApplyDate()
{
    const int year = NumberIn(ChangeYear), month = NumberIn(ChangeMonth), day = NumberIn(ChangeDay);
    // The month is checked before DaysInMonth is asked about it. 2023-2-29 is refused and the
    // earlier shift stays.
    const bool isDate =
        year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= DateTime::DaysInMonth(year, month);
    // Midnight minus midnight gives whole days, so the time of day is kept. At 20:00 UTC on 1 May
    // it is 2 May here, and entering 3 May shifts by one day.
    if (isDate) _dateEvent.Set(DateTime(year, month, day) - DateTime::UtcNow().AddHours(9).Date());  // Japan's day
    ShowTime();
}

void DebuggerOther::ApplyMinutes()
{
    // Replaces the earlier minutes: 90 and then 30 gives 30, and 0 takes the shift back.
    _minutesEvent.Set(TimeSpan(0, NumberIn(ChangeMinutes), 0));
    ShowTime();
}

void DebuggerOther::ShowTime()
{
    const auto now = OrvaneDateTime::Now();
    NowDateTimeText->SetText(engine::Format("現在時刻\n{0}年{1}月{2}日 {3}:{4}:{5}", now.Year(), now.Month(), now.Day(),
                                            now.Hour(), now.Minute(), now.Second()));
}

}
