#include "game/player/player_skills.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "game/combat/state_manager.h"
#include "game/data/models/character.h"
#include "game/data/skill_effect_types.h"
#include "game/data/user/user_character.h"
#include "game/player/character.h"
#include "game/player/effective_skills.h"
#include "game/player/hindrances.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "game/run/in_game_loader.h"
#include "game/run/run_coordinator.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(PlayerSkills, BASE(PlayerPart))
CALLS(Owner, PlayerSkills, FireActiveSkill)
CALLS(Anybody, PlayerSkills, AdjustActionSkillTimeInternal, AdjustCharacterChangeTimeInternal)

void PlayerSkills::Begin()
{
    UniteEffectiveSkills();
    if (IsRemote()) return;
    Run()
        .Events.ActivateSkillEvent
        .Subscribe([this](Unit) {
            const auto& hits = Player->Hits();
            if (!hits.IsKnockbacking()) return Fire();
            _late = hits.OnceItStands().Subscribe([this, asked = Player->CurrentCharacterIndex().Value()](Unit) {
                if (asked == Player->CurrentCharacterIndex().Value()) Fire();
            });
        })
        .AddTo(this);
    WatchCutins();
}

// The leader has them all, with that of the character that comes along.
void PlayerSkills::UniteEffectiveSkills() const
{
    std::vector<Models::SkillDataPtr> all;
    for (const auto& character : Player->AllCharacter()) {
        all.insert(all.end(), character->EffectiveSkill().begin(), character->EffectiveSkill().end());
        character->SetEffectiveSkills({});
    }
    const auto& assist = gv::Instance().AssistCharacter();
    if (!IsRemote() && assist && assist->Character()) {
        for (const auto& levels : assist->Character()->effectiveSkillData) {
            const auto level = static_cast<std::size_t>(std::max(assist->BossLV, 1));
            if (level <= levels.Skills.size()) all.push_back(levels.Skills[level - 1]);
        }
    }
    Player->CenterCharacter().SetEffectiveSkills(GroupingEffectiveSkill(all));
}

// ---- The action skill ----

bool PlayerSkills::IsCanUseActiveSkill() const
{
    return !IsRemote() && Player->CanControl() && !Player->IsLifted() && Player->IsCharacterChangeAllowed &&
           !IsHindered(&Hindrance::Skill);
}

void PlayerSkills::FireActiveSkill(std::int32_t characterIndex)
{
    auto& character = At(characterIndex);
    character.ActivateSkill();
    Player->Movement().BeginHover();
    Player->TellAction(ActionType::ActionSkill);
    _isHovering = true;
}

void PlayerSkills::Fire()
{
    if (!IsCanUseActiveSkill()) return;
    Call<&PlayerSkills::FireActiveSkill>(net::To::All, Player->CurrentCharacterIndex().Value());
}

void PlayerSkills::OnUpdate()
{
    if (!_isHovering || Player->IsUsingSkill()) return;
    _isHovering = false;
    Player->Movement().EndHover();
}

// ---- Cool times, as skills of anybody change them. The own device counts ----

void PlayerSkills::AdjustActionSkillTime(float rate, int characterIndex)
{
    Call<&PlayerSkills::AdjustActionSkillTimeInternal>(net::To::All, rate, characterIndex);
}
void PlayerSkills::AdjustCharacterChangeTime(float rate, int characterIndex)
{
    Call<&PlayerSkills::AdjustCharacterChangeTimeInternal>(net::To::All, rate, characterIndex);
}
void PlayerSkills::AdjustActionSkillTimeInternal(float rate, std::int32_t targetCharacterIndex)
{
    if (!IsRemote()) At(targetCharacterIndex).AdjustActionSkillCoolTime(Clamp(rate, -1.0f, 1.0f));
}
void PlayerSkills::AdjustCharacterChangeTimeInternal(float rate, std::int32_t targetCharacterIndex)
{
    if (!IsRemote()) At(targetCharacterIndex).AdjustCharacterChangeCoolTime(Clamp(rate, -1.0f, 1.0f));
}

// ---- Boosts ----

namespace {

using EffectType = SkillEffectFactory::EffectType;

// What the third value becomes when there are several of one item.
int Multiply(EffectType effect, int base, int count)
{
    switch (effect) {
        case EffectType::State_GoodStatus_BossDamageUp:
        case EffectType::State_GoodStatus_RushBuff:
            return base * count;
        case EffectType::State_GoodStatus_EventShieldBreak:
            return base + (count - 1) * 10000;
        default:
            return base + count - 1;
    }
}

Models::SkillData BoostOf(const Models::MaterialItemData& item, const Models::Skill& master, int count)
{
    Models::SkillData skill = master;
    skill.SkillType = SkillType::EventItem;
    skill.SkillEffects.resize(1);
    skill.Trigger.resize(1);
    if (skill.IconName.empty()) skill.IconName = item.AssetName;
    auto& values = skill.SkillEffects[0].EffectValues;
    values.resize(3, "0");
    int base = 0;
    TryParseNumber(values[2], base);
    values[2] = std::to_string(Multiply(skill.SkillEffects[0].EffectType, base, count));
    return skill;
}

}

void PlayerSkills::ApplyItemEffect(const std::vector<std::string>& itemIds, const std::vector<int>& itemCounts)
{
    const auto& loader = Run().Loader();
    for (std::size_t i = 0; i < std::min(itemIds.size(), itemCounts.size()); ++i) {
        const auto item = loader.BoostItems().find(itemIds[i]);
        if (item == loader.BoostItems().end()) continue;
        const auto master = loader.BoostSkills().find("SKL" + std::to_string(item->second->Value));
        if (master == loader.BoostSkills().end() || master->second->SkillEffects.empty()) continue;
        _eventSkills.push_back(BoostOf(*item->second, *master->second, itemCounts[i]));
        _eventEffects.push_back(std::make_unique<SkillEffect>(_eventSkills.back(), Player->CenterCharacter().Self()));
        _eventEffects.back()->SetActive(true);
    }
}

// ---- Announcements ----

void PlayerSkills::WatchCutins()
{
    const auto& states = Player->GetStateManager();
    for (const auto& added :
         {states.OnAddPassiveSkillState(), states.OnAddEffectiveSkillState(), states.OnAddEventSkillState()}) {
        added.Subscribe([this](const StatePtr& state) { AnnounceWhenItShows(state); }).AddTo(this);
    }
    if (const auto cutins = Player->GetTriggerCutinManager()) {
        cutins->OnRegister().Subscribe([this](const TriggerCutinInfo& info) { AnnounceTriggered(info); }).AddTo(this);
    }
}

void PlayerSkills::AnnounceWhenItShows(const StatePtr& state)
{
    if (state->InvokerPlayerNum != Player->PlayerNum() || state->InvokerCharacterIndex < 0) return;
    state->OnShowIcon()
        .Subscribe([this, weak = std::weak_ptr<State>(state)](const SkillIconInfo&) {
            if (const auto shown = weak.lock()) Announce(*shown);
        })
        .AddTo(this);
}

namespace {

std::string WithoutLevel(int skillID) { return "SKL" + std::to_string(GetSkillIDWithoutLevel(skillID)); }

const Models::SkillData* Find(const std::vector<Models::SkillDataPtr>& skills, int skillID)
{
    const auto found =
        std::ranges::find(skills, WithoutLevel(skillID), [](const auto& one) { return one->SkillIDWithoutLevel(); });
    return found == skills.end() ? nullptr : found->get();
}

InGameEvents::SkillCutIn CutInOf(const Models::SkillData& skill, const Character& character)
{
    return {.Name = skill.Name,
            .CharacterID = character.Master()->ID,
            .Attributes = character.Master()->Attributes,
            .IconName = skill.IconName,
            .Type = skill.SkillType};
}

}

void PlayerSkills::Announce(const State& state) const
{
    auto& events = Run().Events;
    const auto& character = At(state.InvokerCharacterIndex);
    if (state.SkillType == SkillType::EventItem) {
        const auto skill =
            std::ranges::find(_eventSkills, "SKL" + std::to_string(state.SkillID), &Models::SkillData::SkillID);
        if (skill == _eventSkills.end()) return;
        auto cutIn = CutInOf(*skill, character);
        cutIn.EffectValue = state.Value;
        cutIn.EffectType = skill->SkillEffects[0].EffectType;
        (state.ShowIconType == ShowIconType::StartRush ? events.EventSkillEvent : events.PassiveSkillEvent)
            .OnNext(cutIn);
        return;
    }
    const bool isEffective = state.SkillType == SkillType::Effective;
    const auto* skill = Find(isEffective ? character.EffectiveSkill() : character.PassiveSkill(), state.SkillID);
    if (!skill) return;
    auto cutIn = CutInOf(*skill, character);
    if (isEffective) {
        cutIn.Name = Replace(cutIn.Name, "{n}", std::to_string(state.CutinValue()));
        cutIn.CharacterID = skill->CharacterID;  // the leader has those of all
    }
    events.PassiveSkillEvent.OnNext(cutIn);
}

void PlayerSkills::AnnounceTriggered(const TriggerCutinInfo& info) const
{
    const auto& character = At(info.characterIndex);
    if (const auto* skill = Find(character.PassiveSkill(), info.skillID)) {
        Run().Events.PassiveSkillEvent.OnNext(CutInOf(*skill, character));
    }
}

}
