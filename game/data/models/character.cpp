/*
 * Makes the models of characters and their voices from the table rows and answers which skill a
 * character has on a given level. Skills and voices are made beforehand and only linked here, so
 * characters share them. A row names groups of skills; each group becomes a list with one entry
 * per level, and GetSkillData later picks from these lists. A row that throws on the way is left
 * out by ShareEach.
 */
#include "game/data/models/character.h"

#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/server/growth.h"
#include "game/data/tables/skill_tables.h"

namespace Orvane::Models {

ModelList<CharacterVoice> CharacterVoice::GetModels(const MasterTables& tables)
{
    const auto& rows = tables.Get<CharacterVoiceCatalogue>().Masters;
    return ShareEach<Models::CharacterVoice>("CHVCatalogue", rows, [](const auto& row, Models::CharacterVoice& voice) {
        // Copies the part that row and model have in common in one go; the tap voices need a step
        // of their own, because the row has them as one text with commas.
        static_cast<CharacterVoiceNames&>(voice) = row;
        voice.CharacterTapVoiceNames = Split(row.CharacterTapVoiceNames, ",");
    });
}

// The voices are written as Models::CharacterVoice because the plain name means the member of
// Character in here.
ModelList<Character> Character::GetModels(const MasterTables& tables, const ModelList<Skill>& skills,
                                          const ModelList<Models::CharacterVoice>& voices)
{
    const auto& skillRows = tables.Get<SkillCatalogue>();
    // The order in which the table returns a group is the order of the levels: the first entry is
    // level 1. GetSkillData relies on it.
    const auto levelsOf = [&](const std::string& group) {
        std::vector<SkillDataPtr> levels;
        for (const auto* row : skillRows.GetMastersByGroupID(group)) levels.push_back(skills.Find(row->ID));
        return levels;
    };

    const auto& rows = tables.Get<CharacterCatalogue>().Characters;
    return ShareEach<Character>("CHRCatalogue", rows, [&](const auto& row, Character& character) {
        character.Name = row.Name;
        character.Rarity = row.Rarity;
        character.Attributes = row.Attributes;
        character.PlayerCT = row.PlayerCT;
        character.ActionCT = row.ActionCT;
        // Sets only the CharacterWorth part of the model, with values worked out from the row and
        // the tables; the fields set above stay as they are.
        static_cast<Rules::CharacterWorth&>(character) = Rules::WorthOf(row, tables);

        character.NormalATK = row.NormalATK;
        const auto normal = levelsOf(row.NormalATK);
        // A character without a normal attack can't be used. The throw drops the row, and front()
        // below needs at least one entry.
        if (normal.empty()) FailMissing(row.NormalATK);
        character.NormalATKSkill = normal.front();
        character.SkillAction = row.SkillAction;
        character.SkillActionData = levelsOf(row.SkillAction);
        character.SkillPassive = {row.SkillPassive1, row.SkillPassive2, row.SkillPassive3};
        character.EffectiveSkill = {row.SkillEffective1, row.SkillEffective2, row.SkillEffective3};
        // This throws for a rarity outside 1 to 3, so such a row is dropped during the import.
        const auto most = static_cast<std::size_t>(character.GetEffectiveSkillMaxLv());
        for (std::size_t i = 0; i < 3; ++i) {
            character.SkillPassiveData[i].Skills = levelsOf(character.SkillPassive[i]);
            auto& effective = character.effectiveSkillData[i].Skills;
            effective = levelsOf(character.EffectiveSkill[i]);
            // The table may hold more levels than the rarity allows; the rest is cut off. With
            // rarity 1 and 5 levels in the group, 3 remain.
            if (effective.size() > most) effective.resize(most);
        }

        character.VoiceID = row.VoiceID;
        // Without a voice id the pointer stays empty, and whoever uses it has to allow for that.
        if (!IsNone(row.VoiceID)) character.CharacterVoice = voices.Find(row.VoiceID);
    });
}

int Character::GetEffectiveSkillMaxLv() const
{
    if (Rarity < 1 || Rarity > 3) throw ArgumentException(Format("指定範囲外：{0}", Rarity));
    // Rarity 1, 2 and 3 give 3, 5 and 7 levels.
    return Rarity * 2 + 1;
}

SkillDataPtr Character::GetSkillData(Server::StrengthenSkillType type, int skillLV) const
{
    const auto place = static_cast<std::size_t>(type);
    // The passive skills must be numbered 1 to 3, between Action and Special, since place - 1 is
    // their index below. Checking the range first keeps that index within the three lists.
    if (type < Server::StrengthenSkillType::Action || type > Server::StrengthenSkillType::Special) {
        throw ArgumentException("対象のスキルが見つかりませんでした");
    }
    // Special reads the first of the three effective skills, whose list is already cut to the
    // rarity: for rarity 1, level 4 throws below.
    const auto& levels = type == Server::StrengthenSkillType::Action    ? SkillActionData
                         : type == Server::StrengthenSkillType::Special ? effectiveSkillData[0].Skills
                                                                        : SkillPassiveData[place - 1].Skills;
    // Levels count from 1: with 5 entries, 1 to 5 read places 0 to 4, while 0 and 6 throw. An
    // empty list has no valid level at all.
    if (skillLV < 1 || skillLV > static_cast<int>(levels.size())) {
        throw IndexOutOfRangeException(Format("{0} has no skill {1} on level {2}", ID, place, skillLV));
    }
    return levels[static_cast<std::size_t>(skillLV) - 1];
}

}
