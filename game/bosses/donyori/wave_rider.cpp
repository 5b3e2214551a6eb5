#include "game/bosses/actions/great_wave.h"
#include "game/bosses/bounce.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

// Something soft that a great wave carries along, one or two lanes beside whoever is there: who waits for it is thrown
// up, and not hurt. One has to go there, or to leap. Its lane is never red; the first time it is green, and an arrow
// hangs above it.
class WaveRider final : public BrindleBehaviour {
private:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void Ride();
    void Carry();

    Ref<Entity> Rider;              // rides along
    Ref<Entity> Arrow;              // above it, the first time
    Ref<Entity> Lure;               // its lane, from the party's feet on, likewise
    Ref<Entity> Thanks;             // when somebody has been thrown up
    float Charge = 0.35f;           // the share of a skill's rest that is over at once
    std::string CarriedActionName;  // what it does to the boss

    Ref<GreatWave> _wave;
    Ref<WarningArea> _warning;
    SerialSubscription _carrying;
    float _side = 0;  // where it lies
    int _times = 0;
    bool _isUsed = false;
};

FIELDS(WaveRider, Rider, Arrow, Lure, Thanks, Charge, CarriedActionName)

void WaveRider::OnEnable()
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    _wave = Self().Parent()->GetInChildren<GreatWave>();
    _warning = Self().Parent()->GetInChildren<WarningArea>();
    if (!party || !_wave) return;
    constexpr int middle = 2;
    const int home = party->CurrentLaneIndex(), aside = home < middle ? 1 : -1;
    const bool isNew = ++_times == 1;
    const int lane = home + (_times % 2 == 0 ? aside : 2 * aside);
    _wave->SoftLane = lane;
    if (_warning) _warning->SoftLane = lane;
    _isUsed = false;
    Rider->SetActive(true);
    Thanks->SetActive(false);
    Arrow->SetActive(isNew);
    Lure->SetActive(isNew);
    if (const auto feet = MiddleOf(RunCoordinator::Instance().BasePosition(), lane, 1)) {
        Lure->place.SetWorldPosition(*feet);
        _side = feet->x;
    }
    Ride();
    _carrying = _wave->OnCarry().Subscribe([this](Unit) { Carry(); });
}

void WaveRider::OnDisable()
{
    _carrying.Clear();
    if (_wave) _wave->SoftLane = -1;
    if (_warning) _warning->SoftLane = -1;
}

void WaveRider::OnUpdate()
{
    if (_wave && !_isUsed) Ride();
}

void WaveRider::Ride()
{
    const Vector3 lies = Place().WorldPosition(), wave = _wave->Place().WorldPosition();
    const Vector3 at = _wave->Self().IsActive() && wave.z < lies.z ? wave : lies;  // until the wave is there
    Rider->place.SetWorldPosition({_side, at.y, at.z});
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
