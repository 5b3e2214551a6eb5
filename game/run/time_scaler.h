#pragma once

#include "framework/app/unique_component.h"

namespace Orvane {

// The speeds of a run. The game's clock follows the action's speed and the pause; running forwards follows the action's
// speed once more, so in slow motion a party hardly moves.
class TimeScaler : public UniqueComponent<TimeScaler> {
public:
    static float TimeScale() { return Time().scale; }
    static float InGameSpeed() { return Instance()._inGameSpeed; }
    static float PauseSpeed() { return Instance()._pauseSpeed; }
    static float RunSpeed() { return Instance()._runSpeed; }
    static void SetInGameSpeed(float speed);
    static void SetPauseSpeed(float speed);
    static void SetRunSpeed(float speed) { Instance()._runSpeed = speed; }
    static float RunDeltaTime() { return InGameSpeed() * Time().delta * RunSpeed(); }

protected:
    void OnStart() override;
    void OnEnd() override;

private:
    void Apply() const { SetTimeScale(_inGameSpeed * _pauseSpeed); }

    float _inGameSpeed = 1;
    float _runSpeed = 1;
    float _pauseSpeed = 1;
};

}
