#pragma once

#include "game/data/master_types.h"
#include "game/data/tables/skill_tables.h"

namespace Orvane::Models {

// EMY: enemies and bosses.
struct EnemyCatalogue : Host::RecordObject {
    struct EnemyMasterData {
        std::string ID;
        std::string Name;
        std::string Alias;
        int Score = 0;
        Models::Attributes Attributes = Models::Attributes::Nothing;
        Models::WeaponType WeaponType = Models::WeaponType::None;
        int ATK = 0;
        int DEF = 0;
        int HP = 0;
        std::string SkillPatterns;  // ESP ids with commas between
        std::string SkillPassive1;  // groups of skills, or empty
        std::string SkillPassive2;
        std::string SkillPassive3;
        std::string TemplateID;
        std::string BossEnemyID;     // BEN, or "None"
        std::string DropItemIDs;     // these three belong together position by position;
        std::string DropItemValues;  // an empty id with a weight is a chance of no drop
        std::string DropItemWeights;
    };
    Rows<EnemyMasterData, &EnemyMasterData::ID> Enemies;

    const EnemyMasterData* GetEnemy(std::string_view ID) const { return Enemies.Find(ID); }
};

// ESK: what enemies can do.
struct EnemySkillCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string CharacterID;
        std::string SkillTemplateName;  // the action that performs the skill; empty for none
        std::string AttackParamName;
        Orvane::SkillType SkillType = {};
        int LV = 0;
        std::string Name;
        std::string Description;
        std::string GrowthItem;
        int CP = 0;
        int CoolTime = 0;
        std::string Icon;                                  // or "None"
        Columns<SkillEffectColumns, 6, ByLetter> Effects;  // TriggerTypeA to EffectValueF
    };
    Rows<MasterData, &MasterData::ID> EnemySkills;

    const MasterData* GetMaster(std::string_view ID) const { return EnemySkills.Find(ID); }
};

// ESP: sequences of skills from which a boss draws.
struct EnemySkillPatternCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string LotteryGroup;  // labels with commas between, such as 近距離初動通常
        int Weight = 0;
        std::string SkillIDs;     // ESK ids with commas between, in playing order
        std::string Order;        // 順序通り or シャッフル
        float SkillInterval = 0;  // seconds between the skills
    };
    Rows<MasterData, &MasterData::ID> EnemySkillPatterns;

    const MasterData* GetMaster(std::string_view ID) const { return EnemySkillPatterns.Find(ID); }
};

// BEN: how a boss behaves.
struct BossEnemyCatalogue : Host::RecordObject {
    struct MasterData {
        std::string ID;
        std::string Name;
        int InsanityHPRate = 0;  // in ten-thousandths of its HP
        int NormalInfightStateFrame = 0;
        int InsanityInfightStateFrame = 0;
        int NormalOutrangeStateFrame = 0;
        int InsanityOutrangeStateFrame = 0;
        int AngerMaxValue = 0;
        std::string AttributeTransitions;  // 火, 水, 木, 光 and 闇 with commas between
        int ShieldCount = 0;
        int ShieldDurability = 0;
    };
    Rows<MasterData, &MasterData::ID> BossEnemies;

    const MasterData* GetMaster(std::string_view ID) const { return BossEnemies.Find(ID); }
};

}
