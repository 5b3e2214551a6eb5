#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

// Where a banner, a notice, a mission or an announcement leads.
ENUM(SceneType, NoTransition = 0, Home = 1001, Quest = 1002, CharacterList = 1003, CharacterEdit = 1004, Shop = 1005,
     Gacha = 1006, Invitation = 1007, EventShop = 1008, Mission = 1009, Friend = 1010, Option = 1011,
     BossBattleEvent = 1012, ChallengeEvent = 1013, TreasureHunterEvent = 1014, Account = 1015, TrialTowerEvent = 1016,
     Profile = 1017)

}
