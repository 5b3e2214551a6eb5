#include "game/enemies/enemy_controller.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/physics/physics.h"
#include "game/data/models/enemy.h"
#include "game/enemies/ai/common_behaviour.h"
#include "game/enemies/enemy_buffable.h"
#include "game/enemies/enemy_manager.h"
#include "game/enemies/interval_hit_manager.h"
#include "game/enemies/knock_back_manager.h"
#include "game/enemies/struck_figure.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/player/player_skills.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

// An enemy from its arrival to its leaving. What hurts and ends it stands in enemy_damage.cpp.

namespace Orvane {

FIELDS(EnemyController, Rigidbody, ActionPlayer, _knockBackManager, _hitManager, _struckFigure, DamageTextOffset,
       HitEffectOffset)

namespace {

constexpr float Life_Distance = 30;  // behind the pace maker, where an ordinary one is given up
constexpr float Fall_Height = 10;    // below its block, where nobody comes back from
constexpr float EnemyHPMagnification[] = {1, 1.5f, 1.75f, 2};  // by the number of players

std::int32_t ScaledHP(int hp, std::size_t players)
{
    return ToInt32(EnemyHPMagnification[Clamp<std::size_t>(players, 1, 4) - 1] * static_cast<float>(hp));
}

}

// ---- It comes ----

void EnemyController::OnNetplayInstantiate(const net::Sender&)
{
    RunCoordinator::Instance().Events.SpawnGimmickEvent.OnNext(&View());
}

void EnemyController::Initialized(const Lane* lane, float initialDistance, std::shared_ptr<const Models::Enemy> master,
                                  bool isBoss)
{
    const auto& run = RunCoordinator::Instance();
    _master = std::move(master);
    _behaviour = Get<CommonBehaviour>();
    _isBoss = isBoss;
    _maxHp = ScaledHP(_master->HP, run.Players().size());
    _hp.Set(_maxHp);
    if (lane) {
        constexpr auto filter = Lane::FilterType::Enemy;
        _laneMovement =
            std::make_unique<Orvane::LaneMovement>(run.Stage(), initialDistance, filter, lane->GetIndex(filter));
    }
    Rigidbody->PlaceAt(lane ? _laneMovement->CurrentCoord()
                            : Place().WorldPosition() + run.StageRoot().place.WorldPosition());
    JoinCombat();
    WatchRun();
    auto& manager = EnemyManager::Instance();
    manager.Add(*this);
    if (isBoss) manager.Target.Set(this);
    if (_behaviour) _behaviour->Initialize(*this);
    _isInitialized.Set(true);
}

void EnemyController::JoinCombat()
{
    const auto status = Self().Add<EnemyStatus>();
    status->Initialize(_master, *this);
    _statuses = {status};
    _currentStatus.Set(status);
    for (const auto& skill : _master->PassiveSkills.Skills) {
        _passiveSkills.push_back(std::make_unique<PassiveSkill>(*status, *skill, &_passiveHits));
    }
    _states.OnAddPassiveSkillState()
        .Subscribe([](const StatePtr& state) {
            const auto mine = RunCoordinator::Instance().MyPlayer();
            if (const auto skills = mine ? mine->Get<PlayerSkills>() : Ref<PlayerSkills>()) {
                skills->AnnounceWhenItShows(state);
            }
        })
        .AddTo(this);
    if (IsRemote()) return;
    _states.OnAddBadStatus(true)
        .Filter([](const StatePtr& state) { return state->StatusType() == BadStatusType::Destroy; })
        .Subscribe([this](const StatePtr&) { Die(); })
        .AddTo(this);
}

void EnemyController::WatchRun()
{
    auto& events = RunCoordinator::Instance().Events;
    events.StartRushAttack.Subscribe([this](const auto&) { Get<Collider>()->SetEnabled(false); }).AddTo(this);
    events.EndRushAttack.Subscribe([this](Unit) { Get<Collider>()->SetEnabled(!_isDead); }).AddTo(this);
    if (!_isBoss) events.OpenDoreEvent.First().Subscribe([this](const auto&) { DestroySelf(); }).AddTo(this);
    if (_hitManager) {
        _hitManager->HitAsObservable().Subscribe([this](const Ref<Collider>& attack) { OnHit(attack); }).AddTo(this);
    }
}

void EnemyController::StartBattle()
{
    if (_behaviour) _behaviour->StartBattle();
}

// ---- A step ----

// While the player reads a lesson it stands as well.
void EnemyController::OnPhysicsStep()
{
    const auto& run = RunCoordinator::Instance();
    if (!_isInitialized.Value() || _isDead || !run.WasRunning.Value() || run.IsStopMotion.Value()) return;
    if (_behaviour && _behaviour->IsEnabled()) _behaviour->Step();
    if (!IsRemote()) LeaveIfLost();
}

// The own pace maker runs where the world begins.
void EnemyController::LeaveIfLost()
{
    const auto position = Place().WorldPosition();
    const float ground = _laneMovement ? _laneMovement->AbsoluteHeight() : 0;
    if (position.y < ground - Fall_Height) {
        // A boss comes along ahead of the party, and there may be a hole in the way. His fight is yet to come.
        const bool comesBack = _isBoss && _laneMovement;
        comesBack ? Rigidbody->PlaceAt(_laneMovement->CurrentCoord()) : Die();
    } else if (!_isBoss && position.z < -Life_Distance) {
        DestroySelf();
    }
}

// ---- It is touched ----

void EnemyController::OnTriggerEnter(const Touch& touch)
{
    if (_isDead || touch.other->Self().layer != Layer::EnemyBuff || IsRemote()) return;
    if (const auto area = touch.other->GetInChildren<EnemyBuffable>()) area->HitSkill(touch.other, &Self());
}

// Every member settles what his own party hits.
void EnemyController::OnHit(const Ref<Collider>& attack)
{
    const int layer = attack->Self().layer;
    if (_isDead || (layer != Layer::PlayerAttack && layer != Layer::AutoAttack)) return;
    const auto hero = attack->GetInParent<ICharacter>();
    if (hero && !hero->GetParty().IsRemote()) hero->HitSkill(attack, &Self());
}

// ---- It leaves ----

void EnemyController::ForceDestroy() { IsRemote() ? DestroyLocal() : DestroySelf(); }

void EnemyController::DestroySelf()
{
    if (!IsRemote()) View().Destroy();
}

void EnemyController::DestroyLocal() { Self().SetActive(false); }

void EnemyController::OnDestroy()
{
    if (const auto manager = EnemyManager::TryInstance()) manager->Remove(*this);
}

// ---- What it is ----

const std::string& EnemyController::MasterID() const { return _master->ID; }
bool EnemyController::IsKnockbacking() const { return _behaviour && _behaviour->IsKnockbacking(); }
bool EnemyController::IsHarmfulGimmick() const { return _behaviour && _behaviour->IsHarmfulGimmick(); }

DamageSourceType EnemyController::GetDamageSourceType() const
{
    return _behaviour ? _behaviour->GetDamageSourceType() : DamageSourceType::Zako;
}

Models::Attributes EnemyController::GetAttribute() const
{
    return _behaviour ? _behaviour->GetAttribute() : _master->Attributes;
}

BossVoice EnemyController::GetBossVoice(BossVoiceType type) const
{
    return _behaviour ? _behaviour->GetBossVoice(type) : BossVoice();
}

const Models::EnemySkillData* EnemyController::GetSkill(int number) const
{
    const auto index = static_cast<std::size_t>(number);
    return index < _master->Skills.size() ? &_master->Skills[index] : nullptr;
}

const Models::EnemySkillData* EnemyController::GetSkill(const std::string& skillID) const
{
    const auto found =
        std::ranges::find(_master->Skills, skillID, [](const auto& skill) { return skill.SkillData->SkillID; });
    return found == _master->Skills.end() ? nullptr : &*found;
}

std::int16_t EnemyController::GetSkillIndex(const Models::SkillData& skill) const
{
    const auto* found = GetSkill(skill.SkillID);
    return found ? static_cast<std::int16_t>(found - _master->Skills.data()) : std::int16_t{-1};
}

void EnemyController::SetActionSpeed(float speed) { Call<&EnemyController::ChangeActionSpeed>(net::To::All, speed); }

void EnemyController::ChangeActionSpeed(float speed)
{
    if (ActionPlayer) ActionPlayer->SetActionSpeed(speed);
    if (_behaviour) _behaviour->SetActionSpeed(speed);
}

void EnemyController::PlaySFX(const std::string& path) const { RunCoordinator::Instance().PlaySFX(path); }

}
