#pragma once

#include <string>

#include "engine/core/date_time.h"
#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(AgeZone, U15 = 0, U19 = 1, O20 = 2)
ENUM(TutorialStep, Skip = -1, Login = 0, Run = 1, Finish = 2)

struct UserStatus {
    AgeZone Age = {};
    int AmountCharged = 0;
    DateTime CanBeSettingDateTime;  // from then on the age may be told anew
    int LV = 0;
    int EXP = 0;
    int G = 0;
    std::string FavoriteCharacterID;
    std::string FavoriteCharacterID2;
    int Token = 0;  // at the recovery time; since then more have grown
    DateTime TokenRecoverTime;
    Orvane::TutorialStep TutorialStep = {};
    bool CanAnyEvolution = false;
    bool CanAnyBurst = false;

    DateTime ParseCanBeSettingDateTime() const;
    DateTime ParsedTokenRecoverTime() const;
};

}
