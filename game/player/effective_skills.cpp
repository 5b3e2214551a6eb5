#include "game/player/effective_skills.h"
#include "game/data/skill_effect_types.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "framework/core/logging.h"

namespace Orvane {

namespace {

using EffectType = SkillEffectFactory::EffectType;
using Skill = std::shared_ptr<Models::SkillData>;

// Where an effect's values say how much. Those that last for a time begin with that.
std::size_t AmountPlace(EffectType effect)
{
    switch (effect) {
        case EffectType::State_Buff_Permanent:
        case EffectType::State_Debuff_Parmanent:
        case EffectType::State_GoodStatus_RushDamageUp:
            return 1;
        default:
            return 2;
    }
}

std::string* Amount(Models::SkillData& skill)
{
    auto& effect = skill.SkillEffects[0];
    const auto place = AmountPlace(effect.EffectType);
    return place < effect.EffectValues.size() ? &effect.EffectValues[place] : nullptr;
}

int NumberIn(const std::string& text)
{
    int number = 0;
    TryParseNumber(text, number);
    return number;
}

// What they do is the same, but for how much.
bool DoTheSame(const Models::SkillData& a, const Models::SkillData& b)
{
    if (a.SkillEffects.size() != 1 || b.SkillEffects.size() != 1 || a.Trigger.size() != 1 || b.Trigger.size() != 1) {
        return false;
    }
    auto first = a, second = b;
    for (auto* amount : {Amount(first), Amount(second)}) {
        if (amount) amount->clear();
    }
    return first.SkillEffects[0].EffectType == second.SkillEffects[0].EffectType &&
           first.SkillEffects[0].EffectValues == second.SkillEffects[0].EffectValues &&
           first.Trigger[0].TriggerType == second.Trigger[0].TriggerType &&
           first.Trigger[0].TriggerValue == second.Trigger[0].TriggerValue;
}

// A label that can't be made must not keep the party from running.
std::string Label(Models::SkillData& skill)
{
    const auto& effect = skill.SkillEffects[0];
    const auto place = AmountPlace(effect.EffectType);
    const auto* amount = Amount(skill);
    if (!amount) return {};
    try {
        return GetEffectiveSkillCutinLabel(effect.EffectType, NumberIn(effect.EffectValues[place - 1]),
                                           NumberIn(*amount));
    } catch (const Exception& exception) {
        Logging::LogError("スキルの表示名を作れません。({0}: {1})", skill.SkillID, exception.what());
        return {};
    }
}

}

std::vector<Models::SkillDataPtr> GroupingEffectiveSkill(const std::vector<Models::SkillDataPtr>& skills)
{
    std::vector<Skill> united;
    for (const auto& skill : skills) {
        if (!skill || skill->SkillEffects.empty()) continue;
        const auto same = std::ranges::find_if(united, [&](const Skill& one) { return DoTheSame(*one, *skill); });
        if (same == united.end()) {
            united.push_back(std::make_shared<Models::SkillData>(*skill));
        } else if (auto* amount = Amount(**same)) {
            auto other = *skill;
            *amount = std::to_string(NumberIn(*amount) + NumberIn(*Amount(other)));
        }
    }
    for (const auto& skill : united) {
        if (auto label = Label(*skill); !label.empty()) skill->Name = std::move(label);
    }
    return {united.begin(), united.end()};
}

std::string GetEffectiveSkillCutinLabel(EffectType effect, int parameter, int value)
{
    switch (effect) {
        case EffectType::State_Buff_Normal:
        case EffectType::State_Buff_Permanent:
            return Format("パーティーの{0}を{1}%UP", TranslationParamType(parameter), value / 100);
        case EffectType::State_GoodStatus_GuardSpecialAttack:
            return "必殺技バリア発動　［{n}/" + std::to_string(value) + "]";
        case EffectType::State_GoodStatus_BossDamageUp:
            return Format("{0}属性のダメージを{1}％UP", TranslationAttributes(parameter), value / 100);
        default:
            return {};
    }
}

std::string TranslationParamType(int parameter)
{
    switch (parameter) {
        case 2:
            return "攻撃力";
        case 3:
            return "防御力";
        case 24:
            return "クリティカル率";
        case 26:
            return "クリティカルダメージ";
        default:
            throw ArgumentException(Format("指定範囲外:{0}", parameter));
    }
}

std::string TranslationAttributes(int attributes)
{
    static constexpr const char* names[] = {"火", "水", "木", "光", "闇", "無"};
    if (attributes < 0 || attributes >= 6) throw ArgumentException(Format("指定範囲外:{0}", attributes));
    return names[attributes];
}

}
