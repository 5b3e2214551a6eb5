#include "game/data/tables/enemy_tables.h"

namespace Orvane::Models {

FIELDS(EnemyCatalogue, BASE(Host::RecordObject), Enemies)
FIELDS(EnemyCatalogue::EnemyMasterData, ID, Name, Alias, Score, Attributes, WeaponType, ATK, DEF, HP, SkillPatterns,
       SkillPassive1, SkillPassive2, SkillPassive3, TemplateID, BossEnemyID, DropItemIDs, DropItemValues,
       DropItemWeights)

FIELDS(EnemySkillCatalogue, BASE(Host::RecordObject), EnemySkills)
FIELDS(EnemySkillCatalogue::MasterData, ID, CharacterID, SkillTemplateName, AttackParamName, SkillType, LV, Name,
       Description, GrowthItem, CP, CoolTime, Icon, Effects)

FIELDS(EnemySkillPatternCatalogue, BASE(Host::RecordObject), EnemySkillPatterns)
FIELDS(EnemySkillPatternCatalogue::MasterData, ID, LotteryGroup, Weight, SkillIDs, Order, SkillInterval)

FIELDS(BossEnemyCatalogue, BASE(Host::RecordObject), BossEnemies)
FIELDS(BossEnemyCatalogue::MasterData, ID, Name, InsanityHPRate, NormalInfightStateFrame, InsanityInfightStateFrame,
       NormalOutrangeStateFrame, InsanityOutrangeStateFrame, AngerMaxValue, AttributeTransitions, ShieldCount,
       ShieldDurability)

}
