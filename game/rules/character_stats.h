#pragma once

#include <memory>
#include <vector>

#include "game/data/models/character.h"
#include "game/data/user/user_character.h"

// What a character's levels are worth.
namespace Orvane::Rules {

// Its own values and those of its level; a level beyond the table counts as the nearest.
int BaseHP(const UserCharacter& owned, const Models::Character& master);
int BaseATK(const UserCharacter& owned, const Models::Character& master);
int BaseDEF(const UserCharacter& owned, const Models::Character& master);

int CombatPower(const UserCharacter& owned, const Models::Character& master);

// Experience that is missing to the level; none when the table lacks it.
int NeededExperience(const UserCharacter& owned, const Models::Character& master, int level);

// A skill's data on a level, which begins at 1; none where there is no such level.
Models::SkillDataPtr SkillOnLevel(const std::vector<Models::SkillDataPtr>& levels, int level);

}
