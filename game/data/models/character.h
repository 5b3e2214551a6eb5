#pragma once

#include <array>

#include "game/data/master_types.h"
#include "game/data/models/skill.h"
#include "game/data/tables/character_tables.h"
#include "game/rules/character_stats.h"

namespace Orvane::Server {
enum class StrengthenSkillType : std::int32_t;
}

namespace Orvane::Models {

// CHV: a character's voice.
struct CharacterVoice : MasterObject, CharacterVoiceNames {
    static ModelList<CharacterVoice> GetModels(const MasterTables& tables);

    std::vector<std::string> CharacterTapVoiceNames;
};

// CHR: a playable character.
struct Character : MasterObject, Rules::CharacterWorth {
    static ModelList<Character> GetModels(const MasterTables& tables, const ModelList<Skill>& skills,
                                          const ModelList<Models::CharacterVoice>& voices);

    std::string Name;
    int Rarity = 0;  // 1 to 3
    Models::Attributes Attributes = Models::Attributes::Nothing;
    int PlayerCT = 0;  // cool times in ten-thousandths of a second
    int ActionCT = 0;
    std::string NormalATK;
    SkillDataPtr NormalATKSkill;
    std::string SkillAction;
    std::vector<SkillDataPtr> SkillActionData;  // from level 1 on, like those below
    std::array<std::string, 3> SkillPassive;
    std::array<SkillsData, 3> SkillPassiveData;
    std::array<std::string, 3> EffectiveSkill;  // the first is the special skill
    std::array<SkillsData, 3> effectiveSkillData;
    Models::WeaponType WeaponType = Models::WeaponType::None;
    std::string VoiceID;
    std::shared_ptr<const Models::CharacterVoice> CharacterVoice;  // none for a silent character

    int GetEffectiveSkillMaxLv() const;
    SkillDataPtr GetSkillData(Server::StrengthenSkillType type, int skillLV) const;
};

}
