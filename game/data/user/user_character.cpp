/*
 * Names the stored fields of an owned character and reads its passive levels. The looked-up master
 * row isn't among the fields.
 */
#include "game/data/user/user_character.h"

#include "engine/core/fields.h"

namespace Orvane {

FIELDS(UserCharacter, ID, LV, BonusHP, BonusATK, BonusDEF, EXP, Evolution, ActionLV, PassiveLV, BossLV, PlayerChangeCT,
       ActionSkillCT, ReleasedPanelIDs, NextReleasePanelIDs, AwakeningATK, AwakeningDEF, AwakeningHP, Burst, CanBurst,
       CanEvolution, CanLvUp)

int UserCharacter::PassiveLevel(int index) const
{
    // The list can be shorter than three.
    return index >= 0 && index < static_cast<int>(PassiveLV.size()) ? PassiveLV[index] : 0;
}

}
