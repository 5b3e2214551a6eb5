#pragma once

#include <cstdint>
#include <string>

#include "framework/names.h"

namespace Orvane {

struct UserCharacter;

// How strong one character is that a member brings to a run. It travels as JSON with the party's shared object.
struct CharacterStrength {
    std::string CharacterID;
    std::int32_t LV = 1;
    std::int32_t ATK = 0;  // these three with all bonuses
    std::int32_t DEF = 0;
    std::int32_t HP = 0;
    std::int64_t EXP = 0;
    std::int32_t EvolveCount = 0;
    std::int32_t AwakeningCount = 0;
    std::int32_t ActionLV = 1;
    std::int32_t Passive1LV = 1;
    std::int32_t Passive2LV = 1;
    std::int32_t Passive3LV = 1;
    float PlayerChangeCT = 0;  // seconds until it may lead again after another took its place
    float ActionSkillCT = 0;   // seconds between two action skills
    std::int32_t EffectiveSkillLv = 1;

    CharacterStrength() = default;
    explicit CharacterStrength(const UserCharacter& character);

    static CharacterStrength Parse(const std::string& json);  // throws a FormatException if it can't be a character's
};

}
