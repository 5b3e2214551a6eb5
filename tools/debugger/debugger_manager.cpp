/*
 * Watches touches and the keyboard each frame to open the debug menu, and passes log lines on to
 * its panel. CheckTouch turns fingers into taps with an end time, CheckLongTap notes since when a
 * press lasts, and OnUpdate judges both afterwards.
 */
#include "tools/debugger/debugger_manager.h"

#include <algorithm>

#include "engine/input/input.h"

namespace Orvane {

FIELDS(DebuggerManager, DebuggerObject, MultiTouchAvailableSecond, FingerCount, TouchCount,
       ContinuousTouchAvailableSecond, LongTapCount, _logs, _player, _stage, _enemy, _state, _gacha, _other)

using engine::Input;
using engine::PointerPhase;

void DebuggerManager::OutputLog(const std::string& messageName, const std::string& message, const Color& color,
                                int order, float lifeTime)
{
    // Without a log panel the line is dropped.
    if (const auto logs = Instance()._logs) logs->AddLog(messageName, message, color, order, lifeTime);
}

void DebuggerManager::OnUpdate()
{
    CheckTouch();
    CheckLongTap();
    const bool isAsked =
        std::ssize(_taps) >= TouchCount || (_pressedAt >= 0 && Time().real - _pressedAt >= LongTapCount);
    if (isAsked) {
        _taps.clear();
        // Otherwise a finger that stays down would open the menu again in every frame.
        _pressedAt = -1;
        OpenDebugger();
    }
    if (Input::Current().IsKeyDown(engine::Key::F1)) DebuggerObject->SetActive(!DebuggerObject->IsActiveSelf());
}

// Several fingers that are down together, and come and go quickly, are one tap. One that taps as fast as it can is
// none.
void DebuggerManager::CheckTouch()
{
    const double now = Time().real;
    const auto forget = [now](Fingers& fingers) {
        std::erase_if(fingers, [now](const Finger& finger) { return finger.until <= now; });
    };
    forget(Now_Touches), forget(Now_Leaves);
    std::erase_if(_taps, [now](double until) { return until <= now; });
    for (const auto& touch : Input::Current().Pointers()) {
        const Finger finger{touch.id, now + MultiTouchAvailableSecond};
        if (touch.phase == PointerPhase::Began) {
            Now_Touches.push_back(finger);
            if (std::ssize(Now_Touches) >= FingerCount) {
                // Marks those that came earlier, too, as they were still too few when they
                // touched.
                for (auto& one : Now_Touches) one.isOneOfMany = true;
            }
        }
        if (touch.phase != PointerPhase::Ended) continue;
        const auto known = std::ranges::find(Now_Touches, touch.id, &Finger::id);
        // A finger that stayed longer than its time has been forgotten and makes no tap.
        if (known == Now_Touches.end()) continue;
        if (known->isOneOfMany) Now_Leaves.push_back(finger);
        Now_Touches.erase(known);
    }
    if (std::ssize(Now_Leaves) != FingerCount) return;
    Now_Touches.clear(), Now_Leaves.clear();
    // With the usual 1.5 seconds, taps at 1.0, 1.6 and 2.2 open the menu, as the first counts
    // until 2.5.
    _taps.push_back(now + ContinuousTouchAvailableSecond);
}

void DebuggerManager::CheckLongTap()
{
    for (const auto& touch : Input::Current().Pointers()) {
        // Any finger that leaves ends the press, even if another stays down.
        if (touch.phase == PointerPhase::Ended || touch.phase == PointerPhase::Cancelled) _pressedAt = -1;
        if (touch.phase == PointerPhase::Began && _pressedAt < 0) _pressedAt = Time().real;
    }
}

}
