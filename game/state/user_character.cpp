/*
 * Joins a character's record with its master row to give stats, skills and needed experience.
 * Nearly all of it goes through Master(), which relies on Character() to find the row by ID on
 * first use and keep it.
 */
#include "game/data/user/user_character.h"

#include "engine/core/log.h"
#include "engine/rx/stream.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"

// What the running game knows of a character besides its record.
namespace Orvane {

namespace {

// Levels begin at 1; none where there is no such level.
Models::SkillDataPtr SkillOnLevel(const std::vector<Models::SkillDataPtr>& levels, int level)
{
    // Level 1 is index 0: with three levels, level 3 gives the entry at index 2, while 0 and 4
    // give null.
    return level < 1 || level > static_cast<int>(levels.size()) ? nullptr : levels[level - 1];
}

}

UserCharacter::UserCharacter(std::shared_ptr<const Models::Character> character) : LV(1), ActionLV(1)
{
    // Has to come before the next line, which moves the pointer away and leaves it null.
    if (character) PlayerChangeCT = character->PlayerCT, ActionSkillCT = character->ActionCT;
    SetMaster(std::move(character));
}

const std::shared_ptr<const Models::Character>& UserCharacter::Character() const
{
    // Only a found row is kept; after a miss the next call looks again. Once kept, the row does
    // not follow a changed ID, so SetMaster is the way to swap it.
    if (!_character) _character = MasterLoader::GetMaster<Models::Character>(ID);
    return _character;
}

void UserCharacter::SetMaster(std::shared_ptr<const Models::Character> character)
{
    // Null leaves the ID alone and drops the kept row, so the next use looks it up by that ID.
    if (character) ID = character->ID;
    _character = std::move(character);
}

const Models::Character& UserCharacter::Master() const
{
    // Stands in for a missing row, so the calculations get a valid reference. It is static because
    // a reference to it is returned.
    static const Models::Character nobody;
    return Character() ? *_character : nobody;
}

int UserCharacter::HP() const { return Rules::BaseHP(*this, Master()); }

int UserCharacter::ATK() const { return Rules::BaseATK(*this, Master()); }

int UserCharacter::DEF() const { return Rules::BaseDEF(*this, Master()); }

int UserCharacter::CP() const { return Rules::CombatPower(*this, Master()); }

Models::SkillDataPtr UserCharacter::SkillAction() const { return SkillOnLevel(Master().SkillActionData, ActionLV); }

Models::SkillDataPtr UserCharacter::GetPassiveSkill(int index) const
{
    // An index outside the passive skills throws, whereas a level outside the chosen skill's range
    // gives null.
    return SkillOnLevel(Master().SkillPassiveData.at(index).Skills, PassiveLevel(index));
}

Models::SkillDataPtr UserCharacter::SpecialSkill() const
{
    return SkillOnLevel(Master().effectiveSkillData[0].Skills, BossLV);
}

int UserCharacter::GetTotalNeedEXP(int Lv) const { return Rules::NeededExperience(*this, Master(), Lv); }

Stream<std::vector<OwnedCharacter>> UserCharacter::LoadMasterUserCharacter(
    const std::vector<OwnedCharacter>& characters)
{
    std::vector<OwnedCharacter> known;
    for (const auto& character : characters) {
        if (!character) continue;
        // This also fills the kept row, so later reads of these characters need no lookup.
        if (character->Character()) {
            known.push_back(character);
        } else {
            LogWarning("The character " + character->ID + " is left out: it has no master row.");
        }
    }
    return Return(std::move(known));
}

}
