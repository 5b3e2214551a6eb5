/*
 * Describes the rows for enemies, their skills, skill patterns and boss behaviour, and ties each
 * catalogue to its table. An enemy row leads to the others by id: SkillPatterns names patterns,
 * whose SkillIDs name skills, and BossEnemyID names the boss row.
 */
#include "game/data/tables/enemy_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(EnemyCatalogue, BASE(Host::RecordObject), Enemies)
static const Table<&EnemyCatalogue::Enemies> enemies("EMYCatalogue");
FIELDS(EnemyCatalogue::EnemyMasterData, ID, Name, Alias, Score, Attributes, WeaponType, ATK, DEF, HP, SkillPatterns,
       SkillPassive1, SkillPassive2, SkillPassive3, TemplateID, BossEnemyID, DropItemIDs, DropItemValues,
       DropItemWeights)

FIELDS(EnemySkillCatalogue, BASE(Host::RecordObject), EnemySkills)
static const Table<&EnemySkillCatalogue::EnemySkills> enemySkills("ESKCatalogue");
// Effects is a single member that stands for six lettered sets of columns.
FIELDS(EnemySkillCatalogue::MasterData, ID, CharacterID, SkillTemplateName, AttackParamName, SkillType, LV, Name,
       Description, GrowthItem, CP, CoolTime, Icon, Effects)

FIELDS(EnemySkillPatternCatalogue, BASE(Host::RecordObject), EnemySkillPatterns)
static const Table<&EnemySkillPatternCatalogue::EnemySkillPatterns> enemySkillPatterns("ESPCatalogue");
// Three ids in SkillIDs leave two gaps, so a SkillInterval of 1.5 adds 3 seconds.
FIELDS(EnemySkillPatternCatalogue::MasterData, ID, LotteryGroup, Weight, SkillIDs, Order, SkillInterval)

FIELDS(BossEnemyCatalogue, BASE(Host::RecordObject), BossEnemies)
static const Table<&BossEnemyCatalogue::BossEnemies> bossEnemies("BENCatalogue");
// An InsanityHPRate of 3000 on a boss with 5000 HP means 1500 HP.
FIELDS(BossEnemyCatalogue::MasterData, ID, Name, InsanityHPRate, NormalInfightStateFrame, InsanityInfightStateFrame,
       NormalOutrangeStateFrame, InsanityOutrangeStateFrame, AngerMaxValue, AttributeTransitions, ShieldCount,
       ShieldDurability)

}
