/*
 * Declares the rows of characters and of their voices. Each catalogue keeps its rows in a Rows
 * member keyed by ID, and characters are looked up through GetCharacter.
 */
#pragma once

#include "framework/records/record_object.h"
#include "game/data/master_types.h"
#include "game/data/tables/rows.h"

namespace Orvane::Models {

// CHR: the playable characters.
struct CharacterCatalogue : Host::RecordObject {
    struct CharacterMasterData {
        std::string ID;
        std::string Name;
        int Rarity = 0;
        // The type carries its namespace because the member has the same name, which would
        // otherwise hide the type inside the struct.
        Models::Attributes Attributes = Models::Attributes::Nothing;
        int ATKLR = 0;
        int DEF = 0;
        int HP = 0;
        // These are whole numbers: 15000 means 1.5 seconds, but 15000 / 10000 in int gives 1, so
        // convert before dividing.
        int PlayerCT = 0;  // cool times in ten-thousandths of a second
        int ActionCT = 0;
        std::string AttackType;
        std::string NormalATK;  // this and the following name groups of skills
        std::string SkillAction;
        std::string SkillPassive1;
        std::string SkillPassive2;
        std::string SkillPassive3;
        std::string AssetSkeletal;
        std::string AssetIllust;
        std::string GrowthGroupID;
        std::string GrowthItemEvol1;
        std::string GrowthItemEvol2;
        std::string SkillEffective1;
        std::string SkillEffective2;
        std::string SkillEffective3;
        std::string VoiceID;  // may be empty
    };
    Rows<CharacterMasterData, &CharacterMasterData::ID> Characters;

    const CharacterMasterData* GetCharacter(std::string_view ID) const { return Characters.Find(ID); }
};

// The cues that a character speaks.
struct CharacterVoiceNames {
    std::string QuestStartVoiceName;
    std::string QuestClearVoiceName;
    std::string QuestFailedVoiceName;
    std::string ResultWinVoiceName;
    std::string AttackVoiceName;
    std::string DamageVoiceName;
    std::string JumpVoiceName;
    std::string DoubleJumpVoiceName;
    std::string SkillCutinVoiceName;
    std::string CharacterChangeVoiceName;
    std::string LevelUpVoiceName;
    std::string EvolveVoiceName;
    std::string NewGetVoiceName;
    std::string MatchingStartVoiceName;
    std::string PresentBoxOpenVoiceName;
    std::string LoginBonusVoiceName;
    std::string MissionReceiveVoiceName;
};

// CHV: the voices.
struct CharacterVoiceCatalogue : Host::RecordObject {
    // Deriving from the cue names lets a row be passed wherever a CharacterVoiceNames reference is
    // wanted. Copying it into a plain CharacterVoiceNames drops ID and CharacterTapVoiceNames.
    struct MasterData : CharacterVoiceNames {
        std::string ID;
        std::string CharacterTapVoiceNames;  // several, with commas between
    };
    Rows<MasterData, &MasterData::ID> Masters;
};

}
