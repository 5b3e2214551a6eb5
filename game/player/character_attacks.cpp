#include "game/player/character_attacks.h"

#include <algorithm>

#include "engine/core/random.h"
#include "game/motions/effect_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/attack_range.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(BlowLook, Squash, Sky, Arc, Spin, Twirl)
FIELDS(CharacterAttacks, AttackRangeParent, AttackEffects, AttackEffectOffset, AttackMotionJudgeFrame, AttackTimeFrame,
       AttackCoolTime, HitStopTime, Blow, BlowBurst)

namespace {

std::string OneOfThree(const std::string& sounds) { return sounds + std::to_string(SharedRandom().Range(1, 4)); }

const char* SoundOf(Models::WeaponType weapon)
{
    switch (weapon) {
        case Models::WeaponType::Strike:
            return "strike";
        case Models::WeaponType::Thrust:
            return "spear";
        case Models::WeaponType::Magical:
            return "magic";
        default:
            return "slash";
    }
}

}

void CharacterAttacks::Initialize(const Ref<Character>& owner)
{
    _owner = owner;
    _rest.Begin(AttackCoolTime);
}

void CharacterAttacks::OnUpdate() { _rest.Pass(Time().delta); }

// ---- Moves ----

void CharacterAttacks::MoveLeft(bool isAttack)
{
    Act(AttackRangeType::Left, "lane_left", isAttack);
    EffectManager::Instance().PlayStepLEffect(Place().WorldPosition());
    _owner->PlaySFX("se_character_common_action_lane_move");
}

void CharacterAttacks::MoveRight(bool isAttack)
{
    Act(AttackRangeType::Right, "lane_right", isAttack);
    EffectManager::Instance().PlayStepREffect(Place().WorldPosition());
    _owner->PlaySFX("se_character_common_action_lane_move");
}

void CharacterAttacks::Charge() { Act(AttackRangeType::Front, "charge", true); }

void CharacterAttacks::Jump(bool isAttack)
{
    Act(AttackRangeType::Jump, "jump", isAttack);
    EffectManager::Instance().PlayJumpEffect(Place().WorldPosition());
    _owner->PlaySFX("se_character_common_action_jump");
}

void CharacterAttacks::Dive(bool isAttack) { Act(AttackRangeType::Dive, "dive", isAttack); }

void CharacterAttacks::Act(AttackRangeType type, const std::string& motion, bool isAttack)
{
    _owner->MotionController().PlayAction(isAttack ? motion + "_attack" : motion, 0);
    if (isAttack) Strike(type);
}

// ---- Blows ----

float CharacterAttacks::Swings() const
{
    return _last == AttackRangeType::Left ? -1.0f : _last == AttackRangeType::Right ? 1.0f : 0.0f;
}

void CharacterAttacks::Strike(AttackRangeType type)
{
    _last = type;
    PlayEffect(type);
    _owner->PlaySFX(OneOfThree("se_character_common_action_attack_swing_0"));
    _rest.Begin(AttackCoolTime);
    if (!_owner->Parent().IsRemote()) {
        AttackRangeParent.at(static_cast<std::size_t>(type))->Strike(AttackMotionJudgeFrame, AttackTimeFrame);
    }
}

void CharacterAttacks::PlayEffect(AttackRangeType type) const
{
    EffectManager::Instance().PlayPlayerOneShotEffect(Place().WorldPosition() + AttackEffectOffset,
                                                      AttackEffects.at(static_cast<std::size_t>(type)), 1, &Self());
}

bool CharacterAttacks::IsAttackInvincible() const
{
    return std::ranges::any_of(AttackRangeParent, [](const auto& range) { return range->IsLive(); });
}

bool CharacterAttacks::IsInAttackableRange(AttackRangeType type) const
{
    if (!RunCoordinator::Instance().WasRunning.Value() || _owner->IsActivatingSkill().Value()) return false;
    return AttackRangeParent.at(static_cast<std::size_t>(type))->HasTarget();
}

std::vector<Ref<Collider>> CharacterAttacks::Colliders() const
{
    std::vector<Ref<Collider>> all;
    for (const auto& range : AttackRangeParent) all.push_back(range->AttackCollider()->Get<Collider>());
    return all;
}

void CharacterAttacks::SetArmed(bool isArmed)
{
    for (const auto& range : AttackRangeParent) range->SetActive(isArmed);
}

void CharacterAttacks::HitSkill(const Ref<Collider>& collider, const Ref<Entity>& other)
{
    _owner->PlayAttackVoice();
    PlayAttackSFX();
    _owner->Weight().Stop(HitStopTime);
    for (auto* trigger : _hitTriggers) trigger->OnHit(collider, other);
}

void CharacterAttacks::PlayAttackSFX() const
{
    const std::string kind =
        _owner->IsActivatingSkill().Value() ? "special_move" : SoundOf(_owner->Status().GetWeaponType());
    _owner->PlaySFX(OneOfThree("se_character_common_action_hit_" + kind + "_0"));
}

}
