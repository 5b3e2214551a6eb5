#include "game/player/dash_and_brake.h"

#include <algorithm>

#include "game/motions/effect_manager.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(DashAndBrake, BASE(PlayerPart), BrakeStartCurve, BrakeEndCurve, BrakeMaxDuration, BrakeMaxPower, DashStartCurve,
       DashEndCurve, DashMaxDuration, DashMaxPower, DashEffectTemplate, DashEffectParent, DashEffectTime)
CALLS(Owner, DashAndBrake, OnBrake, Dash)

void DashAndBrake::Begin()
{
    if (IsRemote()) return;
    Call<&DashAndBrake::OnBrake>(net::To::All, false);
    Call<&DashAndBrake::Dash>(net::To::All, false);
}

// Against the other one it is over as soon as it has begun: that one then eases out, and its own power stays 0.
void DashAndBrake::Start(Change& one, Change& other)
{
    if (one.isOn) return;
    one.isHeldDown = other.isOn;
    Turn(one, true);
    if (!other.isOn) return;
    Turn(one, false);
    Turn(other, false);
}

void DashAndBrake::Turn(Change& one, bool isOn)
{
    one.isOn = isOn;
    one.elapsed = 0;
    if (&one == &_brake) {
        Call<&DashAndBrake::OnBrake>(net::To::All, isOn);
    } else {
        Call<&DashAndBrake::Dash>(net::To::All, isOn);
    }
}

void DashAndBrake::OnPhysicsStep()
{
    if (IsRemote()) return;
    Follow(_brake, BrakeStartCurve, BrakeEndCurve, BrakeMaxDuration, BrakeMaxPower);
    Follow(_dash, DashStartCurve, DashEndCurve, DashMaxDuration, DashMaxPower);
}

void DashAndBrake::Follow(Change& one, const Curve& start, const Curve& end, float duration, float maxPower)
{
    if (one.isOn && (one.elapsed >= duration || !Player->CanControl())) Turn(one, false);
    const auto& curve = one.isOn ? start : end;
    one.elapsed += Time().delta;
    one.power = one.isHeldDown ? 0 : curve.Evaluate(std::min(one.elapsed, curve.Length())) * maxPower;
}

// ---- All members ----

void DashAndBrake::OnBrake(bool brake)
{
    Player->SetMotionVariable("is_brake", brake);
    if (!brake) return;
    if (!IsRemote()) Run().PlaySFX("se_character_common_action_rear_brake");
    Run().Events.BrakeStartEvent.OnNext();
    Player->TellAction(ActionType::Brake);
}

void DashAndBrake::Dash(bool dash)
{
    Player->SetMotionVariable("is_dash", dash);
    if (!dash) return;
    if (!IsRemote()) Run().PlaySFX("se_character_common_action_front_dash");
    EffectManager::Instance().PlayEffect(DashEffectParent->place.WorldPosition(), DashEffectTemplate, DashEffectTime,
                                         DashEffectParent);
    Run().Events.DashStartEvent.OnNext();
    Player->TellAction(ActionType::Dash);
}

}
