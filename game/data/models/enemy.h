#pragma once

#include "game/data/master_types.h"
#include "game/data/models/skill.h"

namespace Orvane::Models {

struct EnemySkillData {
    SkillDataPtr SkillData;
    std::string SkillTemplateName;  // the action that performs it; empty for none
    std::string AttackParamName;
};

// A sequence of skills that a boss plays when it is drawn.
struct EnemySkillPattern {
    // In which states it can be drawn: one bit for each.
    enum LotteryGroupType : std::uint16_t {
        None = 0,
        Infight_First_Normal = 1,
        Infight_Loop_Normal = 2,
        Infight_First_Insanity = 4,
        Infight_Loop_Insanity = 8,
        Outrange_First_Normal = 16,
        Outrange_Loop_Normal = 32,
        Outrange_First_Insanity = 64,
        Outrange_Loop_Insanity = 128,
        Anger_Normal = 256,
        Anger_Insanity = 512,
    };
    enum class OrderType { Ordered, Shuffled };

    LotteryGroupType LotteryGroup = None;
    int Weight = 0;
    std::vector<std::string> SkillIDs;
    OrderType Order = OrderType::Ordered;
    float SkillInterval = 0;  // seconds
};

class EnemySkillPatterns {
public:
    EnemySkillPatterns() = default;
    explicit EnemySkillPatterns(std::vector<EnemySkillPattern> patterns) : _patterns(std::move(patterns)) {}

    const std::vector<EnemySkillPattern>& GetPatterns() const { return _patterns; }
    // Those that belong to each of the groups.
    std::vector<EnemySkillPattern> GetPatterns(EnemySkillPattern::LotteryGroupType groups) const;

private:
    std::vector<EnemySkillPattern> _patterns;
};

// BEN: how a boss behaves. Times are in seconds.
struct BossEnemy {
    float InsanityHPRate = 0;
    float NormalInfightStateTime = 0;
    float InsanityInfightStateTime = 0;
    float NormalOutrangeStateTime = 0;
    float InsanityOutrangeStateTime = 0;
    int AngerMaxValue = 0;
    std::vector<Attributes> AttributeTransitions;
    int ShieldCount = 0;
    int ShieldDurability = 0;

    static Attributes GetAttribute(std::string_view text);  // 火, 水, 木, 光 or 闇
};

struct DropItemData {
    MaterialItemPtr ItemData;  // none: a chance of no drop
    int Value = 0;
    int Weight = 0;
};

// EMY: an enemy or a boss.
struct Enemy : MasterObject {
    static ModelList<Enemy> GetModels(const MasterTables& tables, const ModelList<Skill>& skills,
                                      const ItemCatalogue& items);

    std::string Name;
    std::string Alias;
    Models::Attributes Attributes = Models::Attributes::Nothing;
    int ATK = 0;
    int DEF = 0;
    int HP = 0;
    std::string TemplateID;
    Models::WeaponType WeaponType = Models::WeaponType::None;
    std::vector<EnemySkillData> Skills;  // all that its patterns use
    EnemySkillPatterns SkillPatterns;
    SkillsData PassiveSkills;
    int Score = 0;
    std::shared_ptr<const BossEnemy> BossInfo;  // none for an ordinary enemy
    std::vector<DropItemData> DropItems;

    std::vector<Models::Attributes> GetAttributeSequence() const;  // its own, then those it changes to
};

}
