#include "game/combat/passive_skill.h"

#include "engine/app/engine.h"
#include "engine/rx/time.h"
#include "game/combat/battlefield.h"
#include "game/combat/state_manager.h"
#include "game/data/helpers/streams.h"

namespace Orvane {

PassiveSkill::PassiveSkill(Status& status, const Models::SkillData& skill, const HitTrigger* hits)
    : _skillEffect(skill, status.Self(), hits)
{
    EtcHelper::Flagged(Own<Battlefield>().WasRunning)
        .FlatMap([](Unit) { return EveryFrame(); })
        .Subscribe([this, owner = Ref<Status>(&status)](Unit) {
            if (owner) _skillEffect.SetActive(!owner->GetStateManager().IsPassiveSkillLock(*owner));
        })
        .AddTo(life);
}

EffectiveSkillApplier::EffectiveSkillApplier(Status& status, const Models::SkillData& skill, const HitTrigger* hits)
    : _skillEffect(skill, status.Self(), hits)
{
    EtcHelper::Flagged(Own<Battlefield>().WasRunning)
        .Subscribe([this](Unit) { _skillEffect.SetActive(true); })
        .AddTo(life);
}

}
