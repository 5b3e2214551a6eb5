#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/names.h"

namespace Orvane {

// A character that the player owns, under the id of its master row.
struct UserCharacter {
    std::string ID;
    int LV = 0;
    int BonusHP = 0;
    int BonusATK = 0;
    int BonusDEF = 0;
    int EXP = 0;
    int Evolution = 0;
    int ActionLV = 0;
    std::vector<int> PassiveLV = {1, 1, 1};
    int BossLV = 1;
    int PlayerChangeCT = 0;  // both in ten-thousandths of a second
    int ActionSkillCT = 0;
    std::vector<std::string> ReleasedPanelIDs;
    std::vector<std::string> NextReleasePanelIDs;
    int AwakeningATK = 0;
    int AwakeningDEF = 0;
    int AwakeningHP = 0;
    int Burst = 0;
    bool CanBurst = false;
    bool CanEvolution = false;
    bool CanLvUp = false;
};

// What a reply told of a character doesn't change: screens may keep it, and the next reply brings new ones. Who changes
// a character makes a new one from a copy.
using OwnedCharacter = std::shared_ptr<const UserCharacter>;

}
