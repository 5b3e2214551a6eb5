#include "game/run/objects/gate_gimmick.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_text.h"
#include "game/motions/effect_manager.h"
#include "game/run/block.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(GateGimmickLever, _attackRequireCount)
FIELDS(GateGimmickSynchronizer)
FIELDS(GateGimmick, _groupId, StopperCollider, Lever, Type, Text)
CALLS(Anybody, GateGimmickSynchronizer, OnDamage)

namespace {

constexpr float Height = 5;    // to which a gate rises,
constexpr float RiseTime = 1;  // in so many seconds
constexpr int GroupsOfABlock = 1000;

}

// ---- The lever ----

void GateGimmickLever::OnTriggerEnter(const Touch& touch)
{
    const int layer = touch.other->Self().layer;
    if (layer != Layer::PlayerAttack && layer != Layer::AutoAttack) return;
    _onDamaged.OnNext({});
    EffectManager::Instance().PlayHitEffect(touch.own->ClosestPoint(touch.other->Place().WorldPosition()));
    RunCoordinator::Instance().PlaySFX("se_character_common_action_damage_normal_01");
}

// ---- The count ----

void GateGimmickSynchronizer::OnNetplayInstantiate(const net::Sender&)
{
    const auto* group = View().Data().size() == 2 ? View().Data()[0].As<std::int32_t>() : nullptr;
    const auto* count = View().Data().size() == 2 ? View().Data()[1].As<std::int32_t>() : nullptr;
    if (!group || !count) throw FormatException("a gate's counter without its count");
    _groupId = *group;
    _remainCount = std::max(0, *count);
}

void GateGimmickSynchronizer::Connect(const GateGimmickLever& lever)
{
    lever.OnDamaged().Subscribe([this](Unit) { Call<&GateGimmickSynchronizer::OnDamage>(net::To::All); }).AddTo(this);
}

void GateGimmickSynchronizer::OnDamage() { _remainCount = std::max(0, _remainCount - 1); }

// ---- The gate ----

// The same block may come several times.
int GateGimmick::Group() const { return GetInParent<Block>()->BlockIndex * GroupsOfABlock + _groupId; }

void GateGimmick::OnStart()
{
    BrindleBehaviour::OnStart();
    auto& netplay = RunCoordinator::Instance().Netplay();
    if (!netplay.Room()) {
        Open();
    } else if (Lever && netplay.IsHost()) {
        netplay.Instantiate(GateGimmickSynchronizer::Address, {}, {}, {Group(), Lever->AttackRequireCount()});
    }
}

// It may have come before this gate, or comes later.
void GateGimmick::FindSynchronizer()
{
    for (const auto& one : World::Current().FindAll<GateGimmickSynchronizer>()) {
        if (one->GroupId() != Group()) continue;
        _synchronizer = one;
        if (Lever) one->Connect(*Lever);
    }
}

void GateGimmick::OnTriggerEnter(const Touch& touch)
{
    if (_isOpen || _isHolding || touch.own != StopperCollider || touch.other->Self().layer != Layer::PaceMaker) return;
    _isHolding = true;
    RunCoordinator::Instance().Events.ChangeRunPauseState.Set(true);
}

void GateGimmick::OnPhysicsStep()
{
    if (_isOpen) {
        const float step = std::min(Height - _risen, Height / RiseTime * Time().delta);
        _risen += step;
        Place().position.y += step;
        if (_risen >= Height) SetActive(false);
        return;
    }
    if (!_synchronizer) FindSynchronizer();
    if (!_synchronizer) return;
    if (Text) Text->Text = std::to_string(_synchronizer->RemainCount());
    if (_synchronizer->IsOpen()) Open();
}

void GateGimmick::Open()
{
    _isOpen = true;
    if (Type == GateOpenType::Destroy) {
        EffectManager::Instance().PlayDieBossEffect(Place().WorldPosition());
        SetActive(false);
    }
    if (std::exchange(_isHolding, false)) RunCoordinator::Instance().Events.ChangeRunPauseState.Set(false);
}

}
