#include "game/player/effective_skills.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "framework/core/logging.h"

namespace Orvane {

namespace {

using EffectType = SkillEffectFactory::EffectType;

struct Group {
    Models::SkillDataPtr first;
    std::string values[2];
    std::string triggerValue;
    int total = 0;

    EffectType Effect() const { return first->SkillEffects[0].EffectType; }
    bool Holds(const Group& other) const
    {
        return Effect() == other.Effect() && std::ranges::equal(values, other.values) &&
               triggerValue == other.triggerValue;
    }
};

std::string ValueAt(const std::vector<std::string>& values, std::size_t place)
{
    return place < values.size() ? values[place] : std::string();
}

Group Read(const Models::SkillDataPtr& skill)
{
    const auto& values = skill->SkillEffects[0].EffectValues;
    const auto& trigger = skill->Trigger.empty() ? std::vector<std::string>() : skill->Trigger[0].TriggerValue;
    return {skill, {ValueAt(values, 0), ValueAt(values, 1)}, ValueAt(trigger, 0), ToInt(ValueAt(values, 2)).value_or(0)};
}

// A label that can't be made must not keep the party from running.
std::string Label(const Group& group)
{
    try {
        return GetEffectiveSkillCutinLabel(group.Effect(), ToInt(group.values[1]).value_or(0), group.total);
    } catch (const Exception& exception) {
        Logging::LogError("スキルの表示名を作れません。({0}: {1})", group.first->SkillID, exception.what());
        return {};
    }
}

Models::SkillDataPtr Unite(const Group& group)
{
    auto skill = std::make_shared<Models::SkillData>();
    skill->SkillID = group.first->SkillID;
    skill->IconName = group.first->IconName;
    skill->Name = Label(group);
    skill->SkillType = SkillType::Effective;
    skill->SkillEffects = {{group.first->SkillEffects[0].TargetType, group.Effect(),
                            {group.values[0], group.values[1], std::to_string(group.total)}}};
    skill->Trigger = {{SkillEffectFactory::TriggerType::UntilBossBattle, {group.triggerValue}, 10000}};
    return skill;
}

}

std::vector<Models::SkillDataPtr> GroupingEffectiveSkill(const std::vector<Models::SkillDataPtr>& skills)
{
    std::vector<Group> groups;
    for (const auto& skill : skills) {
        if (!skill || skill->SkillEffects.empty()) continue;
        const auto read = Read(skill);
        const auto same = std::ranges::find_if(groups, [&](const auto& one) { return one.Holds(read); });
        if (same == groups.end()) {
            groups.push_back(read);
        } else {
            same->total += read.total;
        }
    }
    std::vector<Models::SkillDataPtr> united;
    for (const auto& group : groups) united.push_back(Unite(group));
    return united;
}

std::string GetEffectiveSkillCutinLabel(EffectType effect, int parameter, int value)
{
    switch (effect) {
        case EffectType::State_Buff_Normal:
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
        case 2: return "攻撃力";
        case 3: return "防御力";
        case 24: return "クリティカル率";
        case 26: return "クリティカルダメージ";
        default: throw ArgumentException(Format("指定範囲外:{0}", parameter));
    }
}

std::string TranslationAttributes(int attributes)
{
    static constexpr const char* names[] = {"火", "水", "木", "光", "闇", "無"};
    if (attributes < 0 || attributes >= 6) throw ArgumentException(Format("指定範囲外:{0}", attributes));
    return names[attributes];
}

}
