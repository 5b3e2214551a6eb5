/*
 * Compares the clock with the last time stored in gv and with the events' dates, and shows a
 * message when what the game holds is outdated. NoCheckLeaveHome silences both checks.
 */
#include "game/state/schedule.h"

#include <algorithm>

#include "game/data/helpers/orvane_date_time.h"
#include "game/data/models/event.h"
#include "game/rules/game_time.h"
#include "game/server/error_desk.h"
#include "game/server/error_messages.h"
#include "game/state/gv.h"

namespace Orvane::EtcHelper {

namespace {

constexpr int eventBegins = 11010;

template<class Code> void BeginAnew(Code code)
{
    const auto message = ErrorMessages::Get(code);
    Own<ErrorDesk>().Show({message.Message, message.Title, [] {}}).Subscribe().Detach();
}

}

bool CheckDayChangedSinceLastScene()
{
    auto& state = gv::Instance();
    const auto now = OrvaneDateTime::Now();
    // The new time is stored even when the check is switched off, so the next call compares with
    // this one. The first call has nothing to compare with and returns false.
    const auto last = std::exchange(state.LastLeaveHomeTime, now);
    if (!last || state.NoCheckLeaveHome || now < Rules::NextDay(*last)) return false;
    BeginAnew(ErrorMessages::DayChanged);
    return true;
}

void CheckNewEvent()
{
    const auto& state = gv::Instance();
    if (state.NoCheckLeaveHome) return;
    const auto now = OrvaneDateTime::Now();
    // MinValue stands for no coming event. A begun event goes before an ended one, so one call
    // shows at most one message.
    if (state.NextEventTime != DateTime::MinValue && state.NextEventTime < now) {
        BeginAnew(eventBegins);
    } else if (std::ranges::any_of(state.CurrentEvents, [now](const auto& event) { return event->EndDate < now; })) {
        BeginAnew(Server::Refusal::NotRunning);
    }
}

}
