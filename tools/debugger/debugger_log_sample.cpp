/*
 * Sends one line at the start, which lasts ten seconds, and then the frame time from a timer.
 */
#include "tools/debugger/debugger_log_sample.h"

#include "engine/core/text.h"
#include "engine/rx/time.h"
#include "framework/rx/alarm.h"
#include "tools/debugger/debugger_manager.h"

namespace Orvane {

FIELDS(DebuggerLogSample)

void DebuggerLogSample::OnStart()
{
    BrindleBehaviour::OnStart();
    DebuggerManager::OutputLog("Start", "開始しました", {1, 0.92156863f, 0.015686275f, 1}, 0, 10);
    Alarm::Snooze(0.1f)
        .Subscribe([](std::int64_t) {
            // The same name each time rewrites one line and renews its 100 seconds.
            DebuggerManager::OutputLog("Time.deltaTime", FormatNumber(engine::Time().delta), {1, 0, 0, 1}, 1, 100);
        })
        .AddTo(this);
}

}
