#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/great_wave.h"
#include "game/bosses/bounce.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

// Something soft that a great wave carries along, one lane beside whoever is there: who waits for it is thrown up, and
// not hurt. The storm takes it one lane further before the wave comes, or back: one has to follow it, or to leap. The
// first time an arrow hangs above it where it stays, and that lane is green.
class WaveRider final : public BrindleBehaviour {
private:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void GlideTo(int lane);
    void Stay();
    void Ride();
    void Carry();

    Ref<Entity> Rider;              // rides along
    Ref<Entity> Arrow;              // above it, the first time
    Ref<Entity> Lure;               // its lane, from the party's feet on, likewise
    Ref<Entity> Thanks;             // when somebody has been thrown up
    float Charge = 0.35f;           // the share of a skill's rest that is over at once
    float ChangeTime = 0.5f;        // seconds until it changes its lane,
    float GlideTime = 0.3f;         // and how long it takes. Only then one is told to go there
    std::string CarriedActionName;  // what it does to the boss

    Ref<GreatWave> _wave;
    Ref<WarningArea> _warning;
    SerialSubscription _carrying;
    int _lane = 0, _next = 0;  // where it is, and its second lane
    float _from = 0, _to = 0;  // where it glides
    float _age = 0, _since = 0;
    int _times = 0;
    bool _isUsed = false;
};

FIELDS(WaveRider, Rider, Arrow, Lure, Thanks, Charge, ChangeTime, GlideTime, CarriedActionName)

void WaveRider::OnEnable()
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    _wave = Self().Parent()->GetInChildren<GreatWave>();
    _warning = Self().Parent()->GetInChildren<WarningArea>();
    if (!party || !_wave) return;
    constexpr int middle = 2;
    const int home = party->CurrentLaneIndex(), aside = home < middle ? 1 : -1;
    _age = _since = 0;
    _isUsed = false;
    Rider->SetActive(true);
    Thanks->SetActive(false);
    ++_times;
    Arrow->SetActive(false);
    const bool comesBack = _times % 2 == 0;
    const int near = home + aside, far = near + aside;
    _wave->SoftLane = -1;
    if (_warning) _warning->SoftLane = -1;
    Lure->SetActive(false);
    GlideTo(comesBack ? far : near);
    _from = _to;
    _next = comesBack ? near : far;
    Ride();
    _carrying = _wave->OnCarry().Subscribe([this](Unit) { Carry(); });
}

void WaveRider::OnDisable()
{
    _carrying.Clear();
    if (_wave) _wave->SoftLane = -1;
    if (_warning) _warning->SoftLane = -1;
}

void WaveRider::GlideTo(int lane)
{
    const auto feet = MiddleOf(RunCoordinator::Instance().BasePosition(), lane, 1);
    _lane = lane;
    _from = std::exchange(_to, feet ? feet->x : _to);
    _since = 0;
}

void WaveRider::Stay()
{
    _wave->SoftLane = _lane;
    if (_warning) _warning->SoftLane = _lane;
    Arrow->SetActive(_times == 1);
    Lure->SetActive(_times == 1);
    const auto feet = MiddleOf(RunCoordinator::Instance().BasePosition(), _lane, 1);
    if (feet) Lure->place.SetWorldPosition(*feet);
}

void WaveRider::OnUpdate()
{
    if (!_wave || _isUsed) return;
    _age += Time().delta;
    _since += Time().delta;
    if (_age >= ChangeTime && _lane != _next) GlideTo(_next);
    if (_lane == _next && _since >= GlideTime && _wave->SoftLane != _next) Stay();
    Ride();
}

void WaveRider::Ride()
{
    const Vector3 lies = Place().WorldPosition(), wave = _wave->Place().WorldPosition();
    const Vector3 at = _wave->Self().IsActive() && wave.z < lies.z ? wave : lies;  // until the wave is there
    Rider->place.SetWorldPosition({std::lerp(_from, _to, Clamp01(_since / GlideTime)), at.y, at.z});
}

void WaveRider::Carry()
{
    if (std::exchange(_isUsed, true)) return;
    Lure->SetActive(false);
    Thanks->place.SetWorldPosition(Rider->place.WorldPosition());
    Thanks->SetActive(true);
    Bounce(*this, Charge);
    GetInParent<CustomizableBehaviour>()->MotionController()->PlayAction(CarriedActionName, 1);
}

}
