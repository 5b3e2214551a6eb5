#include "engine/core/numbers.h"
#include "game/data/helpers/streams.h"
#include "game/data/models/enemy.h"
#include "game/data/skill_effect_types.h"
#include "game/enemies/enemy_attackable.h"
#include "game/enemies/enemy_controller.h"

// What arms the body of an enemy. Each stands beside an EnemyAttackable.

namespace Orvane {

// Touching it hurts, by a share of its attack.
class ContactDamageSkill : public BrindleBehaviour {
private:
    void OnStart() override;

    float Rate = 1;
};

// Touching it does what one of its skills says.
class EnemyHitSkill : public BrindleBehaviour {
private:
    void OnStart() override;

    int SkillNumber = 0;
};

FIELDS(ContactDamageSkill, Rate)
FIELDS(EnemyHitSkill, SkillNumber)

namespace {

Models::SkillData Contact(float rate)
{
    using SkillEffectFactory::EffectType, SkillEffectFactory::TriggerType;
    constexpr int always = 10000;
    Models::SkillData skill;
    skill.SkillType = SkillType::NormalATK;
    skill.Trigger = {{TriggerType::WhenHit, {"Player"}, always}};
    skill.SkillEffects = {
        {TargetType::Triggered, EffectType::Event_Damage_Normal, {std::to_string(ToInt32(rate * 10000))}}};
    return skill;
}

}

// Its owner has a status from its set-up on.
void ContactDamageSkill::OnStart()
{
    BrindleBehaviour::OnStart();
    const auto owner = GetInParent<EnemyController>();
    EtcHelper::Flagged(owner->IsInitialized())
        .Subscribe([this, owner](Unit) { Get<EnemyAttackable>()->Arm(Contact(Rate), owner->Self()); })
        .AddTo(this);
}

void EnemyHitSkill::OnStart()
{
    BrindleBehaviour::OnStart();
    const auto owner = GetInParent<EnemyController>();
    EtcHelper::Flagged(owner->IsInitialized())
        .Subscribe([this, owner](Unit) {
            const auto* skill = owner->GetSkill(SkillNumber);
            if (skill) Get<EnemyAttackable>()->Arm(*skill->SkillData, owner->Self());
        })
        .AddTo(this);
}

}
