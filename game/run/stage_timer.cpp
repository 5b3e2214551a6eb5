#include "game/run/stage_timer.h"

#include <algorithm>

#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(StageTimer)

void StageTimer::SetupTimer(float timeLimit, bool isStart)
{
    _initialLimitTime = timeLimit;
    SetElapsed(0);
    if (isStart) Resume();
}

void StageTimer::AddTime(float seconds)
{
    _initialLimitTime += seconds;
    SetElapsed(_elapsedTime);
}

void StageTimer::SetElapsed(float seconds)
{
    _elapsedTime = seconds;
    _remainedTime.Set(std::max(0.0f, _initialLimitTime - seconds));
}

void StageTimer::OnUpdate()
{
    if (!_isCounting || _isStop || _remainedTime.Value() <= 0) return;
    if (!RunCoordinator::Instance().IsStopMotion.Value()) SetElapsed(_elapsedTime + Time().delta);
}

}
