/*
 * Describes the rows of the character and voice catalogues and ties each catalogue to its table
 * name. The pointer to member given to Table tells it both the catalogue type and the member that
 * holds the rows. The table objects are static and not used again below, so no other file can
 * reach them by name.
 */
#include "game/data/tables/character_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(CharacterCatalogue, BASE(Host::RecordObject), Characters)
static const Table<&CharacterCatalogue::Characters> characters("CHRCatalogue");
FIELDS(CharacterCatalogue::CharacterMasterData, ID, Name, Rarity, Attributes, ATKLR, DEF, HP, PlayerCT, ActionCT,
       AttackType, NormalATK, SkillAction, SkillPassive1, SkillPassive2, SkillPassive3, AssetSkeletal, AssetIllust,
       GrowthGroupID, GrowthItemEvol1, GrowthItemEvol2, SkillEffective1, SkillEffective2, SkillEffective3, VoiceID)

FIELDS(CharacterVoiceCatalogue, BASE(Host::RecordObject), Masters)
static const Table<&CharacterVoiceCatalogue::Masters> masters("CHVCatalogue");
// The voice cues come in through BASE and are listed once, in the next entry.
FIELDS(CharacterVoiceCatalogue::MasterData, ID, BASE(CharacterVoiceNames), CharacterTapVoiceNames)
FIELDS(CharacterVoiceNames, QuestStartVoiceName, QuestClearVoiceName, QuestFailedVoiceName, ResultWinVoiceName,
       AttackVoiceName, DamageVoiceName, JumpVoiceName, DoubleJumpVoiceName, SkillCutinVoiceName,
       CharacterChangeVoiceName, LevelUpVoiceName, EvolveVoiceName, NewGetVoiceName, MatchingStartVoiceName,
       PresentBoxOpenVoiceName, LoginBonusVoiceName, MissionReceiveVoiceName)

}
