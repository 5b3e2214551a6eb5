#include "game/run/time_scaler.h"

namespace Orvane {

FIELDS(TimeScaler)

void TimeScaler::SetInGameSpeed(float speed)
{
    Instance()._inGameSpeed = speed;
    Instance().Apply();
}

void TimeScaler::SetPauseSpeed(float speed)
{
    Instance()._pauseSpeed = speed;
    Instance().Apply();
}

void TimeScaler::OnStart()
{
    UniqueComponent::OnStart();
    Apply();
}

// Whoever leaves a run in the middle of a pause or a slow motion finds the world at its usual speed.
void TimeScaler::OnEnd() { SetTimeScale(1); }

}
