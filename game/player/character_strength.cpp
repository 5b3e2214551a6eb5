#include "game/player/character_strength.h"

#include <cmath>

#include "engine/core/exception.h"
#include "engine/core/json.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/user/user_character.h"

namespace Orvane {

FIELDS(CharacterStrength, CharacterID, LV, ATK, DEF, HP, EXP, EvolveCount, AwakeningCount, ActionLV, Passive1LV,
       Passive2LV, Passive3LV, PlayerChangeCT, ActionSkillCT, EffectiveSkillLv)

namespace {

constexpr std::int32_t Most_Power = 10'000'000;  // far beyond any hero's, and all of a team's add up

}

CharacterStrength::CharacterStrength(const UserCharacter& character)
    : CharacterID(character.ID),
      LV(character.LV),
      ATK(character.ModifiedTotalATK()),
      DEF(character.ModifiedTotalDEF()),
      HP(character.ModifiedTotalHP()),
      EXP(character.EXP),
      EvolveCount(character.Evolution),
      ActionLV(character.ActionLV),
      Passive1LV(character.Passive1LV()),
      Passive2LV(character.Passive2LV()),
      Passive3LV(character.Passive3LV()),
      PlayerChangeCT(character.ModifiedPlayerChangeCT()),
      ActionSkillCT(character.ModifiedActionSkillCT()),
      EffectiveSkillLv(character.BossLV)
{
}

CharacterStrength CharacterStrength::Parse(const std::string& json)
{
    auto strength = FromJson<CharacterStrength>(json);
    const auto isTime = [](float seconds) { return std::isfinite(seconds) && seconds >= 0; };
    if (!MasterLoader::GetMaster<Models::Character>(strength.CharacterID)) {
        throw FormatException("there is no character \"" + strength.CharacterID + "\"");
    }
    const auto isPower = [](std::int32_t value) { return value >= 0 && value <= Most_Power; };
    if (!isPower(strength.ATK) || !isPower(strength.DEF) || !isPower(strength.HP) || !isTime(strength.PlayerChangeCT) ||
        !isTime(strength.ActionSkillCT)) {
        throw FormatException(strength.CharacterID + " can't be that strong");
    }
    return strength;
}

}
