#pragma once

#include "engine/core/curve.h"
#include "game/player/player_part.h"

namespace Orvane {

// Faster or slower for a moment, which takes the party one line forward or back. One ends the other.
class DashAndBrake : public PlayerPart {
public:
    static constexpr int executionOrder = StepOrder::Players - 1;

    void Begin() override;
    void StartDash() { Start(_dash, _brake); }
    void StartBrake() { Start(_brake, _dash); }
    bool IsDashed() const { return _dash.isOn; }
    bool IsBraked() const { return _brake.isOn; }
    float Power() const { return _dash.power - _brake.power; }  // what the party is faster

    // ---- To all members
    void OnBrake(bool brake);
    void Dash(bool dash);

protected:
    void OnPhysicsStep() override;

private:
    struct Change {
        bool isOn = false;
        bool isHeldDown = false;  // by the other one
        float elapsed = 1e9f;     // on its present curve; at first that is over
        float power = 0;
    };
    void Start(Change& one, Change& other);
    void Turn(Change& one, bool isOn);
    void Follow(Change& one, const Curve& start, const Curve& end, float duration, float maxPower);

    Curve BrakeStartCurve, BrakeEndCurve;  // shares of the power over seconds
    float BrakeMaxDuration = 0.4f;
    float BrakeMaxPower = 5;
    Curve DashStartCurve, DashEndCurve;
    float DashMaxDuration = 0.4f;
    float DashMaxPower = 5;
    Ref<Entity> DashEffectTemplate;
    Ref<Entity> DashEffectParent;
    float DashEffectTime = 0.5f;

    Change _brake;
    Change _dash;
};

}
