#pragma once

#include "engine/net/netplay.h"
#include "game/combat/hit_trigger.h"
#include "game/combat/passive_skill.h"
#include "game/combat/state_manager.h"
#include "game/enemies/boss_voice.h"
#include "game/run/lane_movement.h"
#include "game/run/step_order.h"

namespace engine {
class Body;
class BoxCollider;
}

namespace Orvane {

namespace Models {
struct EnemySkillData;
}
class CommonBehaviour;
class IntervalHitManager;
class KnockBackManager;
class MotionControllerBase;
class StruckFigure;

// The body of every enemy, boss and moving danger of the course: its life and states, its hits and its end. How it
// moves and what it does is up to the behaviour on its object.
//
// The host owns it and decides. Every member has a copy and takes all damage to the same life; whose blow empties it
// says so, and then it falls everywhere.
class EnemyController final : public net::NetplayBehaviour, public IEnemy, public IDamageApplicable {
public:
    static constexpr int executionOrder = StepOrder::Enemies;

    void Initialized(const Lane* lane, float initialDistance, std::shared_ptr<const Models::Enemy> master, bool isBoss);
    const Property<bool>& IsInitialized() const { return _isInitialized; }
    void StartBattle();  // the boss has arrived

    void ForceDestroy();  // by everybody: the owner's ends it for all, the others' only hide it
    void DestroySelf();   // the owner's; without death, score or drop
    void DestroyLocal();

    // ---- What it is

    const std::shared_ptr<const Models::Enemy>& Emy() const { return _master; }
    const std::string& MasterID() const;
    bool IsBoss() const { return _isBoss; }
    bool IsDead() const { return _isDead; }  // no target and no danger any more
    bool IsKnockbacking() const;
    Orvane::LaneMovement* LaneMovement() const { return _laneMovement.get(); }  // none off the lanes
    Ref<CommonBehaviour> Behaviour() const { return _behaviour; }
    Ref<MotionControllerBase> MotionController() const { return ActionPlayer; }
    Ref<KnockBackManager> KnockbackManager() const { return _knockBackManager; }
    BossVoice GetBossVoice(BossVoiceType type) const;

    const Models::EnemySkillData* GetSkill(int number) const;  // none: it has no such skill
    const Models::EnemySkillData* GetSkill(const std::string& skillID) const;
    std::int16_t GetSkillIndex(const Models::SkillData& skill) const;  // -1: not its own

    // ---- For its behaviour

    bool IsInvincible = false;
    bool IsSpecialInvincible = false;                              // each hit hurts it by 1
    Stream<Unit> DefeatEffect = Defer([this] { return Fall(); });  // at its value it is gone; a boss has none and stays
    void SetActionSpeed(float speed);                              // for everybody
    void PlaySFX(const std::string& path) const;

    // ---- Damage and states

    int HP() const { return _hp.Value(); }
    void SyncDamage(const DamageEvent& event) override;
    void ApplyDamage(const DamageEvent& event) override { SyncDamage(event); }
    void ForceDamage(std::int32_t damage);  // the rush's, which asks no status

    Orvane::StateManager& GetStateManager() const override { return _states; }
    const Property<Ref<Status>>& CurrentStatus() const override { return _currentStatus; }
    const std::vector<Ref<Status>>& GetStatuses() const override { return _statuses; }
    bool IsRemote() const override { return NetplayBehaviour::IsRemote(); }
    std::int32_t NetplayID() const override { return View().ID(); }
    void AddState(const Status& status, const StateSerializeObject& record) override;
    void RemoveState(const Status& status, const RemoveStateInfo& info) override;
    void AdjustStateTime(const Status& status, const ChangeTimeInfo& info) override;
    const Property<std::int32_t>& OnHpChanged() const override { return _hp; }
    std::int32_t GetMaxHP() const override { return _maxHp; }
    Models::Attributes GetAttribute() const override;
    DamageSourceType GetDamageSourceType() const override;
    bool IsHarmfulGimmick() const override;
    bool IsUntouchable() const override { return IsInvincible || _isDead || IsKnockbacking(); }

    // ---- What members tell each other

    void DamageGround(const std::vector<DamageInfo>& damages, const net::Sender& sender);
    void Destroy(const net::Sender& sender);  // its death
    void AddStateInternal(const StateSerializeObject& record);
    void RemoveStateInternal(const RemoveStateInfo& info);
    void AdjustStateTimeInternal(const ChangeTimeInfo& info);
    void ChangeActionSpeed(float speed);

protected:
    void OnNetplayInstantiate(const net::Sender& sender) override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(const Touch& touch) override;
    void OnDestroy() override;

private:
    void JoinCombat();
    void WatchRun();
    void OnHit(const Ref<Collider>& attack);
    void LeaveIfLost();

    void TakeDamage(const std::vector<DamageInfo>& damages);
    void ShowBlow(const std::vector<DamageInfo>& damages, const net::Sender& sender, bool costs) const;
    void Die() { Call<&EnemyController::Destroy>(net::To::AllInTurn); }
    void TouchNobody() const;
    Stream<Unit> Fall();
    void Vanish();
    void AddScore() const;
    void LotteryDropItem(std::int32_t actNumber) const;

    Ref<Body> Rigidbody;
    Ref<MotionControllerBase> ActionPlayer;
    Ref<KnockBackManager> _knockBackManager;
    Ref<IntervalHitManager> _hitManager;
    Ref<StruckFigure> _struckFigure;  // of an ordinary one
    Vector3 DamageTextOffset;
    Vector3 HitEffectOffset;

    std::shared_ptr<const Models::Enemy> _master;
    Ref<CommonBehaviour> _behaviour;  // it may have none
    std::unique_ptr<Orvane::LaneMovement> _laneMovement;
    Property<bool> _isInitialized{false};
    bool _isBoss = false;
    bool _isDead = false;
    Property<std::int32_t> _hp;
    std::int32_t _maxHp = 0;

    mutable Orvane::StateManager _states{*this};
    std::vector<Ref<Status>> _statuses;  // its only one
    Property<Ref<Status>> _currentStatus;
    HitTrigger _passiveHits;
    std::vector<std::unique_ptr<PassiveSkill>> _passiveSkills;
};

}
